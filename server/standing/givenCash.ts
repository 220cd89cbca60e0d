import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { cancelBill, storeBill } from '../bill/bill';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, get } from '../core/records/record';

/** The recharges with which a sale gave cash back, the last of them at the end: a return may have ended one. */
const recharges = (saleId: number): Bill[] =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'recharge' AND json_extract(data, '$.relBillId') = ?
     AND json_extract(data, '$.srcType') = ? ORDER BY id`,
    saleId,
    RechargeBillSrcType.billedCash,
  ).map(({ data }) => JSON.parse(data));

/** The recharge with which a sale gives cash back. */
export const cashBackBill = (saleId: number) => recharges(saleId).find(({ flag }) => flag === 1);

/** Who gets the cash of a sale, also when that is another customer's by now. */
export const cashHolder = ({ id, compId, terms }: Bill): number =>
  terms?.cash?.heldBy ?? recharges(id).at(-1)?.compId ?? compId;

/** The cash of a sale comes to so much, as gift money on a recharge of its own. */
export function bookCash(sale: Bill, giftsMoney: number, session: Session) {
  const { id: relBillId, ownerId, proDate, shopId } = sale;
  const known = cashBackBill(relBillId);
  const own = { ...session, shopId };
  if (!giftsMoney) return known && cancelBill('recharge', known.id, own);
  const main = { compId: cashHolder(sale), shopId, ownerId, proDate, giftsMoney, relBillId };
  const source = { srcType: RechargeBillSrcType.billedCash, rechargeMoney: 0, totalMoney: 0 };
  const recharge = {
    main: { ...main, ...source, id: known?.id },
    details: [],
    payways: [],
    fin: { balance: 0 },
  };
  // Its day is the sale's, also for who may choose none.
  return storeBill('recharge', recharge as unknown as SaleForm, { ...own, isBoss: true });
}

/** Takes all cash that a sale gave, and says what its customer has then, if he has spent some of it. */
export function takeBackCash(sale: Bill, session: Session): string[] {
  if (!cashBackBill(sale.id)) return [];
  bookCash(sale, 0, session);
  return warnOfSpentCash(sale);
}

export function warnOfSpentCash(sale: Bill) {
  const left = total('gift', cashHolder(sale));
  return left < 0 ? [`返现已使用，收回后客户的赠送金为${left}元。`] : [];
}

/** Whoever takes the cash of a sale back by hand goes on by hand: no later change gives it again. */
export function promiseNoCash(saleId: number, session: Session) {
  const { terms } = get('sale', saleId, session) as Bill;
  if (terms?.cash) annotate('sale', saleId, { terms: { ...terms, cash: undefined } }, session);
}
