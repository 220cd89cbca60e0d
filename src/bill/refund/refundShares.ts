import { minus, round, times } from '../../core/numbers/DecimalMath';

interface Line {
  num: number;
  money: number;
  /** What offers and coupons took off it. */
  offMoney?: number | null;
}

/** What goods cost with their offers. */
export const worthOf = ({ money, offMoney }: Line) => Math.max(0, minus(money, offMoney ?? 0));

/** How much of a sale had come back before a refund, and with it: between 0 and 1. */
export type Shares = [before: number, after: number];

/** How much of a sale came back, by what the goods cost with their offers. */
export function shareBack<L extends Line>(lines: readonly L[], back: (line: L) => number) {
  const sold = lines.filter(({ num }) => num > 0);
  if (sold.every((line) => back(line) >= line.num - 1e-9)) return 1;
  const goods = sold.reduce((all, line) => all + worthOf(line), 0);
  if (!goods) return 0;
  return sold.reduce((all, line) => all + (worthOf(line) * back(line)) / line.num, 0) / goods;
}

/** What goes back of a whole between two shares of it; all parts together are all of it. */
export function partBetween([before, after]: Shares, whole: number, decimals: number) {
  const upTo = (share: number) => round(times(whole, share), decimals);
  return minus(after === 1 ? whole : upTo(after), upTo(before));
}
