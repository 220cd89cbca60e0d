import { deleteDatabaseAsync, openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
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

  /** What was open is of no use any more. Left open, its file couldn't be deleted. */
  async giveUp(db: Pick<SQLiteDatabase, 'closeAsync'>) {
    await db.closeAsync().catch(() => undefined);
    tellLost();
  },

  /** What was open has to be opened again. */
  onLost(listener: () => void) {
    tellLost = listener;
  },
};
