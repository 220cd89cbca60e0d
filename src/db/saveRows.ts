import type { LocalDatabase } from './LocalDatabase';
import type { AnyTable } from './tables/defineTable';

const isText = (definition: string) => definition.startsWith('varchar');

/** What a column holds when the server has nothing for it. */
function blank(definition: string) {
  if (isText(definition)) return '';
  return definition.includes('not null') ? 0 : null;
}

/** Puts rows into their table by id; where a table has no `flag`, rows with flag -1 leave it. */
export async function saveRows(
  db: LocalDatabase,
  table: AnyTable,
  rows: Record<string, unknown>[],
) {
  const columns = Object.entries(table.columns);
  const isDropped = (row: Record<string, unknown>) => row.flag === -1 && !('flag' in table.columns);

  const dropped = rows.filter(isDropped).map((row) => row.id);
  if (dropped.length) {
    await db.query(
      `DELETE FROM "${table.tableName}" WHERE "id" IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(dropped)],
    );
  }

  const kept = rows.filter((row) => !isDropped(row));
  const values = kept.map((row) =>
    columns.map(([name, definition]) => row[name] ?? blank(definition)),
  );
  // As one parameter: a browser's database would take thousands of them one by one.
  await db.query(
    `INSERT OR REPLACE INTO "${table.tableName}" (${columns.map(([name]) => `"${name}"`).join()})
     SELECT ${columns.map((_column, index) => `value ->> ${index}`).join()} FROM json_each(?)`,
    [JSON.stringify(values)],
  );
}

const INDEXES: Record<string, string[]> = {
  spu_detail: ['"barcode"', '"tenantSpuId"'],
  sku: ['"tenantSpuId"'],
  all_dict: ['"typeId", "codeValue"'],
};

/** Once the rows are there: filling an indexed table takes three times as long. */
export async function indexRows(db: LocalDatabase, { tableName }: AnyTable) {
  for (const [index, columns] of (INDEXES[tableName] ?? []).entries()) {
    await db.query(
      `CREATE INDEX IF NOT EXISTS "${tableName}_${index}" ON "${tableName}" (${columns})`,
    );
  }
}

/** Empties a table, which is then filled as quickly as a new one. */
export async function removeRows(db: LocalDatabase, { tableName }: AnyTable) {
  for (const index of (INDEXES[tableName] ?? []).keys()) {
    await db.query(`DROP INDEX IF EXISTS "${tableName}_${index}"`);
  }
  await db.query(`DELETE FROM "${tableName}"`);
}
