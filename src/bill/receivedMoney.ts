import { plus } from '../core/numbers/DecimalMath';

/** Where the head of a bill says what paid for it; not every server says all of it. */
export const RECEIVED_FIELDS = [
  'payMoney',
  'storedPaid',
  'giftPaid',
  'grouponPaid',
  'prepaid',
  'timesCardDeductionMoney',
] as const;

type Paid = { [Field in (typeof RECEIVED_FIELDS)[number]]?: number };

/**
 * What was received for a bill, on whichever way: on the shop's accounts, from the customer's own money, by
 * vouchers, a deposit or a visit pass. Pages, lists and papers all mean this.
 */
export const receivedMoney = (bill: Paid) =>
  plus(0, ...RECEIVED_FIELDS.map((field) => bill[field] ?? 0));
