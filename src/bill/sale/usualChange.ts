import { minus, round, times } from '../../core/numbers/DecimalMath';

/** What ten yuan are about worth in money that has no cents. */
const WORTH_TEN: Record<string, number> = { JPY: 200, IDR: 20_000, KHR: 5_000 };

/**
 * The most that is change of a bill, where the shop has set no limit for what is wiped off: less than ten, and less than
 * a tenth of it.
 */
export function usualChange(money: number, decimals: number, currency = 'CNY') {
  const steps = times(Math.min(WORTH_TEN[currency] ?? 10, money / 10), 10 ** decimals);
  return Math.max(0, round(minus(Math.ceil(round(steps, 4)), 1) / 10 ** decimals, decimals));
}
