/*
 * Splits the lines of a sale into sold and returned ones and gives number and money of both as
 * titled figures. Money is rounded first by the function that `ROUNDINGS` holds for the mode and
 * the side, then to the price scale; the numbers stay as summed.
 */
import { plus, round } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { roundAmount } from '../editor/roundAmount';
import { RoundMode } from '../RoundMode';

const same = (money: number) => money;
const toCoins = (mode: RoundMode) => (money: number) => roundAmount(money, mode, 2);
const toFiveCents = toCoins(RoundMode.FiveCents);
const toTenCents = toCoins(RoundMode.TenCents);

/** How the sums of sold and of returned goods are shown where the shop rounds its bills. */
const ROUNDINGS: Record<number, [sold: typeof same, returned: typeof same]> = {
  [RoundMode.None]: [same, same],
  [RoundMode.Round]: [Math.round, Math.round],
  [RoundMode.Ceil]: [Math.ceil, Math.round],
  [RoundMode.Floor]: [Math.floor, Math.round],
  [RoundMode.FiveCents]: [toFiveCents, toFiveCents],
  [RoundMode.TenCents]: [toTenCents, toTenCents],
};

export function saleSums(lines: readonly BillDetailItem[], mode: RoundMode, priceScale: number) {
  // A line with the number 0 counts as sold, so no line is in both lists.
  const sold = lines.filter(({ num }) => num >= 0);
  const returned = lines.filter(({ num }) => num < 0);
  const numOf = (some: typeof sold) => plus(0, ...some.map(({ num }) => num));
  const moneyOf = (some: typeof sold) => plus(0, ...some.map(({ roundMoney }) => roundMoney));
  // The mode must be a key of `ROUNDINGS`, or this throws. With `Ceil`, sold goods of 10.2 show as
  // 11, while a returned sum of -3.4 goes through `Math.round` and shows as -3.
  const [roundSold, roundReturned] = ROUNDINGS[mode];
  const sums: [title: TextKey, value: number, isMoney?: boolean][] = [
    ['total_sale_num', numOf(sold)],
    ['total_sale_price', roundSold(moneyOf(sold)), true],
    ['returnCount', numOf(returned)],
    ['total_return_money', roundReturned(moneyOf(returned)), true],
  ];
  return sums.map(([title, value, isMoney]) => ({
    title: `${t(title)}: `,
    value: isMoney ? round(value, priceScale) : value,
    isMoney,
  }));
}
