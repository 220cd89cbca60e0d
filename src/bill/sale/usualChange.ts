import { minus, round, times } from '../../core/numbers/DecimalMath';

/**
 * The most that is change of a bill, where the shop has set no limit for what is wiped off: less than a `small`
 * amount in its money, and less than a tenth of it.
 */
export function usualChange(money: number, decimals: number, small = 10) {
  const steps = times(Math.min(small, money / 10), 10 ** decimals);
  return Math.max(0, round(minus(Math.ceil(round(steps, 4)), 1) / 10 ** decimals, decimals));
}
