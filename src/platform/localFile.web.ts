const read = async (uri: string) => (await fetch(uri)).blob();

/** A file that the user picked, by its address within the page. */
export const localFile = {
  async size(uri: string): Promise<number> {
    return (await read(uri)).size;
  },

  remove(uri: string) {
    URL.revokeObjectURL(uri);
  },

  async formPart(uri: string): Promise<Blob> {
    const blob = await read(uri);
    const ending = blob.type.split('/')[1] ?? 'bin';
    return new File([blob], `file.${ending}`, { type: blob.type });
  },
};
