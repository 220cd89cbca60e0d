import {
  type ImagePickerOptions,
  launchCameraAsync,
  launchImageLibraryAsync,
} from 'expo-image-picker';
import { Platform } from 'react-native';
import { allowCamera } from './allowCamera';
import { imageResizer } from './imageResizer';
import { localFile } from './localFile';

export interface PhotoSize {
  width: number;
  height: number;
}

const SMALL = { maxWidth: 1080, maxHeight: 1920, quality: 80 };

/** All that the camera saw, as a JPEG: not every device can show what others take. */
const FULL_SIZE = {
  maxWidth: Number.POSITIVE_INFINITY,
  maxHeight: Number.POSITIVE_INFINITY,
  quality: 100,
};

/** Small print stays readable. */
const READABLE = { maxWidth: 1080, maxHeight: Number.POSITIVE_INFINITY, quality: 100 };

/** The user moves a frame of this shape over the photo, where the device has one. */
const framed = ({ width, height }: PhotoSize): ImagePickerOptions => ({
  allowsEditing: true,
  aspect: [width, height],
});

/** The picker's own copy goes at once, so that only what is used stays on the device. */
async function prepare(copy: string, size?: PhotoSize, limits = SMALL) {
  try {
    const photo = await (size ? imageResizer.cut(copy, size) : imageResizer.resize(copy, limits));
    return photo.uri;
  } finally {
    localFile.remove(copy);
  }
}

async function pickOne(launch: typeof launchCameraAsync, size?: PhotoSize, isPaper = false) {
  const options: ImagePickerOptions = {
    mediaTypes: 'images',
    quality: 1,
    // iPhones cut squares only, and no page is one.
    ...(isPaper && { allowsEditing: Platform.OS === 'android' }),
    ...(size && framed(size)),
  };
  const photo = (await launch(options)).assets?.[0];
  return photo && prepare(photo.uri, size, isPaper ? READABLE : SMALL);
}

/**
 * Asks the user for photos and gives their files. One comes whole, though not larger than the server
 * wants it, or cut to a size. Nothing comes back when he changes his mind.
 */
export const imagePicker = {
  async openCamera(cutTo?: PhotoSize, isPaper?: boolean) {
    await allowCamera();
    return pickOne(launchCameraAsync, cutTo, isPaper);
  },

  openPicker: (cutTo?: PhotoSize, isPaper?: boolean) =>
    pickOne(launchImageLibraryAsync, cutTo, isPaper),

  /** What the device can't read is left out, and `onUnreadable` hears of the first. */
  async openPickerForSeveral(
    limit: number,
    onUnreadable: (error: unknown) => void,
    inFullSize = false,
  ): Promise<string[]> {
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: 'images',
      quality: 1,
      allowsMultipleSelection: true,
      selectionLimit: limit,
      orderedSelection: true,
    });
    const photos: string[] = [];
    const failures: unknown[] = [];
    // Browsers and older systems let the user take more.
    for (const { uri } of assets?.slice(0, limit) ?? []) {
      // One after another: several large photos at once are too much for small devices.
      await prepare(uri, undefined, inFullSize ? FULL_SIZE : SMALL).then(
        (photo) => photos.push(photo),
        (error) => failures.push(error),
      );
    }
    if (failures.length) onUnreadable(failures[0]);
    return photos;
  },
};
