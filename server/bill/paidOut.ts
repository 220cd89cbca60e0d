import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import type { Bill } from '../core/billKinds';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { billBalance } from './billMoney';

/** What a bill leaves to its customer, but for what is let off: that is no money to be had. */
const leftBy = (bill: Bill) =>
  sum([
    billBalance(bill),
    -bill.verified,
    bill.srcType === BillRecordType.CollectionBill ? bill.due : 0,
  ]);

/**
 * Money that goes out is the customer's: what he has to his credit, or what his goods bring. More would be a loan out
 * of the drawer, which is for those to give who may cancel sales. What was paid out before stays.
 */
export function checkPaidOut(bill: Bill, session: Session, old?: Bill) {
  const { payMoney, compId } = bill;
  if (payMoney >= 0 || !compId || may(Features.sale.invalidate, session)) return;
  const isKept =
    old?.compId === compId && payMoney >= old.payMoney - CENT && leftBy(bill) >= leftBy(old) - CENT;
  if (isKept) return;
  const before = total('balance', compId);
  if (sum([before, leftBy(bill)]) < Math.min(0, before) - CENT) refuse('退款金额超过可退金额');
}
