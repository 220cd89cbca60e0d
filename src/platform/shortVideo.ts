/*
 * Records or picks a film through the system's picker, then takes its first picture as the cover.
 * Both ways share one function and differ in the launcher; recording first asks for the camera.
 */
import {
  type ImagePickerOptions,
  launchCameraAsync,
  launchImageLibraryAsync,
} from 'expo-image-picker';
import { getThumbnailAsync } from 'expo-video-thumbnails';
import { allowCamera } from './allowCamera';
import type { VideoFile } from './VideoFile';

const MS = 1000;

async function pick(
  launch: typeof launchCameraAsync,
  videoMaxDuration: number,
): Promise<VideoFile | undefined> {
  const options: ImagePickerOptions = { mediaTypes: 'videos', videoMaxDuration };
  const { assets } = await launch(options);
  // A cancelled picker has null assets, so no thumbnail is tried.
  if (!assets?.length) return;
  const [{ uri, duration }] = assets;
  const { uri: cover } = await getThumbnailAsync(uri, { time: 0 });
  // Milliseconds become seconds: 12500 gives 12.5, an unknown length 0.
  return { uri, cover, seconds: (duration ?? 0) / MS };
}

/** Short films; nothing comes back when the user changes his mind. */
export const shortVideo = {
  canRecord: true,
  async record(longestSeconds: number) {
    await allowCamera();
    return pick(launchCameraAsync, longestSeconds);
  },
  select: (longestSeconds: number) => pick(launchImageLibraryAsync, longestSeconds),
};
