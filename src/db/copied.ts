import { DbSyncCore } from './DbSyncCore';
import type { TableType } from './tableTypes';

/**
 * Rows of the device's copy. Where it has none, and the last run of their table failed, that is no
 * "nothing": they are brought first, and it rejects without them.
 */
export async function copied<Row>(table: TableType, read: () => Promise<Row[]>): Promise<Row[]> {
  const rows = await read();
  if (rows.length || !DbSyncCore.isBehind(table)) return rows;
  await DbSyncCore.syncDataWithTypes([table]);
  return read();
}
