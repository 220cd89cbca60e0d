/*
 * Splits bill lines by the sign of their number, adds up each side, and gives titled rows in a
 * fixed order: bought first, then returned.
 */
import type { BillDetailItem } from '../bill/editor/BillDetailItem';
import { plus, round } from '../core/numbers/DecimalMath';
import { seesCosts } from '../core/rights/seesCosts';
import { type TextKey, t } from '../core/texts/i18n';

/** What comes in and what goes back, with its money for who may see it. */
export function purchaseSums(lines: readonly BillDetailItem[], priceScale: number) {
  // A line with number 0 counts as bought: 5, 0 and -2 give 5 in and -2 back.
  const bought = lines.filter(({ num }) => num >= 0);
  const returned = lines.filter(({ num }) => num < 0);
  const numOf = (some: typeof lines) => plus(0, ...some.map(({ num }) => num));
  const moneyOf = (some: typeof lines) => plus(0, ...some.map(({ roundMoney }) => roundMoney));
  const sums: [title: TextKey, value: number, isMoney?: boolean][] = [
    ['inGoods', numOf(bought)],
    ['inGoodsMoney', round(moneyOf(bought), 2), true],
    ['returnno', numOf(returned)],
    ['returnGoodsMoney', round(moneyOf(returned), priceScale), true],
  ];
  // Rows for numbers carry no flag and pass for everybody; without the right to costs, two of four
  // rows are left.
  return sums
    .filter(([, , isMoney]) => !isMoney || seesCosts())
    .map(([title, value, isMoney]) => ({ title: `${t(title)}: `, value, isMoney }));
}
