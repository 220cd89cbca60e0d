import type { BillFullLine } from './BillFullRecord';

interface GoodsGroup<Line extends BillFullLine = BillFullLine> {
  key: string;
  data: Line[];
}

/** The lines of a saved bill by style; gifts stand apart. */
export function linesByStyle<Line extends BillFullLine>(lines: readonly Line[]) {
  const groups = new Map<string, Line[]>();
  for (const line of lines) {
    const key = `${line.tenantSpuId}_${line.typeId}`;
    const group = groups.get(key);
    if (group) group.push(line);
    else groups.set(key, [line]);
  }
  return Array.from(groups, ([key, data]): GoodsGroup<Line> => ({ key, data }));
}
