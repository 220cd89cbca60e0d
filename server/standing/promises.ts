import { type Paid, plusPaid, type Standing } from './standing';

/** What the boxes on the page of a return say, on which goods came back of their own sale. */
export interface Choice {
  takesCash: boolean;
  /** Not there where nobody was asked. */
  takesCoupons?: boolean;
  returnsCoupons: boolean;
  returnsVouchers: boolean;
}

/** Goods that come back on another bill take along what belongs to them, and nobody is asked. */
export type ChoiceOf = (bill: number) => Choice | undefined;

/** Whether a coupon whose goods are back is free depends on what became of another size: each later bill asks. */
export const ASKS = '>';

/** What a sale's promises depend on: as long as it stays so, nothing is to be booked. */
export function stateOf({ price, paid, returns }: Standing) {
  const { money, gift, owed } = paid;
  const isWhole = money === price && !gift && !owed && !returns.length;
  return isWhole ? '' : [money, gift, owed, ...returns.map(({ bill }) => bill)].join(' ');
}

/** The money for which a sale gives something, with that of goods for which somebody let the customer keep it. */
export const moneyThatGives = ({ paid, returns }: Standing, isKept: (bill: number) => boolean) =>
  returns.filter(({ bill }) => isKept(bill)).reduce<Paid>((all, one) => plusPaid(all, one), paid);

/** Coupons and vouchers are spent as long as their customer has goods of the sale that they paid. */
export function hasBack(
  what: 'returnsCoupons' | 'returnsVouchers',
  { goods, returns }: Standing,
  choiceOf: ChoiceOf,
) {
  const last = returns.at(-1);
  return Boolean(last && goods?.isNothing && (choiceOf(last.bill)?.[what] ?? true));
}
