import { deleteDatabaseAsync, openDatabaseAsync } from 'expo-sqlite';
import { databaseFolder } from './databaseFolder';

let tellLost = () => {};

/** Opens database files by name in the device's folder for them. */
export const sqlite = {
  openDatabaseAsync: async (name: string) =>
    openDatabaseAsync(name, undefined, await databaseFolder()),

  deleteDatabaseAsync: async (name: string) => deleteDatabaseAsync(name, await databaseFolder()),

  /** It came with the application. */
  async fetchAhead() {},

  /** Lets go of the files after every database was closed. */
  release() {},

  /** What was open is of no use any more. */
  giveUp: () => tellLost(),

  /** What was open has to be opened again. */
  onLost(listener: () => void) {
    tellLost = listener;
  },
};
