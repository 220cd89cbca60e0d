import type { SqlCondition } from './SqlCondition';

/** True where any of the columns holds the text somewhere; "%" and "_" stand for themselves. */
export function contains(columns: string[], text: string): SqlCondition {
  const conditions = columns.map((column) => `${column} LIKE :searchText ESCAPE '\\'`);
  return {
    where: `(${conditions.join(' OR ')})`,
    parameters: { searchText: `%${text.replace(/[\\%_]/g, '\\$&')}%` },
  };
}
