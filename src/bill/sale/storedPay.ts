import { divide, minus, plus, round, times } from '../../core/numbers/DecimalMath';
import { PayModeUtl } from '../payment/PayModeUtl';
import { PayMode, PayMoneyRoundMode, PayPriority, PayType } from '../StoredPayRules';

/** How one kind of stored money pays on this bill. */
export interface StoredPay {
  /** A value of `PayType`; nothing where this money isn't offered. */
  payMode?: number;
  /** A percentage or an amount, by `payMode`. */
  payValue: number;
  roundMode: number;
  /** What the customer has of it. */
  balance: number;
  /** The switch of a deduction. */
  isOn: boolean;
  /** What the cashier typed, or a saved bill was paid with: the rule has no say then. */
  given?: number;
  /** What was typed on accounts: it doesn't come on top of that. */
  beside?: number;
}

interface Bill {
  /** What is to be paid. */
  due: number;
  priceScale: number;
}

/** What the shop's rule lets this money pay at most; 0 where the cashier types the amount. */
export function maxStoredPay({ payMode, payValue, roundMode }: StoredPay, bill: Bill) {
  if (payMode === PayType.ByFixedAmount) return payValue;
  if (payMode !== PayType.ByReceivableRatio) return 0;
  return whole(divide(times(bill.due, payValue), 100), roundMode, bill.priceScale);
}

/** What a deduction takes when so much is left to pay. */
export function usableStoredPay(pay: StoredPay, bill: Bill, left = bill.due) {
  const usable = Math.max(0, Math.min(left, maxStoredPay(pay, bill), pay.balance));
  return whole(usable, pay.roundMode, bill.priceScale);
}

interface Shares extends Bill {
  rule: { payMode?: number; payPriority?: number };
  principal: StoredPay;
  gift: StoredPay;
  /** Stored money is filled in before the accounts. */
  isFirst: boolean;
}

/** How much principal and gift money pay. What comes first takes what it can, the other the rest. */
export function shareStoredMoney(shares: Shares) {
  const { rule, principal, gift, isFirst, due } = shares;
  const fill = (pay: StoredPay, left: number) => {
    const free = minus(left, pay.beside ?? 0);
    return Math.max(0, Math.min(pay.given ?? (isFirst ? free : 0), free, pay.balance));
  };
  if (rule.payMode !== PayMode.SeparatePay) {
    const giftMoney = gift.given === undefined ? 0 : fill(gift, due);
    const both = { ...principal, balance: plus(principal.balance, gift.balance) };
    return { principal: fill(both, minus(due, giftMoney)), gift: giftMoney };
  }
  const share = (pay: StoredPay, left: number) => {
    if (pay.given !== undefined || PayModeUtl.isCustomAmount(pay.payMode)) return fill(pay, left);
    return pay.isOn ? usableStoredPay(pay, shares, minus(left, pay.beside ?? 0)) : 0;
  };
  if (rule.payPriority === PayPriority.Gift) {
    const giftMoney = share(gift, due);
    return { principal: share(principal, minus(due, giftMoney)), gift: giftMoney };
  }
  const principalMoney = share(principal, due);
  return { principal: principalMoney, gift: share(gift, minus(due, principalMoney)) };
}

function whole(money: number, roundMode: number, priceScale: number) {
  return roundMode === PayMoneyRoundMode.Floor ? Math.floor(money) : round(money, priceScale);
}
