import { openDatabaseAsync } from 'expo-sqlite';
import { databaseFolder } from './databaseFolder';

/** Opens database files by name in the device's folder for them. */
export const sqlite = {
  openDatabaseAsync: async (name: string) =>
    openDatabaseAsync(name, undefined, await databaseFolder()),

  /** It came with the application. */
  async fetchAhead() {},

  /** Lets go of the files after every database was closed. */
  release() {},

  /** Only a browser can lose what works on the files. */
  onLost(_listener: () => void) {},
};
