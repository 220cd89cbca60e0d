import type { SqlCondition } from './SqlCondition';

/** As one parameter, since a list may be longer than the number of parameters allowed. */
export function isIn(column: string, values: readonly (number | string)[]): SqlCondition {
  const name = column.replace('.', '_');
  return {
    where: `${column} IN (SELECT value FROM json_each(:${name}))`,
    parameters: { [name]: JSON.stringify(values) },
  };
}
