import { round } from '../../src/core/numbers/DecimalMath';
import { sum } from '../core/records/amounts';
import { paidOfWhole, type Standing } from './standing';

/** What a return did beside taking goods: on the sale's own page somebody chooses it. */
export interface Choice {
  takesCash: boolean;
  takesCoupons: boolean;
  returnsCoupons: boolean;
}

/** Goods that come back on another bill take along what belongs to them. */
export const TAKES_ALL: Choice = { takesCash: true, takesCoupons: true, returnsCoupons: true };

/** What goods of other sales have paid of one. */
const paidByGoods = ({ exchanged }: Standing) => sum([...exchanged.values()]);

/** What a sale's promises depend on: as long as it stays so, nothing is to be booked. */
export function stateOf(standing: Standing) {
  const { price, worth, owed, ended, gift, paidElsewhere, returns, letOff, paidBy } = standing;
  const paid = paidOfWhole(standing);
  const rare = {
    byGoods: paidByGoods(standing),
    noDebt: sum(letOff.map(({ num, isNoDebt }) => (isNoDebt ? num : 0))),
    laterGift: paidBy.size && gift,
    untilReturn: worth || paid >= price ? 0 : paid,
  };
  const isRare = Object.values(rare).some(Boolean);
  const isWhole = worth === price && !owed && !paidElsewhere && !isRare && !returns.length;
  if (isWhole) return '';
  const bills = returns.map(({ bill }) => bill);
  const usual = [worth, owed, ended, gift, paidElsewhere, ...bills].join(' ');
  return isRare ? `${usual} ${JSON.stringify(rare)}` : usual;
}

/** How much of its price is in other goods by now that the customer got for its own: from 0 to 1. */
const exchangedShare = ({ paidElsewhere, gone, kept }: Standing) =>
  paidElsewhere ? ((1 - kept) * paidElsewhere) / gone : 0;

/** How much of its price came back on returns that took the cash for it along. */
export const takenShare = (standing: Standing, choiceOf: (bill: number) => Choice) =>
  Math.max(
    0,
    standing.returns.reduce(
      (all, { bill, share }) => (choiceOf(bill).takesCash ? all + share : all),
      -exchangedShare(standing),
    ),
  );

/**
 * The cash that a sale brings: by what was paid of it, and no more than belongs to the goods that the customer keeps.
 * `cashFor` says what it brings when so much of its price isn't paid.
 */
export function promisedCash(
  standing: Standing,
  cashFor: (unpaid: number) => number,
  choiceOf: (bill: number) => Choice,
  decimals: number,
) {
  const { owed, ended, letOff } = standing;
  const debts = letOff.flatMap(({ num, isNoDebt }) => (isNoDebt ? [] : num));
  const whole = cashFor(0);
  const taken = takenShare(standing, choiceOf);
  return Math.min(
    cashFor(sum([owed, ended, ...debts])),
    sum([whole, -round(whole * taken, decimals)]),
  );
}

/** Whether a sale still brings its coupons: `isEarned` says whether so much unpaid money leaves them whole. */
export function bringsCoupons(
  standing: Standing,
  isEarned: (unpaid: number) => boolean,
  choiceOf: (bill: number) => Choice,
) {
  const { kept, price, returns, paidElsewhere } = standing;
  // Who chose to take them did so with whatever came back; by themselves they go with the last of the goods.
  const isTaken = returns.some(({ bill }) => {
    const choice = choiceOf(bill);
    return choice.takesCoupons && (choice !== TAKES_ALL || (kept === 0 && !paidElsewhere));
  });
  return !isTaken && isEarned(Math.max(0, price - paidOfWhole(standing)));
}

/** A coupon is spent as long as its customer has goods of the sale that it paid. */
export function hasCouponsBack({ goods, returns }: Standing, choiceOf: (bill: number) => Choice) {
  const last = returns.at(-1);
  return Boolean(last && goods?.isNothing && choiceOf(last.bill).returnsCoupons);
}

/** What the customer has really paid of a sale, wherever that is by now: for goods, and not with gift money. */
export function reallyPaid(standing: Standing) {
  const { worth, owed, gift, paidElsewhere } = standing;
  return Math.max(0, sum([worth, -owed, -gift, -paidByGoods(standing), paidElsewhere]));
}
