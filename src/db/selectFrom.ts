import type { SelectQueryBuilder } from 'typeorm';
import { DbSvcV3 } from './DbSvcV3';
import type { SqlCondition } from './SqlCondition';
import type { Table } from './tables/defineTable';

interface Selection {
  conditions?: (SqlCondition | undefined | false)[];
  /** Columns with their direction, the first one first. */
  order?: Record<string, 'ASC' | 'DESC'>;
  /** 0 or nothing for all rows. */
  limit?: number;
  offset?: number;
}

/** A selection of one table's rows; conditions and order name its columns under the alias. */
export function selectFrom<Row extends object>(
  table: Table<Row>,
  alias: string,
  { conditions = [], order = {}, limit, offset = 0 }: Selection,
): SelectQueryBuilder<Row> {
  const query = DbSvcV3.getInstance().preDB.getRepository(table).createQueryBuilder(alias);
  for (const condition of conditions) {
    if (condition) query.andWhere(condition.where, condition.parameters);
  }
  for (const [column, direction] of Object.entries(order)) query.addOrderBy(column, direction);
  if (limit) query.limit(limit).offset(offset);
  return query;
}
