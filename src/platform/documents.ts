import { Directory, File, Paths } from 'expo-file-system';

/** Files that the user keeps, such as statements. */
export const documents = {
  /** Fetches a file under this name, in place of an earlier one, and gives its address here. */
  async download(address: string, name: string): Promise<string> {
    const folder = new Directory(Paths.document, 'downloads');
    folder.create({ intermediates: true, idempotent: true });
    const target = new File(folder, name);
    return (await File.downloadFileAsync(address, target, { idempotent: true })).uri;
  },
};
