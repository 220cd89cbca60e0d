import { defineTable } from './defineTable';

/** How far the local copy of a server table reaches. */
export interface DBSyncSchema {
  unitId: number;
  shopId: number;
  table: string;
  lastSyncTime: string;
}

export const DBSyncSchema = defineTable<DBSyncSchema>('db_sync_schema', {
  unitId: 'integer not null',
  shopId: 'integer not null default 0',
  table: 'varchar not null',
  lastSyncTime: 'varchar',
});
