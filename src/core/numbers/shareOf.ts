import { divide, round, times } from './DecimalMath';

/** How a rule makes whole money of a share, by the number that is stored. */
const ROUND: Record<string, (money: number) => number> = {
  0: Math.ceil,
  1: Math.floor,
  4: (money) => round(money, 0),
};

/** A percentage of money, rounded as a rule wishes, and otherwise to the decimals of the shop's money. */
export function shareOf(
  base: number,
  percent: number,
  roundMode: number | string | undefined,
  priceScale: number,
) {
  const share = divide(times(base, percent), 100);
  return round(ROUND[String(roundMode)]?.(share) ?? share, priceScale);
}
