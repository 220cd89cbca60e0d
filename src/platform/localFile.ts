import { File } from 'expo-file-system';

/** A file on the device, by its address. */
export const localFile = {
  async size(uri: string): Promise<number> {
    return new File(uri).size ?? 0;
  },

  remove(uri: string) {
    const file = new File(uri);
    if (file.exists) file.delete();
  },

  /** What a multipart form takes in place of a text. */
  formPart: async (uri: string): Promise<Blob> => new File(uri),
};
