import type { BillPayment } from '../bill/payment/BillPayment';
import { LATER } from '../bill/payment/paymentOf';

/** What a supplier notes as paid is proposed, as far as it is due; otherwise all of that is. */
export function beginPayment(accounts: BillPayment, money: number) {
  accounts.open();
  if (!money || money >= accounts.due || accounts.hasEntries) return;
  // Who has chosen another account keeps it.
  const account = accounts.filled[0]?.account ?? accounts.usual;
  if (!account) return;
  accounts.say([
    { way: account.id, money, yields: true },
    { way: LATER, takes: 'rest' },
  ]);
}
