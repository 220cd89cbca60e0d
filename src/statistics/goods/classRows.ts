import { plus } from '../../core/DecimalMath';
import type { Json } from '../../core/Json';
import { ClassLevel } from './ClassLevel';

/** A class and all below it. */
export const branchOf = (row: Json): Json[] => [row, ...(row.subRows ?? []).flatMap(branchOf)];

const sumOf = (rows: Json[], field: string) =>
  rows.reduce((sum: number, row) => plus(sum, row[field]), 0);

const SOLD = ['actualSalesMoney', 'actualSalesNum'];

/** A class with what lies below it. */
function whole(row: Json, figures: readonly string[]): Json {
  const all = branchOf(row);
  return { ...row, ...Object.fromEntries(figures.map((field) => [field, sumOf(all, field)])) };
}

/** The classes of a level in their order, with what the figures come to. */
export function classRows(
  tree: readonly Json[],
  level: ClassLevel,
  includesSub: boolean,
  order: { field: string; isDesc: boolean },
  figures: readonly string[] = SOLD,
): Json[] {
  const all = tree.flatMap(branchOf);
  const depth = level - ClassLevel.One + 1;
  const shown =
    level === ClassLevel.All
      ? all
      : all
          .filter((row) => row.level === depth)
          .map((row) => (includesSub ? whole(row, figures) : row));
  const sign = order.isDesc ? -1 : 1;
  return shown
    .filter((row) => figures.some((field) => row[field]))
    .sort((a, b) => sign * (a[order.field] - b[order.field]))
    .map((row, place) => ({ ...row, vxSeq: place + 1 }));
}
