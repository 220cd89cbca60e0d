import { DbSvc } from './DbSvc';
import type { SqlCondition } from './SqlCondition';
import type { Table } from './tables/defineTable';

type Source = Pick<Table<object>, 'tableName' | 'columns'>;

interface Selection {
  /** Each row has the record that fits, or null, under its alias. */
  joins?: Record<string, { table: Source; on: string }>;
  conditions?: (SqlCondition | undefined | false)[];
  /** Columns with their direction, the first one first. */
  order?: Record<string, 'ASC' | 'DESC'>;
  /** 0 or nothing for all rows. */
  limit?: number;
  offset?: number;
}

/** One table's rows; conditions and order name its columns under the alias. */
export async function selectFrom<Row extends { id: number }>(
  table: Table<Row>,
  alias: string,
  { joins = {}, conditions = [], order = {}, limit, offset = 0 }: Selection,
): Promise<Row[]> {
  const joined = Object.entries(joins);
  const columns = [[alias, { table }] as const, ...joined].flatMap(([name, { table }]) =>
    Object.keys(table.columns).map((column) => `${name}."${column}" AS "${name}.${column}"`),
  );
  const values: unknown[] = [];
  // Each with its own values: two may call theirs the same.
  const wanted = conditions
    .filter((condition) => !!condition)
    .map(({ where, parameters = {} }) =>
      where.replace(/:(\w+)/g, (_text, name) => {
        values.push(parameters[name]);
        return '?';
      }),
    );
  if (limit) values.push(limit, offset);
  const query = [
    `SELECT ${columns} FROM "${table.tableName}" ${alias}`,
    ...joined.map(([name, { table, on }]) => `LEFT JOIN "${table.tableName}" ${name} ON ${on}`),
    wanted.length ? `WHERE ${wanted.join(' AND ')}` : '',
    Object.keys(order).length ? `ORDER BY ${Object.entries(order).map((by) => by.join(' '))}` : '',
    limit ? 'LIMIT ? OFFSET ?' : '',
  ].join(' ');
  const found = await DbSvc.getInstance().query(query, values);

  const rows = new Map<number, Row>();
  for (const record of found) {
    const row = recordOf(record, alias, table) as Row;
    // Several may fit where one is joined: the first counts.
    if (rows.has(row.id)) continue;
    for (const [name, { table }] of joined) {
      Object.assign(row, { [name]: recordOf(record, name, table) });
    }
    rows.set(row.id, row);
  }
  return [...rows.values()];
}

function recordOf(found: Record<string, unknown>, alias: string, { columns }: Source) {
  if (found[`${alias}.id`] === null) return null;
  const record: Record<string, unknown> = {};
  for (const column of Object.keys(columns)) record[column] = found[`${alias}.${column}`];
  return record;
}
