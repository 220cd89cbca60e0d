import { BillRecordType } from '../../src/bill/BillRecordType';
import { saveBill } from '../bill/bill';
import { costOf } from '../bill/billLines';
import { total } from '../core/ledger';
import { toPrice } from '../core/params';
import { dateText } from '../core/record';
import { keepStockBy } from '../goods/stockKeeper';
import { adjustStock } from './methods/stockAdjust';

/** Among the kinds of business by which stock changes. */
export const NEW_STYLE = 3101;

keepStockBy({
  count({ style, stock }, isNew, session) {
    const recounts = stock
      .filter(
        ({ colorId, sizeId, stockNum }) =>
          stockNum !== total('stock', session.shopId, style.id, colorId, sizeId),
      )
      .map(({ stockNum, ...sku }) => ({ tenantSpuId: style.id, ...sku, commitNum: stockNum }));
    const bizType = isNew ? NEW_STYLE : undefined;
    if (recounts.length) adjustStock(session.shopId, recounts, session, bizType);
  },

  /** As a purchase put aside. */
  awaitBill(awaited, hashKey, session) {
    const details = awaited.flatMap(({ style, stock }) =>
      stock.map(({ colorId, sizeId, stockNum: num }) => {
        const sku = { tenantSpuId: style.id, colorId, sizeId };
        const price = costOf(sku, session) || 0;
        const money = toPrice(price * num, session);
        return { ...sku, spuCode: style.code, num, price, realPrice: price, money };
      }),
    );
    const money = toPrice(
      details.reduce((sum, line) => sum + line.money, 0),
      session,
    );
    const main = {
      hashKey: `${hashKey} stock`,
      shopId: session.shopId,
      compId: awaited[0].style.suppId,
      ownerId: session.userId,
      proDate: dateText(),
      srcType: BillRecordType.CreateGoodsBill,
      totalNum: details.reduce((sum, { num }) => sum + num, 0),
      totalMoney: money,
    };
    saveBill('purchase')({ main, details, payways: [], isPend: 1 }, session);
  },
});
