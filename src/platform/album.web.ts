import { download } from './download.web';

let count = 0;

/** Several can be saved within a millisecond. */
function newName(ending: string) {
  count += 1;
  return `${Date.now()}-${count}.${ending}`;
}

/** A browser keeps pictures and videos in its downloads. */
export const album = {
  save: (address: string, name = newName('jpg')) => download(address, name),
  saveVideo: (address: string) => download(address, newName('mp4')),
};
