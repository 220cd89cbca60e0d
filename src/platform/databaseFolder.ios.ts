import { defaultDatabaseDirectory } from 'expo-sqlite';

/** The library: what lies among the documents shows in the user's files. */
export const databaseFolder = async (): Promise<string> =>
  defaultDatabaseDirectory.replace(/Documents\/SQLite$/, 'Library/LocalDatabase');
