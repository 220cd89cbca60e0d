/*
 * Tells what a customer has bought, or a supplier delivered, of a style: totals for several
 * styles, the bills it was on, or its lines on one bill. Each handler is built twice, for sales
 * and for purchases, and the `kind` it is built with picks the lines and decides through
 * `hidesMoney` whether prices go along. The queries behind the handlers are held to the session's
 * unit.
 */
import { GIFT_LINE } from '../../../src/bill/giftLine';
import type { Line } from '../../core/billKinds';
import type { Handlers } from '../../core/forms/handlers';
import type { Handler } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { rows, value } from '../../core/records/db';
import { find, idsIn, page, records, roundMoney } from '../../core/records/record';
import { checkReading, hidesMoney } from '../billList';

type Kind = 'sale' | 'purchase';

/** How much a party bought or delivered of styles. */
const boughtStyles =
  (kind: Kind): Handler =>
  ({ compId, tenantSpuIds, shopId }, session) => ({
    rows: rows(
      `SELECT tenantSpuId, sum(num) num${hidesMoney(kind, session) ? '' : ', max(realPrice) price'}
       FROM line
       WHERE kind = ? AND flag = 1 AND unitId = ? AND compId = ? AND (? = 0 OR shopId = ?)
       AND tenantSpuId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      kind,
      session.unitId,
      Number(compId) || 0,
      Number(shopId) || 0,
      Number(shopId) || 0,
      JSON.stringify(idsIn({ ids: tenantSpuIds })),
    ),
  });

/** What the goods of a bill cost of their list price, as "90%". */
const discountOf = (bill: number) => {
  // Gifts, returned pieces and goods without a list price stay out, as they would distort the
  // share. Two pieces of list price 100 sold for 180 together give 180 / 200 = 0.9, so "90%".
  const rate = value(
    `SELECT sum(money) / sum(price * num) FROM line
     WHERE bill = ? AND num > 0 AND price > 0 AND typeId <> ${GIFT_LINE}`,
    bill,
  );
  // Keeps one decimal: 0.8567 becomes 857 / 10, so "85.7%". Without a fitting line the rate is
  // null, and both that and 0 give an empty text.
  return rate ? `${roundMoney(Math.round(rate * 1000) / 10)}%` : '';
};

/** What a bill has of a style. */
interface Traded {
  /**
   * The id of the bill, not of a line, because the query groups by bill.
   */
  id: number;
  proDate: string;
  totalNum: number;
  money: number;
  /**
   * The highest real price, should the style be on the bill at several.
   */
  price: number;
  shopId: number;
  ownerId: number;
  compId: number;
  tenantSpuId: number;
}

/** The earlier bills of a style with one customer or supplier. */
const buyRecords =
  (kind: Kind): Handler =>
  (form, session) => {
    // Comes before the query, so that whoever may not read such bills is stopped before anything
    // is looked up.
    checkReading(kind, session);
    const { size, offset } = page(form);
    const shopId = Number(form.shopId) || 0;
    // A `shopId` of 0 or less means every shop, which is why it is bound twice. Bills of one date
    // are ordered by id too; without that their order could differ between two pages, and a bill
    // could show up twice or not at all.
    const found = rows<Traded>(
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
    // Price and money are taken out of the record first and put back only for those who may see
    // them, so hidden amounts don't reach the answer at all.
    const traded = found.map(({ price, money, ...record }) => {
      // May find nothing, hence the `?.` below: the row still appears, with an empty `rem` and the
      // owner of its line.
      const bill = find(kind, record.id, session);
      return {
        ...record,
        ...(!isHidden && { price, money, mainDiscount: discountOf(record.id) }),
        billNo: bill?.billNo,
        rem: bill?.rem ?? '',
        // Several may have sold it.
        vxCaption: { ownerId: caption('ownerIds', bill?.ownerIds || record.ownerId, session) },
      };
    });
    return { rows: withCaptions(traded, session) };
  };

/** The lines of a style on one earlier bill, which is named by its id or its number. */
const buyDetails =
  (kind: Kind): Handler =>
  ({ billId, billNo, tenantSpuId }, session) => {
    checkReading(kind, session);
    // The number is looked up only when there is no id, and the first bill found counts. If
    // neither leads to a bill, the query gets 0 instead of NaN.
    const id = billId ?? (billNo && records(kind, { billNo }, session)[0]?.id);
    const found = rows<Pick<Line, 'id' | 'colorId' | 'sizeId' | 'num' | 'realPrice' | 'money'>>(
      `SELECT id, colorId, sizeId, num, realPrice, money FROM line
       WHERE bill = ? AND kind = ? AND unitId = ? AND tenantSpuId = ? ORDER BY id`,
      Number(id) || 0,
      kind,
      session.unitId,
      Number(tenantSpuId),
    );
    // The unit belongs to the style, so it is read once and put on each line.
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
  'vx-dres-fetchSalesGoodBuyCount': boughtStyles('sale'),
  'vx-dres-fetchPurchageGoodBuyCount': boughtStyles('purchase'),
  'vx-dres-fetchGoodBuyRecords': buyRecords('sale'),
  'vx-dres-fetchGoodPurchageRecords': buyRecords('purchase'),
  'vx-dres-fetchSalesGoodBuyDetails': buyDetails('sale'),
  'vx-dres-fetchPurchageGoodBuyDetails': buyDetails('purchase'),
} satisfies Handlers;
