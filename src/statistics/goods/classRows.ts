import { plus } from '../../core/DecimalMath';
import type { Json } from '../../core/Json';
import { ClassLevel } from './ClassLevel';

/** A class and all below it. */
export const branchOf = (row: Json): Json[] => [row, ...(row.subRows ?? []).flatMap(branchOf)];

const sumOf = (rows: Json[], field: string) =>
  rows.reduce((sum: number, row) => plus(sum, row[field]), 0);

/** A class with what was sold below it. */
function whole(row: Json): Json {
  const all = branchOf(row);
  return {
    ...row,
    actualSalesMoney: sumOf(all, 'actualSalesMoney'),
    actualSalesNum: sumOf(all, 'actualSalesNum'),
  };
}

/** The classes of a level, those that sold most first. */
export function classRows(
  tree: readonly Json[],
  level: ClassLevel,
  includesSub: boolean,
  order: { field: string; isDesc: boolean },
): Json[] {
  const all = tree.flatMap(branchOf);
  const depth = level - ClassLevel.One + 1;
  const shown =
    level === ClassLevel.All
      ? all
      : all.filter((row) => row.level === depth).map((row) => (includesSub ? whole(row) : row));
  const sign = order.isDesc ? -1 : 1;
  return shown
    .filter((row) => row.actualSalesMoney || row.actualSalesNum)
    .sort((a, b) => sign * (a[order.field] - b[order.field]))
    .map((row, place) => ({ ...row, vxSeq: place + 1 }));
}
