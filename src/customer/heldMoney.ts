import { minus } from '../core/numbers/DecimalMath';
import type { TextKey } from '../core/texts/i18n';

type Amount = number | string;

/** As the server and bills have it. */
export interface Held {
  balance?: Amount;
  storedBalance?: Amount;
  giftBalance?: Amount;
  orderRestMoney?: Amount;
}

const numberIn = (amount?: Amount) => Number(amount) || 0;

/** What a customer has beside the deposits of his orders, which pay for their goods alone; below 0 what he owes. */
export const freeBalance = ({ balance, orderRestMoney }: Held) =>
  minus(numberIn(balance), numberIn(orderRestMoney));

/**
 * What a customer has or owes, in the same words and sums wherever he is shown, also to himself. His gift money stands
 * beside it, or what he spent of it before its goods came back, and so does what he recharged where the shop keeps
 * that apart.
 */
export function heldMoney(held: Held, keepsDebtApart: boolean) {
  const free = freeBalance(held);
  const stored = keepsDebtApart ? numberIn(held.storedBalance) : 0;
  const gift = numberIn(held.giftBalance);
  const own = numberIn(held.orderRestMoney) > 0 ? 'availableBalance' : 'balance';
  const sums: { title: TextKey; money: number }[] = [
    { title: free < 0 ? 'customerOwes' : own, money: Math.abs(free) },
  ];
  if (stored) sums.push({ title: 'rechargeBalance', money: stored });
  if (gift) sums.push({ title: gift < 0 ? 'giftOverspent' : '赠金', money: Math.abs(gift) });
  return sums;
}
