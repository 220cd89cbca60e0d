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
  async formPart(uri: string): Promise<Blob> {
    const { name, type } = new File(uri);
    // The framework sends the file itself when it meets such a record.
    return { uri, name, type: type || 'application/octet-stream' } as unknown as Blob;
  },
};
