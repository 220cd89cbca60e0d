import type { WholesaleBill } from '../chain/wholesale';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { depositLeft } from '../orders/orderDeliveries';
import { notedOrderOf, ownOrderOf } from './ownOrder';

/**
 * What a supplier has got for these goods before they come in, apart from earlier bills that were paid along with them:
 * by the deposit of the shop's own order, and beside it by his own books alone, so that it has to leave an account.
 */
export function paidBefore(bill: WholesaleBill, session: Session) {
  const { payMoney, depositMoney, totalMoney, goodsMoney } = bill;
  const order = notedOrderOf(bill, session);
  const deposit = order ? Math.min(depositLeft(order), Math.max(0, goodsMoney)) : 0;
  const paid = sum([payMoney, depositMoney, goodsMoney, -totalMoney, -deposit]);
  // The deposit of an order that was finished is credit by now.
  const prepaid = ownOrderOf(bill, session) ? deposit : 0;
  return { prepaid, paidMoney: paid * goodsMoney > 0 ? paid : 0 };
}
