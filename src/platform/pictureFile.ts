import { Directory, File, Paths } from 'expo-file-system';

/** A picture as a file on the device; one that lies on a server is fetched first. */
export async function pictureFile(address: string): Promise<string> {
  if (!/^https?:/.test(address)) return address;
  const folder = new Directory(Paths.cache, `pictures-${Date.now()}-${Math.random()}`);
  folder.create({ intermediates: true });
  const file = await File.downloadFileAsync(address, new File(folder, 'picture.jpg'));
  return file.uri;
}
