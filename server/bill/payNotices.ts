/*
 * Writes one message for each chosen person of the staff when a phone payment has come in, as the
 * unit's payNotice setting says. Whoever has no flag of 1 is passed over.
 */
import type { Session } from '../core/people/session';
import { find, insert, settingOf } from '../core/records/record';

/** Who was chosen reads that a customer has paid with his phone. */
export function tellOfPayment(shopId: number, money: number, session: Session) {
  const { notifyFlag, staffIds } = settingOf('payNotice', session);
  // Written as a negation, so that a sum that is NaN sends nothing either.
  if (Number(notifyFlag) !== 1 || !(money > 0)) return;
  const shopName = find('shop', shopId, session)?.name;
  const message = {
    title: '收款到账',
    content: `${shopName}收款${money}元`,
    tagOne: 'viceScanPay',
  };
  for (const id of String(staffIds ?? '').split(',')) {
    const person = find('hr_staff', id, session);
    if (person?.flag !== 1) continue;
    insert('message', { ...message, readFlag: 0, userId: person.id, shopId }, session);
  }
}
