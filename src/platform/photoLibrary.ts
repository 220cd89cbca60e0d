import {
  type Asset,
  AssetField,
  MediaType,
  presentPermissionsPicker,
  Query,
} from 'expo-media-library';
import type { Photo, PhotoPage } from './Photo';

const PAGE = 60;

async function read(asset: Asset): Promise<Photo> {
  const [uri, width, height] = await Promise.all([
    asset.getUri(),
    asset.getWidth(),
    asset.getHeight(),
  ]);
  return { id: asset.id, uri, width, height };
}

/** The photos of the device, the newest first. One that can't be read is left out. */
export const photoLibrary = {
  /** Not where the user himself hands over what he has chosen. */
  needsPermission: true,

  async page(skip = 0): Promise<PhotoPage> {
    const found = await new Query()
      .eq(AssetField.MEDIA_TYPE, MediaType.IMAGE)
      .orderBy({ key: AssetField.CREATION_TIME, ascending: false })
      .offset(skip)
      .limit(PAGE)
      .exe();
    const photos = await Promise.all(found.map((asset) => read(asset).catch(() => undefined)));
    const assets = photos.filter((photo) => photo !== undefined);
    return { assets, hasNextPage: found.length === PAGE, next: skip + found.length };
  },

  /** Where the user has shared some of his photos only, he can share others. */
  async extend(): Promise<void> {
    await presentPermissionsPicker(['photo']);
  },
};
