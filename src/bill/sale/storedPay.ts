import { divide, round, times } from '../../core/numbers/DecimalMath';
import { PayMoneyRoundMode, PayType } from '../StoredPayRules';

/** How one kind of stored money pays on this bill. */
export interface StoredPay {
  /** A value of `PayType`; nothing where this money isn't offered. */
  payMode?: number;
  /** A percentage or an amount, by `payMode`. */
  payValue: number;
  roundMode: number;
  /** What the customer has of it. */
  balance: number;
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

function whole(money: number, roundMode: number, priceScale: number) {
  return roundMode === PayMoneyRoundMode.Floor ? Math.floor(money) : round(money, priceScale);
}
