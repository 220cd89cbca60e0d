import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import { saveBill } from '../bill/bill';
import { costOf } from '../bill/billLines';
import type { Fields } from '../core/forms/form';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, moneyOf, sum } from '../core/records/amounts';
import { value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { dateText, records } from '../core/records/record';
import { keepStockBy } from '../goods/stockKeeper';
import { adjustStock, renamePieces } from './methods/stockAdjust';

/** Among the kinds of business by which stock changes. */
export const NEW_STYLE = 3101;

/** With how many pieces a style has begun, as far as that was said. */
const openingNum = (shopId: number, styleId: number, { colorId, sizeId }: SkuId) =>
  value(
    `SELECT sum(num) FROM stockMove move JOIN rec ON rec.id = move.bill
     WHERE move.shopId = ? AND tenantSpuId = ? AND colorId = ? AND sizeId = ?
       AND kind = 'stockAdjust' AND json_extract(data, '$.bizType') = ${NEW_STYLE}`,
    shopId,
    styleId,
    colorId,
    sizeId,
  ) ?? 0;

/** A delivery is one purchase, however many new styles it brings: the next one joins those that wait since today. */
function begunPurchase(compId: number, session: Session) {
  const { shopId, userId: ownerId } = session;
  const { CreateGoodsBill: srcType } = BillRecordType;
  const wanted = { billKind: 'purchase', flag: 1, srcType, shopId, compId, ownerId } as const;
  return records('pend', { ...wanted, proDate: dateText() }, session).at(-1);
}

keepStockBy({
  count({ style, stock }, isNew, session) {
    const { shopId } = session;
    const recounts = stock.flatMap(({ stockNum, colorId, sizeId }) => {
      const sku = { colorId, sizeId };
      const now = total('stock', shopId, style.id, colorId, sizeId);
      // Who corrects how many there were at first doesn't mean those that were sold since.
      const commitNum = isNew ? sum([now, stockNum, -openingNum(shopId, style.id, sku)]) : stockNum;
      return commitNum === now ? [] : { tenantSpuId: style.id, ...sku, commitNum };
    });
    const bizType = isNew ? NEW_STYLE : undefined;
    if (recounts.length) adjustStock(session.shopId, recounts, session, bizType);
  },

  rename(pieces, session) {
    for (const shopId of new Set(pieces.map((piece) => piece.shopId))) {
      const own = pieces.filter((piece) => piece.shopId === shopId);
      renamePieces(shopId, own, session);
    }
  },

  /** As a purchase put aside. */
  awaitBill(awaited, hashKey, session) {
    const compId = Number(awaited[0].style.suppId) || 0;
    const begun = begunPurchase(compId, session);
    const ids = new Set(awaited.map(({ style }) => style.id));
    const lines: Fields<'tenantSpuId' | 'num' | 'money'>[] = begun?.details ?? [];
    const others = lines.filter(({ tenantSpuId }) => !ids.has(Number(tenantSpuId)));
    const added = awaited.flatMap(({ style, stock }) =>
      stock.map(({ colorId, sizeId, stockNum: num }) => {
        const sku = { tenantSpuId: style.id, colorId, sizeId };
        const price = costOf(sku, session) || 0;
        const money = toPrice(price * num, session);
        return { ...sku, spuCode: style.code, num, price, realPrice: price, money };
      }),
    );
    const details = [...others, ...added];
    const main = {
      hashKey: `${hashKey} stock`,
      shopId: session.shopId,
      compId,
      ownerId: session.userId,
      proDate: dateText(),
      srcType: BillRecordType.CreateGoodsBill,
      totalNum: sum(details.map(({ num }) => amount(num))),
      // Costs and discounts that somebody has typed since stay in it.
      totalMoney: sum([amount(begun?.totalMoney), -moneyOf(lines), moneyOf(details)]),
    };
    const form = { ...begun?.form, pendId: begun?.id, main, details, isPend: 1 };
    saveBill('purchase')({ payways: [], ...form }, session);
  },
});
