/**
 * Conditions joined into one group, as the query builder takes them:
 * `{ where: 'spu.special = :special', parameters: { special: 1 } }`.
 * Values always travel as parameters.
 */
export interface SqlCondition {
  where: string;
  parameters?: Record<string, unknown>;
}
