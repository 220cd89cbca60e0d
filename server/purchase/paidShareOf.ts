import { paidShare } from '../../src/bill/paidPrice';
import { linesOf } from '../bill/billLines';
import { favorOf } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';

/** What was really paid of the prices of a purchase, of 1. */
export function paidShareOf(bill: number, session: Session) {
  const main = get('purchase', bill, session) as Bill;
  const favor = favorOf({ ...main.form, main }, session);
  return favor ? paidShare(linesOf(bill), favor) : 1;
}
