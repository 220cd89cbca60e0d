/*
 * Asks the server about the returned goods of a bill and leads its objections back to the lines.
 * Lines are grouped by goods key, each group goes out as one row with its pieces added up, and the
 * key of an answered row finds the group again. The caller supplies the request and the test for a
 * wrong row.
 */
import { runInAction } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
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
  const returned = store.detailItems.filter(({ num }) => num < 0);
  const lines = new Map(returned.map((line) => [line.goodsItem.key, store.linesLike(line)]));
  if (!lines.size) return undefined;
  const saved = (store.type === 'edit' && store.originData?.details) || [];
  // Where the saved bill returned the same goods in several rows, the id of the last one is sent.
  const ownIds = new Map(
    saved.filter(({ num }) => num < 0).map((row) => [goodsKeyOf(row), row.id]),
  );
  const details = Array.from(lines, ([key, own]) => {
    // Needs `linesLike` to give at least one line, as the goods are read from the first.
    const [{ goodsItem }] = own;
    return {
      tenantSpuId: goodsItem.tenantSpuId,
      colorId: goodsItem.colorID,
      sizeId: goodsItem.sizeID,
      num: plus(0, ...own.map(({ num }) => num)),
      compId: partyOf(goodsItem),
      ...(ownIds.has(key) && { detIdNotEq: ownIds.get(key) }),
    };
  });
  const { data } = await check({ details });
  // An answer without data counts as no objection.
  const wrong = (data?.rows ?? []).filter(isWrong).flatMap((row) => {
    const own = lines.get(goodsKeyOf(row)) ?? [];
    const soldNum = row.soldNum ?? row.purNum ?? 0;
    // The code runs after an `await`, outside any action of the caller, so the change to the lines
    // needs its own.
    runInAction(() => {
      for (const line of own) line.updateGoods({ soldNum });
    });
    return own;
  });
  return wrong.length ? wrong : undefined;
}
