/*
 * Lets the user choose a film in the browser, then loads it into a video element outside the page,
 * which gives its length and a first picture for the JPEG cover.
 */
import { launchImageLibraryAsync } from 'expo-image-picker';
import type { VideoFile } from './VideoFile';

const COVER_QUALITY = 0.8;

/** Draws the beginning of a film. */
async function film(uri: string) {
  const video = document.createElement('video');
  video.muted = true;
  video.preload = 'auto';
  // The handlers stand before the address is set. Size and picture are there only once the first
  // data has loaded.
  await new Promise((resolve, reject) => {
    video.onloadeddata = resolve;
    video.onerror = () => reject(new Error('The browser can’t show this video'));
    video.src = uri;
  });
  const canvas = document.createElement('canvas');
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  // The blob is null when the canvas has no width or height, as with a film without pictures.
  const cover = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', COVER_QUALITY),
  );
  if (!cover) throw new Error('The video has no picture');
  return { cover: URL.createObjectURL(cover), seconds: video.duration };
}

/** A browser has no recorder of its own: there films are chosen. */
export const shortVideo = {
  canRecord: false,
  record: async (_longestSeconds: number): Promise<VideoFile | undefined> => undefined,
  async select(_longestSeconds: number): Promise<VideoFile | undefined> {
    const { assets } = await launchImageLibraryAsync({ mediaTypes: 'videos' });
    if (!assets?.length) return;
    const [{ uri }] = assets;
    return { uri, ...(await film(uri)) };
  },
};
