import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import { partBetween, type Shares } from '../../src/bill/refund/refundShares';
import type { SaleForm } from '../../src/bill/saleForm';
import { cancelBill, storeBill } from '../bill/bill';
import type { Bill } from '../core/billKinds';
import { priceScale } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { row, rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import { refundsOf } from './moneyBack';

/** The recharge with which a sale gave cash back. */
export const cashBackBill = (saleId: number): Bill | undefined => {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'recharge' AND flag = 1
     AND json_extract(data, '$.relBillId') = ? AND json_extract(data, '$.srcType') = ?`,
    saleId,
    RechargeBillSrcType.billedCash,
  );
  return found && JSON.parse(found.data);
};

/** The cash comes back as gift money, on a recharge of its own. */
export function bookCashBack(
  { id: relBillId, compId, shopId, ownerId, proDate }: Bill,
  giftsMoney: number,
  session: Session,
  known?: Bill,
) {
  const main = { compId, shopId, ownerId, proDate, giftsMoney, relBillId, id: known?.id };
  const source = { srcType: RechargeBillSrcType.billedCash, rechargeMoney: 0, totalMoney: 0 };
  const recharge = { main: { ...main, ...source }, details: [], payways: [], fin: { balance: 0 } };
  // Its day is the sale's, also for who may choose none.
  storeBill('recharge', recharge as unknown as SaleForm, { ...session, isBoss: true });
}

/** Gives a sale's cash again to whom a refund had taken it from. */
export function giveCashAgain(sale: Bill, compId: number, money: number, session: Session) {
  const left = cashBackBill(sale.id);
  bookCashBack({ ...sale, compId }, sum([money, left?.giftsMoney ?? 0]), session, left);
}

/** Of the same cash what went back with goods on bills that don't name the sale. */
const takenElsewhere = (saleId: number) =>
  rows<{ cash: number }>(
    `SELECT json_extract(taken.value, '$.cash') cash FROM rec, json_each(rec.data, '$.takenBack') taken
     WHERE json_extract(taken.value, '$.sale') = ?1 AND rec.id IN (
       SELECT used.bill FROM line JOIN returnedPiece used ON used.soldLine = line.id
       WHERE line.bill = ?1)`,
    saleId,
  ).map(({ cash }) => cash);

/** What a sale gave at first, with what refunds have taken of it since. */
export const wholeCash = (saleId: number) =>
  sum([
    cashBackBill(saleId)?.giftsMoney ?? 0,
    ...refundsOf(saleId).map(({ cashTaken }) => amount(cashTaken)),
    ...takenElsewhere(saleId),
  ]);

/**
 * What of a sale's cash goes back with some of its goods. After a return between others was cancelled, the
 * rounded parts differ from the whole by a cent: the last one takes it along.
 */
export function cashFor(saleId: number, shares: Shares, session: Session) {
  const scale = priceScale(session);
  const part = partBetween(shares, wholeCash(saleId), scale);
  const left = cashBackBill(saleId)?.giftsMoney ?? 0;
  const isRounding = shares[1] === 1 && part > 0 && sum([left, -part]) <= 2 * 10 ** -scale;
  return isRounding ? left : part;
}

/** Takes cash that a sale gave from whoever got it, all of it or so much. Says what that leaves him. */
export function takeBackCash(saleId: number, session: Session, part?: number) {
  const given = cashBackBill(saleId);
  if (!given) return;
  const rest = part === undefined ? 0 : Math.max(0, sum([given.giftsMoney, -part]));
  if (rest) bookCashBack({ ...given, id: saleId }, rest, session, given);
  else cancelBill('recharge', given.id, session);
  const { compId } = given;
  return { compId, money: sum([given.giftsMoney, -rest]), left: total('gift', compId) };
}

/** The cash that a sale gave was spent before the sale is taken back. */
export const warnOfSpentCash = (taken: ReturnType<typeof takeBackCash>) =>
  taken && taken.left < 0 ? [`返现已使用，收回后客户的赠送金为${taken.left}元。`] : [];
