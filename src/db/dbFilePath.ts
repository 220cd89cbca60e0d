import { databaseFolder } from '../platform/databaseFolder';
import { dbConfigure } from './dbConfigure';

/** Where the current unit's and shop's file lies on the device. */
export async function dbFilePath() {
  return `${await databaseFolder()}/${dbConfigure.dbName}`;
}
