import type { Photo, PhotoPage } from './Photo';
import { readPicture } from './readPicture.web';

/** A browser shows no album: what the user has chosen stands for it. */
let chosen: Photo[] = [];

function chooseFiles(): Promise<File[]> {
  return new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), {
      type: 'file',
      accept: 'image/*',
      multiple: true,
    });
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

async function photoOf(file: File): Promise<Photo> {
  const uri = URL.createObjectURL(file);
  const { width, height } = await readPicture(file);
  return { id: [file.name, file.size, file.lastModified].join(' '), uri, width, height };
}

export const photoLibrary = {
  needsPermission: false,

  page: async (_skip = 0): Promise<PhotoPage> => ({ assets: chosen, hasNextPage: false }),

  async extend(): Promise<void> {
    const photos = await Promise.all((await chooseFiles()).map(photoOf));
    chosen = [...photos, ...chosen];
  },
};
