import { round } from '../../core/numbers/DecimalMath';

/** How many decimals the amounts of a saved bill have, where the shop reckons with `now` of them by now. */
export function decimalsThen(now: number, amounts: readonly unknown[]) {
  const all = amounts.map((money) => Number(money) || 0);
  const fits = (decimals: number) => all.every((money) => round(money, decimals) === money);
  return [now, 1, 2].find((decimals) => decimals >= now && fits(decimals)) ?? now;
}
