import { defaultDatabaseDirectory } from 'expo-sqlite';

/** Where the device keeps database files. */
export const databaseFolder = async (): Promise<string> => defaultDatabaseDirectory;
