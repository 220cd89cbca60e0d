import { Features } from '../../../src/core/Features';

import { checkReading, hidesMoney } from '../../bill/billList';
import { withCaptions } from '../../core/captions';
import { rows, value } from '../../core/db';
import { find, idsIn, page, records, roundMoney } from '../../core/record';
import { need } from '../../core/rights';
import type { Form, Handler } from '../../core/session';
import { boughtStyles } from '../../customer/methods/party';
import { shopAskedFor } from './goodsList';

/** Stock by style, colour and size, joined by "_". */
const inventory: Handler = (form, session) => {
  const shopId = shopAskedFor(form, session);
  const ids = idsIn({
    ids: form.tenantSpuIds ?? form.spuIds ?? form.ids,
    id: form.id,
    list: form.list,
  });
  const found = rows<Form>(
    `SELECT b tenantSpuId, c colorId, d sizeId, num stockNum FROM total
     WHERE what = 'stock' AND a = (SELECT id FROM rec WHERE id = ? AND unitId = ?)
     AND b IN (SELECT value FROM json_each(?))`,
    shopId,
    session.unitId,
    JSON.stringify(ids),
  );
  return Object.fromEntries(
    found.map((sku) => [[sku.tenantSpuId, sku.colorId, sku.sizeId].join('_'), sku]),
  );
};

/** The figures of every colour and size of a style, in one shop or in all of them. */
const stockSheet: Handler = (form, session) => {
  const spuId = Number(form.tenantSpuId ?? form.id);
  const shopId = Number(form.shopId) || 0;
  if (shopId !== session.shopId) need(Features.other.showMutilShopStock, session);
  const found = rows<Form>(
    `SELECT what.shopId invId, what.colorId, what.sizeId, sum(stockNum) stockNum,
       sum(salesNum) salesNum, sum(backNum) backNum, sum(purNum) purNum,
       sum(moveOutNum) moveOutNum, sum(moveInNum) moveInNum
     FROM (
       SELECT a shopId, c colorId, d sizeId, num stockNum, 0 salesNum, 0 backNum, 0 purNum,
         0 moveOutNum, 0 moveInNum
       FROM total WHERE what = 'stock' AND b = ?
       UNION ALL
       SELECT shopId, colorId, sizeId, 0, CASE WHEN kind = 'sale' THEN max(num, 0) ELSE 0 END,
         CASE WHEN kind = 'sale' THEN -min(num, 0) ELSE 0 END,
         CASE WHEN kind = 'purchase' THEN num ELSE 0 END, 0, 0
       FROM line WHERE tenantSpuId = ? AND flag = 1
       UNION ALL
       SELECT a, c, d, 0, 0, 0, 0, -min(num, 0), max(num, 0)
       FROM flow JOIN rec move ON move.id = flow.bill
         AND move.kind IN ('transfer', 'chainTransfer')
       WHERE what = 'stock' AND b = ?
     ) what JOIN rec ON rec.id = what.shopId AND rec.unitId = ?
     WHERE ? <= 0 OR what.shopId = ?
     GROUP BY what.shopId, what.colorId, what.sizeId`,
    spuId,
    spuId,
    spuId,
    session.unitId,
    shopId,
    shopId,
  );
  return { rows: withCaptions(found, session) };
};

/** What the goods of a bill cost of their list price, as "90%". */
const discountOf = (bill: number) => {
  const rate = value(
    `SELECT sum(money) / sum(price * num) FROM line
     WHERE bill = ? AND num > 0 AND price > 0 AND typeId <> 2`,
    bill,
  );
  return rate ? `${roundMoney(Math.round(rate * 1000) / 10)}%` : '';
};

/** The earlier bills of a style with one customer or supplier. */
const buyRecords =
  (kind: 'sale' | 'purchase'): Handler =>
  (form, session) => {
    checkReading(kind, session);
    const { size, offset } = page(form);
    const shopId = Number(form.shopId) || 0;
    const found = rows<Form>(
      `SELECT bill id, max(proDate) proDate, sum(num) totalNum, sum(money) money,
         max(realPrice) price, shopId, ownerId, compId, tenantSpuId
       FROM line WHERE kind = ? AND flag = 1 AND unitId = ? AND tenantSpuId = ? AND compId = ?
       AND (? <= 0 OR shopId = ?)
       GROUP BY bill ORDER BY max(proDate) DESC, bill DESC LIMIT ? OFFSET ?`,
      kind,
      session.unitId,
      Number(form.tenantSpuId),
      Number(form.compId) || 0,
      shopId,
      shopId,
      size,
      offset,
    );
    const isHidden = hidesMoney(kind, session);
    const records = found.map(({ price, money, ...record }) => {
      const bill = find(kind, record.id, session);
      return {
        ...record,
        ...(!isHidden && { price, money, mainDiscount: discountOf(record.id) }),
        billNo: bill?.billNo,
        rem: bill?.rem ?? '',
      };
    });
    return { rows: withCaptions(records, session) };
  };

/** The lines of a style on one earlier bill, which is named by its id or its number. */
const buyDetails =
  (kind: 'sale' | 'purchase'): Handler =>
  ({ billId, billNo, tenantSpuId }, session) => {
    checkReading(kind, session);
    const id = billId ?? (billNo && records(kind, { billNo }, session)[0]?.id);
    const found = rows<Form>(
      `SELECT id, colorId, sizeId, num, realPrice, money FROM line
       WHERE bill = ? AND kind = ? AND unitId = ? AND tenantSpuId = ? ORDER BY id`,
      Number(id) || 0,
      kind,
      session.unitId,
      Number(tenantSpuId),
    );
    const unit = find('dres_style', tenantSpuId, session)?.unit;
    const isHidden = hidesMoney(kind, session);
    return {
      rows: withCaptions(
        found.map(({ realPrice, money, ...line }) => ({
          ...line,
          ...(!isHidden && { realPrice, money }),
          unit,
        })),
        session,
      ),
    };
  };

export default {
  'vx-dres-fetchGoodsInventory': inventory,
  'vx-dres-stockSheet': stockSheet,
  'vx-dres-fetchGoodsImages': (form, session) => ({
    rows: withCaptions(
      idsIn({ list: form.list, ids: form.tenantSpuIds ?? form.ids, id: form.id }).flatMap((id) => {
        const style = find('dres_style', id, session);
        return style ? { id, docId: style.docId } : [];
      }),
      session,
    ),
  }),
  'vx-mdm-checkChainAllowCreateSpu': () => ({ val: true }),
  'vx-dres-fetchSalesGoodBuyCount': boughtStyles('sale'),
  'vx-dres-fetchPurchageGoodBuyCount': boughtStyles('purchase'),
  'vx-dres-fetchGoodBuyRecords': buyRecords('sale'),
  'vx-dres-fetchGoodPurchageRecords': buyRecords('purchase'),
  'vx-dres-fetchSalesGoodBuyDetails': buyDetails('sale'),
  'vx-dres-fetchPurchageGoodBuyDetails': buyDetails('purchase'),
  'vx-dres-speicalSpu-getByCode': ({ code }, session) =>
    records('specialGoods', { code }, session)[0],
  'vx-dres-speicalSpu-list': (_form, session) => ({ rows: records('specialGoods', {}, session) }),
} satisfies Record<string, Handler>;
