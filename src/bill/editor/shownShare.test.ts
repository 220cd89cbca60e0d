/*
 * Checks which discount is shown for a price and what was really charged: the roundest share that
 * gives exactly that amount, or else the plain quotient to three decimals.
 */
import { expect, test } from 'vitest';
import { round, times } from '../../core/numbers/DecimalMath';
import { RoundMode } from '../RoundMode';
import { givenShare, shownShare } from './shownShare';

const { None, Floor, Round } = RoundMode;

// With Floor, 9 of 9.95 is no 0.9, as 8.955 would become 8; 0.905 gives 9.00475 and so 9. The
// exact 8.955 matches no rounded amount and gets its 0.9 from the quotient.
test.each<[price: number, realPrice: number, share: number, mode?: RoundMode, decimals?: number]>([
  // 10% off, rounded to cents
  [9.95, 8.96, 0.9],
  [0.95, 0.86, 0.9],
  // a typed discount is exact until the sale is saved
  [9.95, 8.955, 0.9],
  [35, 32.2, 0.92, None, 0],
  [45, 45, 1],
  [10, 20, 2],
  // prices that somebody typed
  [199, 180.5, 0.907],
  [9.95, 5, 0.503],
  // whole prices
  [99, 84, 0.85, Floor],
  [95, 86, 0.9, Round],
  [9.95, 9, 0.905, Floor],
  [0, 5, 1],
])('%d sold at %d shows the share %d', (price, realPrice, share, mode = None, decimals = 2) => {
  expect(shownShare(price, realPrice, mode, decimals)).toBe(share);
});

test('a price that was agreed on is no share of the list price, where none comes to it', () => {
  // 0.925 of 64.3 comes to 59.48, not 59.45, while 0.9 gives just 57.87. The full price yields
  // undefined because a share of 1 is left out.
  const given = [59.45, 57.87, 64.3].map((realPrice) => givenShare(64.3, realPrice, None, 2));
  expect(given).toEqual([undefined, 0.9, undefined]);
});

test('each whole percentage is shown as it was given', () => {
  for (const price of [9.95, 12.95, 34.9, 1299]) {
    for (let percent = 1; percent <= 100; percent++) {
      const share = percent / 100;
      expect(shownShare(price, round(times(price, share), 2), None, 2)).toBe(share);
    }
  }
});
