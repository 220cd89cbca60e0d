import { paidShare } from '../../src/bill/paidPrice';
import { linesOf } from '../bill/billLines';
import { favorOf } from '../bill/billMoney';
import type { Bill, Line } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';

/** What was really paid of the prices of a purchase, of 1; before it was edited, by its former head and lines. */
export function paidShareOf(
  bill: number,
  session: Session,
  main = get('purchase', bill, session) as Bill,
  lines?: Line[],
) {
  const favor = favorOf({ ...main.form, main }, session);
  return favor ? paidShare(lines ?? linesOf(bill), favor) : 1;
}
