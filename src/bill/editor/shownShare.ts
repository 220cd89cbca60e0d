import { divide, round, times } from '../../core/numbers/DecimalMath';
import type { RoundMode } from '../RoundMode';
import { roundAmount } from './roundAmount';

const STEPS = [0.1, 0.05, 0.01, 0.001];

type Priced = [price: number, realPrice: number, mode: RoundMode | undefined, priceScale: number];

/**
 * The roundest share of its price that comes to just what goods cost: 8.96 of 9.95 are 90.05%, but 90% was given, and
 * rounded to cents. A price that was agreed on is mostly none.
 */
export function givenShare(...[price, realPrice, mode, priceScale]: Priced) {
  if (!price) return undefined;
  const exact = divide(realPrice, price);
  const shares = STEPS.map((step) => times(round(divide(exact, step), 0), step));
  return shares.find(
    // What was only rounded costs something else than its price all the same.
    (share) => share !== 1 && roundAmount(times(price, share), mode, priceScale) === realPrice,
  );
}

/** Which share of its price goods cost, as a discount is shown. */
export function shownShare(...priced: Priced) {
  const [price, realPrice] = priced;
  return price ? (givenShare(...priced) ?? round(divide(realPrice, price), 3)) : 1;
}
