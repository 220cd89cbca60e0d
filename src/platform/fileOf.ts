import { Directory, File, Paths } from 'expo-file-system';

const INLINE = /^data:[^,]*;base64,/;

/** A file on the device; what lies on a server or in its address is put into one of this name. */
export async function fileOf(address: string, name: string): Promise<string> {
  const isInline = INLINE.test(address);
  if (!isInline && !/^https?:/.test(address)) return address;
  const folder = new Directory(Paths.cache, `files-${Date.now()}-${Math.random()}`);
  folder.create({ intermediates: true });
  const file = new File(folder, name);
  if (!isInline) return (await File.downloadFileAsync(address, file)).uri;
  file.write(address.replace(INLINE, ''), { encoding: 'base64' });
  return file.uri;
}
