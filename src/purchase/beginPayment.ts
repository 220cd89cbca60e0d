import type { PayAccounts } from '../bill/payment/PayAccounts';

/** What a supplier notes as paid is proposed, as far as it is due; otherwise all of that is. */
export function beginPayment(accounts: PayAccounts, paidMoney: number) {
  accounts.open();
  const { due = paidMoney } = accounts;
  if (!paidMoney || paidMoney >= due || accounts.hasEntries) return;
  // Who has chosen another account keeps it.
  const account = accounts.filled[0]?.account ?? accounts.usual;
  if (account) accounts.repeat([{ account, value: paidMoney }], due);
}
