import { runInAction } from 'mobx';
import type { GoodsItem } from '../../db/GoodsItem';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import type { CheckedReturn } from './BillApiSvc';
import type { BillDetailItem } from './BillDetailItem';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { goodsKeyOf } from './styleMap';

type Check<Row> = (form: { details: object[] }) => Promise<ServerResponse<Rows<Row>>>;

/**
 * The returned lines that the server objects to, each with the pieces that were got before; nothing
 * when all is well. An edited bill's own returns don't count as former ones.
 */
export async function findWrongReturns<Row extends CheckedReturn>(
  store: CoreBillEditorStore,
  check: Check<Row>,
  isWrong: (row: Row) => boolean,
  partyOf = (_goods: GoodsItem) => store.customer?.id ?? 0,
): Promise<BillDetailItem[] | undefined> {
  const lines = new Map(
    store.detailItems.filter(({ num }) => num < 0).map((line) => [line.goodsItem.key, line]),
  );
  if (!lines.size) return undefined;
  const saved = (store.type === 'edit' && store.originData?.details) || [];
  const own = new Map(saved.filter(({ num }) => num < 0).map((row) => [goodsKeyOf(row), row.id]));
  const details = Array.from(lines, ([key, { goodsItem, num }]) => ({
    tenantSpuId: goodsItem.tenantSpuId,
    colorId: goodsItem.colorID,
    sizeId: goodsItem.sizeID,
    num,
    compId: partyOf(goodsItem),
    ...(own.has(key) && { detIdNotEq: own.get(key) }),
  }));
  const { data } = await check({ details });
  const wrong = (data?.rows ?? []).filter(isWrong).flatMap((row) => {
    const line = lines.get(goodsKeyOf(row));
    if (line) runInAction(() => line.updateGoods({ soldNum: row.soldNum ?? row.purNum ?? 0 }));
    return line ?? [];
  });
  return wrong.length ? wrong : undefined;
}
