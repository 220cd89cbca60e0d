import type { PayAccounts } from '../bill/payment/PayAccounts';

/** A supplier who has got something already got it from one of the shop's accounts; otherwise all that is due is paid. */
export function beginPayment(accounts: PayAccounts, paidMoney: number) {
  accounts.open();
  if (!paidMoney || accounts.entries) return;
  // Who has chosen another account keeps it.
  const account = accounts.filled[0]?.account ?? accounts.usual;
  if (account) accounts.repeat([{ account, value: paidMoney }], accounts.due);
}
