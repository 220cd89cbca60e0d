import { divide, round, times } from '../../core/numbers/DecimalMath';
import type { RoundMode } from '../RoundMode';
import { roundAmount } from './roundAmount';

const STEPS = [0.1, 0.05, 0.01];

/**
 * Which share of its price goods cost, as a discount is shown: the roundest one that comes to just this price.
 * 8.96 of 9.95 are 90.05%, but 90% was given, and rounded to cents.
 */
export function shownShare(
  price: number,
  realPrice: number,
  mode: RoundMode | undefined,
  priceScale: number,
) {
  if (!price) return 1;
  const exact = divide(realPrice, price);
  const shares = STEPS.map((step) => times(round(divide(exact, step), 0), step));
  const given = shares.find(
    // What was only rounded costs something else than its price all the same.
    (share) => share !== 1 && roundAmount(times(price, share), mode, priceScale) === realPrice,
  );
  return given ?? round(exact, 3);
}
