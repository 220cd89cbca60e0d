import { plus } from '../../core/numbers/DecimalMath';
import { ClassLevel } from './ClassLevel';
import type { ClassLevelChoice } from './ClassLevelChoice';

/** A class with its own figures. Those below it are rows of their own. */
type ClassRow<Row, Figure extends string> = {
  subRows?: Row[];
} & { [name in Figure]?: number };

/** A class and all below it. */
export const branchOf = <Row extends { subRows?: Row[] }>(row: Row): Row[] => [
  row,
  ...(row.subRows ?? []).flatMap(branchOf),
];

/** A class with what lies below it. */
function whole<Figure extends string, Row extends ClassRow<Row, Figure>>(
  row: Row,
  figures: readonly Figure[],
): Row {
  const all = branchOf(row);
  const sumOf = (field: Figure) => all.reduce((sum, part) => plus(sum, part[field] ?? 0), 0);
  return { ...row, ...Object.fromEntries(figures.map((field) => [field, sumOf(field)])) };
}

/** The classes so far down the tree, from 1 at its top. */
const atDepth = <Row extends { subRows?: Row[] }>(tree: readonly Row[], depth: number): Row[] =>
  depth > 1
    ? atDepth(
        tree.flatMap(({ subRows = [] }) => subRows),
        depth - 1,
      )
    : [...tree];

/** The classes of a level in their order, with what the figures come to. */
export function classRows<Figure extends string, Row extends ClassRow<Row, Figure>>(
  tree: readonly Row[],
  { classLevel: level, includeSubLevel }: Pick<ClassLevelChoice, 'classLevel' | 'includeSubLevel'>,
  order: { field: Figure; isDesc: boolean },
  figures: readonly Figure[],
): Row[] {
  const depth = level - ClassLevel.One + 1;
  const shown =
    level === ClassLevel.All
      ? tree.flatMap(branchOf)
      : atDepth(tree, depth).map((row) => (includeSubLevel ? whole(row, figures) : row));
  const sign = order.isDesc ? -1 : 1;
  return shown
    .filter((row) => figures.some((field) => row[field]))
    .sort((a, b) => sign * ((a[order.field] ?? 0) - (b[order.field] ?? 0)));
}
