import type { EntityManager } from 'typeorm';
import type { Table } from './tables/defineTable';

const isText = (definition: string) => definition.startsWith('varchar');

/** What a column holds when the server has nothing for it. */
function blank(definition: string) {
  if (isText(definition)) return '';
  return definition.includes('not null') ? 0 : null;
}

/**
 * Puts rows into their table by id. They travel as one JSON parameter, since thousands of rows
 * exceed the number of parameters that a statement may have.
 */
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

  const values = rows
    .filter((row) => !isDropped(row))
    .map((row) => columns.map(([name, definition]) => row[name] ?? blank(definition)));
  if (!values.length) return;
  const names = columns.map(([name]) => `"${name}"`).join(',');
  const fields = columns.map((_, index) => `value->>${index}`).join(',');
  await db.query(
    `INSERT OR REPLACE INTO "${table.tableName}" (${names}) SELECT ${fields} FROM json_each(?)`,
    [JSON.stringify(values)],
  );
}
