import { download } from './download.web';

/** A browser keeps pictures and videos in its downloads. */
export const album = {
  save: (address: string) => download(address, `${Date.now()}.jpg`),
  saveVideo: (address: string) => download(address, `${Date.now()}.mp4`),
};
