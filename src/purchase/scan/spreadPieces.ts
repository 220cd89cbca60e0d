import type { InvAllocation } from '../../goods/editor/stock/GoodsScanInvAllocationStore';
import { changedRow, type SkuRow } from './ScanPreview';

type Spec = Record<'colorId' | 'sizeId', number | string>;

export const isSameSpec = (a: Spec, b: Spec) =>
  Number(a.colorId) === Number(b.colorId) && Number(a.sizeId) === Number(b.sizeId);

/**
 * Spreads the pieces of a style over other colours and sizes. Each piece keeps its price, so that the supplier
 * gets the same sum: a colour and size that pieces of two prices come to has a row for each.
 */
export function spreadPieces(rows: readonly SkuRow[], items: readonly InvAllocation[]): SkuRow[] {
  const [template] = rows;
  const pool = rows.map((row) => ({ ...row, left: row.num }));
  /** Takes pieces that go the same way. */
  function take(from: typeof pool, wanted: number) {
    const nums = new Map<number | undefined, number>();
    let open = wanted;
    for (const one of from) {
      if (one.left * open <= 0) continue;
      const num = Math.abs(one.left) < Math.abs(open) ? one.left : open;
      one.left -= num;
      open -= num;
      nums.set(one.price, (nums.get(one.price) ?? 0) + num);
    }
    return { nums, open };
  }
  const kept = items.map((item) => ({
    item,
    own: pool.filter((row) => isSameSpec(row, item)),
    ...take(
      pool.filter((row) => isSameSpec(row, item)),
      item.stockNum,
    ),
  }));
  return kept.flatMap(({ item, own, nums, open }) => {
    const moved = take(pool, open);
    const usual = own[0]?.price ?? template?.price;
    // More pieces than there were cost what the others do.
    const parts = [...nums, ...moved.nums, [usual, moved.open] as const];
    const byPrice = new Map<number | undefined, number>();
    for (const [price, num] of parts) byPrice.set(price, (byPrice.get(price) ?? 0) + num);
    const filled = [...byPrice].filter(([, num]) => num);
    const { colorId, color, sizeId, size } = item;
    const spec = { colorId: Number(colorId), color, sizeId: Number(sizeId), size };
    return (filled.length ? filled : [[usual, 0] as const]).map(([price, num]) =>
      changedRow({ ...template, ...spec }, { num, price }),
    );
  });
}
