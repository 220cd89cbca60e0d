import { Directory, File, Paths } from 'expo-file-system';

const folder = new Directory(Paths.document, 'logs');

const file = (day: string) => new File(folder, day);

/** One text file a day. */
export const logFiles = {
  async append(day: string, text: string) {
    if (!folder.exists) folder.create({ intermediates: true });
    file(day).write(text, { append: file(day).exists });
  },

  async read(day: string): Promise<string> {
    return file(day).text();
  },

  async remove(day: string) {
    file(day).delete();
  },

  /** Bytes by day. */
  async sizes(): Promise<Record<string, number>> {
    const files = folder.exists ? folder.list() : [];
    return Object.fromEntries(files.map(({ name, size }) => [name, size ?? 0]));
  },
};
