import { BillRecordType } from '../../src/bill/BillRecordType';
import { isGiftLine } from '../../src/bill/giftLine';
import type { Bill, Line } from '../core/billKinds';
import { ownerOfShop, type Session } from '../core/people/session';
import { amount, listWorth, roundCents, spread, sum } from '../core/records/amounts';
import { insertAll, rows, run, value } from '../core/records/db';
import { get, roundMoney } from '../core/records/record';
import { isRefund, rechargedMoney } from '../points/points';
import { returnsOf } from '../sale/goodsLeft';
import { originsOf } from '../sale/lastBought';
import { favorOf, otherCostOf } from './billMoney';
import { isUnsold } from './unsold';

/** Earlier debts that were paid along with the sale were sold on their own day. */
export const soldMoney = ({
  totalMoney,
  verified = 0,
}: {
  totalMoney?: number;
  verified?: number;
}) => roundMoney((totalMoney ?? 0) + verified);

const isSale = (bill: Bill) =>
  bill.kind === 'sale' && Number(bill.srcType) !== BillRecordType.CollectionBill && !isUnsold(bill);

/**
 * Whether somebody has more pieces than before a sale. Who changes a piece for another one has bought once, and who only
 * brings some back buys nothing.
 */
export const IS_PURCHASE = 'num > 0';

/** Takes a sale out of all reports. */
export function forgetSold(billId: number) {
  run('DELETE FROM sold WHERE bill = ?', billId);
  run('DELETE FROM soldLine WHERE bill = ?', billId);
}

type Sold = Pick<
  Line,
  'tenantSpuId' | 'colorId' | 'sizeId' | 'typeId' | 'num' | 'price' | 'money' | 'cost' | 'offMoney'
>;

/** What a `line` of a sale counts for: its part of what was sold, as every report has it. */
export const LINE_WORTH = `(SELECT money FROM soldLine part WHERE part.unitId = line.unitId
  AND part.proDate = line.proDate AND part.bill = line.bill
  AND part.place = json_extract(line.data, '$.place'))`;

/** What counts of a bill's lines, in their order: reading all that they say takes much longer. */
const soldLines = (bill: number) =>
  rows<Sold>(
    `SELECT tenantSpuId, colorId, sizeId, typeId, num, price, money, cost,
       json_extract(data, '$.offMoney') offMoney
     FROM line WHERE bill = ? ORDER BY json_extract(data, '$.place'), id`,
    bill,
  );

/** Where the customer gets money, what is wiped off stays with the shop. Debts that are settled count for it, too. */
const directionOf = ({ totalMoney }: Bill) => (totalMoney < 0 ? -1 : 1);

/** What came on top of the goods, such as a delivery; below 0 where it went back. */
export function extraOf(bill: Bill, session: Session) {
  if (Number(bill.srcType) === BillRecordType.SaleReturnBill) return 0;
  return otherCostOf({ ...bill.form, main: bill }, session) * directionOf(bill);
}

const [OFF, COUPON_OFF] = ['offMoney', 'couponOff'].map(
  (name) => `json_extract(data, '$.${name}')`,
);
/** What goods cost with their offers. */
const WORTH = `max(0, money - ifnull(${OFF}, 0))`;
/** By which goods take along what was taken off their whole sale. Former sales don't say which offer took what. */
const WEIGHTS = {
  favorMoney: WORTH,
  scoreMoney: WORTH,
  actMoney: `(${OFF} - ifnull(${COUPON_OFF}, 0))`,
  coupMoney: `ifnull(${COUPON_OFF}, ${OFF})`,
};

/** How much of a sale's goods had come back before a bill, by such a weight: from 0 to 1. */
function shareBack(sale: number, before: number, weight = WORTH) {
  const [share, byWorth] = [weight, WORTH].map((one) => `sum(${one} * back / num) / sum(${one})`);
  return (
    value(
      `SELECT coalesce(${share}, ${byWorth}) FROM (SELECT money, num, data,
         ifnull((SELECT sum(-num) FROM line back
           WHERE relId > 0 AND relId = line.id AND flag = 1 AND bill < ?2), 0)
         + ifnull((SELECT sum(num) FROM returnedPiece WHERE soldLine = line.id AND bill < ?2), 0) back
       FROM line WHERE bill = ?1 AND num > 0 AND money > 0)`,
      sale,
      before,
    ) ?? 0
  );
}

/**
 * Tells the part of a sale's money that goes with the goods of it that come back on a bill, as a number below 0. So
 * counted, the parts of several returns add up to the whole.
 */
const partBack =
  (sale: Bill, refund: Bill) =>
  (money: number, weight = WORTH, gone = 0) => {
    if (!money) return 0;
    const until = (before: number) =>
      roundCents((money * (shareBack(sale.id, before, weight) - gone)) / (1 - gone || 1));
    return roundMoney(until(refund.id) - until(refund.id + 1));
  };

const salesBehind = ({ id }: Bill, session: Session) =>
  originsOf(id).map((sale) => get('sale', sale, session) as Bill);

type Moved = Record<'money' | 'backMoney', number>;

interface OwnMoney {
  storedPaid: number;
  giftPaid: number;
}

const paidIn = (sale: Bill): OwnMoney => ({
  storedPaid: amount(rechargedMoney(sale)),
  giftPaid: amount(sale.giftPaid),
});

/** What of such money had paid the goods that come back on a bill: a number below 0. */
function ownMoneyBack(bill: Bill, session: Session): OwnMoney {
  const parts = salesBehind(bill, session).map((sale) => {
    const part = partBack(sale, bill);
    const { storedPaid, giftPaid } = ownMoneyHeld(sale, session);
    return { storedPaid: part(storedPaid), giftPaid: part(giftPaid) };
  });
  return {
    storedPaid: sum(parts.map(({ storedPaid }) => storedPaid)),
    giftPaid: sum(parts.map(({ giftPaid }) => giftPaid)),
  };
}

/** What of such money has paid the goods of a sale, also by others that came back for them. */
function ownMoneyHeld(sale: Bill, session: Session): OwnMoney {
  const [known] = rows<Moved>(
    'SELECT money, backMoney FROM sold WHERE bill = ? AND backMoney > 0',
    sale.id,
  );
  if (!known) return paidIn(sale);
  const back = ownMoneyBack(sale, session);
  const now = ownMoneyIn(sale, known, session);
  return {
    storedPaid: sum([now.storedPaid, -back.storedPaid]),
    giftPaid: sum([now.giftPaid, -back.giftPaid]),
  };
}

/**
 * What was paid with money that a customer had paid in, or got as a gift. However goods that come back are paid out, they
 * take what their sale had brought, as far as no others are taken for them. Gift money stays in these, but for what the bill
 * has made gift money again.
 */
function ownMoneyIn(bill: Bill, { money, backMoney }: Moved, session: Session): OwnMoney {
  if (money >= 0 || backMoney <= 0) return paidIn(bill);
  const back = ownMoneyBack(bill, session);
  const gone = isRefund(bill) ? back.giftPaid : amount(bill.giftPaid);
  const staying = sum([back.giftPaid, -gone]);
  const share = Math.min(1, -money / Math.max(0, sum([backMoney, staying])));
  return {
    storedPaid: roundCents(back.storedPaid * share),
    giftPaid: isRefund(bill) ? roundCents(gone * share) : gone,
  };
}

/** Of what was taken off whole sales, the part that goes with the goods that come back on a bill. */
function offWithReturn(refund: Bill, session: Session) {
  const offs = salesBehind(refund, session).map((sale) => offOfSale(sale, refund));
  return (field: keyof typeof WEIGHTS) => sum(offs.map((off) => off(field)));
}

function offOfSale(sale: Bill, refund: Bill) {
  const part = partBack(sale, refund);
  // What is let off of the debt later is taken off the goods that the customer still has with that bill.
  const letOff = rows<{ bill: number; num: number }>(
    "SELECT bill, num FROM debtMark WHERE what = 'letOff' AND sale = ? AND bill < ?",
    sale.id,
    refund.id,
  ).map(({ bill, num }) => part(num, WORTH, shareBack(sale.id, bill + 1)));
  // What the sale itself wiped off debts went off the goods of these.
  const offDebts = value(
    "SELECT sum(num) FROM debtMark WHERE bill = ? AND what = 'letOff'",
    sale.id,
  );
  const own = { ...sale, favorMoney: sum([amount(sale.favorMoney), -amount(offDebts)]) };
  return (field: keyof typeof WEIGHTS) =>
    sum([part(amount(own[field]), WEIGHTS[field]), ...(field === 'favorMoney' ? letOff : [])]);
}

const NO_GOODS = { cost: 0, num: 0, discount: 0, tenantSpuId: 0, colorId: 0, sizeId: 0 };

/**
 * What a sale brought less than its bill says: whatever lets a debt off, that comes from the goods which were owed, and
 * not from the bill that settles them.
 */
const letOffOn = (bill: string) => `round(
  (SELECT total(num) FROM total WHERE what = 'letOff' AND a = ${bill})
  - (SELECT total(num) FROM debtMark WHERE +what = 'letOff' AND bill = ${bill}), 2)`;

export const letOffMoney = (saleId: number) => value(`SELECT ${letOffOn('?1')}`, saleId) ?? 0;

/** Notes what a sale counts for in reports, in place of what it counted for before. */
export function noteSold(bill: Bill, session: Session) {
  forgetSold(bill.id);
  if (!isSale(bill)) return;
  const { id, unitId, proDate, shopId, compId, ownerId, ownerIds, createdDate } = bill;
  const lines = soldLines(bill.id);
  // Vouchers that came back with the goods paid nothing after all.
  const vouchersBack = amount(bill.vouchersBack);
  const atOnce = roundMoney(soldMoney(bill) - vouchersBack);
  // A debt that nobody pays was never earned.
  const letOff = letOffMoney(bill.id);
  const money = roundMoney(atOnce - letOff);
  // What an activity or a coupon took off some goods doesn't make others cheaper.
  const prices = lines.map((line) => roundMoney(line.money - (line.offMoney ?? 0)));
  const goods = sum(prices);
  // What was taken from the whole bill is taken from each line, and so is what came on top. Goods that
  // were taken back in exchange have no part in it.
  const direction = goods < 0 ? -1 : 1;
  const weights = prices.map((price) => Math.max(0, price * direction));
  const isFree = weights.every((weight) => !weight);
  const shares = isFree ? lines.map(({ num }) => Math.abs(num)) : weights;
  const form = { ...bill.form, main: bill } as unknown as Parameters<typeof otherCostOf>[0];
  const extra = extraOf(bill, session);
  const changes = spread(roundMoney(money - goods), shares);
  // Who comes with a card has paid for the use: no price was taken off.
  const extras = spread(sum([extra, amount(bill.timesCardDeductionMoney)]), shares);
  const parts = lines.map((line, place) => {
    const own = roundMoney(prices[place] + changes[place]);
    return {
      money: own,
      cost: roundCents(line.cost * line.num),
      num: line.num,
      discount: roundMoney(listWorth(line) - own + extras[place]),
      tenantSpuId: line.tenantSpuId,
      colorId: line.colorId,
      sizeId: line.sizeId,
    };
  });
  // Only a fee, such as for a delivery, or change that was wiped off debts: no goods came to it.
  if (!parts.length) parts.push({ ...NO_GOODS, money, discount: roundMoney(extra - money) });
  const where = { unitId, proDate, bill: id, shopId };
  const same = Object.values(where);
  insertAll(
    'soldLine',
    [...Object.keys(where), 'place', ...Object.keys(parts[0])],
    parts.map((part, place) => [...same, place, ...Object.values(part)]),
  );
  const of = (field: 'money' | 'cost' | 'num' | 'discount', some = parts) =>
    sum(some.map((part) => part[field]));
  const back = parts.filter(({ num }) => num < 0);
  const backMoney = -of('money', back);
  const off = offWithReturn(bill, session);
  const [wipedOff, wipedBack] = [favorOf(form, session) * directionOf(bill), off('favorMoney')];
  const whole = {
    ...where,
    hour: Number(String(createdDate).slice(11, 13)) || 0,
    compId,
    ownerIds: String(ownerIds || ownerId || 0),
    money: of('money'),
    cost: of('cost'),
    num: of('num'),
    discount: of('discount'),
    giftNum: sum(lines.filter(isGiftLine).map(({ num }) => num)),
    backNum: -of('num', back),
    backMoney,
    // What is wiped off goods that come back at their full price is what was wiped off them before.
    favorMoney:
      sum([wipedOff < 0 ? Math.min(wipedOff, wipedBack) : sum([wipedOff, wipedBack]), letOff]) || 0,
    actMoney: sum([amount(bill.actMoney), off('actMoney')]),
    coupMoney: sum([amount(bill.coupMoney), off('coupMoney')]),
    scoreMoney: sum([amount(bill.scoreMoney), off('scoreMoney')]),
    ...ownMoneyIn(bill, { money, backMoney }, session),
    grouponPaid: amount(bill.grouponPaid) - vouchersBack,
    letOff,
  };
  insertAll('sold', Object.keys(whole), [Object.values(whole)]);
}

/** Notes the returns of a sale anew: what was taken off it has changed, or is shared with others now. */
export function noteReturns(sale: number, session: Session) {
  const bills = new Set(returnsOf(sale).map(({ bill }) => bill));
  for (const bill of bills) noteSold(get('sale', bill, session) as Bill, session);
}

/** Few bills are, and a customer may have thousands. */
const MAY_BE_LET_OFF = `(letOff <> 0 OR bill IN (
  SELECT sale FROM debtMark WHERE what = 'letOff' UNION SELECT bill FROM debtMark WHERE what = 'letOff'))`;

/** Notes those sales of a customer anew of whose debt another part is let off by now. */
export function followLetOff(compId: number, session: Session) {
  for (const { bill } of rows<{ bill: number }>(
    `SELECT bill FROM sold WHERE compId = ? AND compId > 0 AND ${MAY_BE_LET_OFF}
     AND letOff <> ${letOffOn('sold.bill')}`,
    compId,
  )) {
    noteSold(get('sale', bill, session) as Bill, session);
    noteReturns(bill, session);
  }
}

/** Makes up for what a program did that didn't know these notes: sales without any, and those of void ones. */
export function noteFormerSales() {
  const isVoid = "SELECT id FROM rec WHERE kind = 'sale' AND flag <> 1";
  run(`DELETE FROM sold WHERE bill IN (${isVoid})`);
  run(`DELETE FROM soldLine WHERE bill IN (${isVoid})`);
  // One at a time: all together they could be more than memory holds.
  for (const { id, unitId } of rows<{ id: number; unitId: number }>(
    "SELECT id, unitId FROM rec WHERE kind = 'sale' AND flag = 1 AND id NOT IN (SELECT bill FROM sold) ORDER BY id",
  )) {
    const session = ownerOfShop({ unitId });
    noteSold(get('sale', id, session) as Bill, session);
  }
}

/** Former programs had noted otherwise what was let off, brought back, and settled with debts: all that is noted anew. */
export const forgetFormer = () =>
  run(`DELETE FROM sold WHERE letOff <> ${letOffOn('sold.bill')} OR bill IN (
    SELECT id FROM rec WHERE kind = 'sale'
    AND (json_extract(data, '$.verified') <> 0 OR json_extract(data, '$.backNum') < 0))`);
