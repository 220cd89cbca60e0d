import type { EntityManager } from 'typeorm';
import type { Table } from './tables/defineTable';

const isText = (definition: string) => definition.startsWith('varchar');

/** What a column holds when the server has nothing for it. */
function blank(definition: string) {
  if (isText(definition)) return '';
  return definition.includes('not null') ? 0 : null;
}

/** Long statements are dear to prepare, short ones to send one by one. */
const VALUES_PER_STATEMENT = 8000;

/** Puts rows into their table by id; where a table has no `flag`, rows with flag -1 leave it. */
export async function saveRows<Row>(
  db: EntityManager,
  table: Table<Row>,
  rows: Record<string, unknown>[],
) {
  const columns = Object.entries<string>(table.columns);
  const isDropped = (row: Record<string, unknown>) => row.flag === -1 && !('flag' in table.columns);

  const dropped = rows.filter(isDropped).map((row) => row.id);
  if (dropped.length) {
    await db.query(
      `DELETE FROM "${table.tableName}" WHERE "id" IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(dropped)],
    );
  }

  const kept = rows.filter((row) => !isDropped(row));
  const names = columns.map(([name]) => `"${name}"`).join();
  const row = `(${columns.map(() => '?').join()})`;
  const size = Math.floor(VALUES_PER_STATEMENT / columns.length);
  for (let start = 0; start < kept.length; start += size) {
    const slice = kept.slice(start, start + size);
    await db.query(
      `INSERT OR REPLACE INTO "${table.tableName}" (${names}) VALUES ${slice.map(() => row).join()}`,
      slice.flatMap((values) =>
        columns.map(([name, definition]) => values[name] ?? blank(definition)),
      ),
    );
  }
}

const INDEXES: Record<string, string[]> = {
  spu_detail: ['"barcode"', '"tenantSpuId"'],
  sku: ['"tenantSpuId"'],
  all_dict: ['"typeId", "codeValue"'],
};

/** Once the rows are there: filling an indexed table takes three times as long. */
export async function indexRows<Row>(db: EntityManager, { tableName }: Table<Row>) {
  for (const [index, columns] of (INDEXES[tableName] ?? []).entries()) {
    await db.query(
      `CREATE INDEX IF NOT EXISTS "${tableName}_${index}" ON "${tableName}" (${columns})`,
    );
  }
}

/** Empties a table, which is then filled as quickly as a new one. */
export async function removeRows<Row>(db: EntityManager, { tableName }: Table<Row>) {
  for (const index of (INDEXES[tableName] ?? []).keys()) {
    await db.query(`DROP INDEX IF EXISTS "${tableName}_${index}"`);
  }
  await db.query(`DELETE FROM "${tableName}"`);
}
