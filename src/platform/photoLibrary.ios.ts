import { launchImageLibraryAsync } from 'expo-image-picker';
import type { Photo, PhotoPage } from './Photo';

/**
 * An iPhone fetches each original, from the cloud if need be, before it tells where the photo lies: what
 * the user has chosen in the system's own picker stands for the album.
 */
let chosen: Photo[] = [];

export const photoLibrary = {
  needsPermission: false,

  page: async (_skip = 0): Promise<PhotoPage> => ({ assets: chosen, hasNextPage: false }),

  async extend(): Promise<void> {
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: 'images',
      allowsMultipleSelection: true,
    });
    const photos = (assets ?? []).map(({ assetId, uri, width, height }) => ({
      id: assetId ?? uri,
      uri,
      width,
      height,
    }));
    chosen = [...photos, ...chosen];
  },
};
