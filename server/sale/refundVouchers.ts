import { noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import type { Form, Session } from '../core/people/session';
import { find, update } from '../core/records/record';
import { revokeVouchers, spendVouchersAgain } from '../marketing/groupon';
import { refundsOf } from './moneyBack';

/** A ticked box, or one that the sender doesn't know. */
export const isChosen = (choice: unknown) => String(choice) !== 'false';

/** The customer has the vouchers of a sale again, noted on the refund that brought the last of its goods. */
export function giveVouchersBack(sale: Bill, reply: Form, session: Session) {
  revokeVouchers(sale, session);
  const refund = update('sale', reply.val, { vouchersBack: sale.grouponPaid }, session) as Bill;
  noteSold(refund, session);
  return { ...reply, ver: refund.ver };
}

/** After a refund was cancelled its customer has goods again that vouchers paid. Says which he has used meanwhile. */
export function spendVouchersFor(refund: Bill, session: Session): string[] {
  const sale = find('sale', refund.relBillId, session) as Bill | undefined;
  const giver = sale && [refund, ...refundsOf(sale.id)].find(({ vouchersBack }) => vouchersBack);
  if (!giver) return [];
  // The last of the goods may have come with another one, which stays.
  if (giver.id !== refund.id) {
    noteSold(update('sale', giver.id, { vouchersBack: 0 }, session) as Bill, session);
  }
  return spendVouchersAgain(sale, session).map(
    (title) => `退回的团购券“${title}”已再次使用，作废后会抵扣两次。`,
  );
}
