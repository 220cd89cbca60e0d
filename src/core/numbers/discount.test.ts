/*
 * Turns written discounts into the fraction of the price that is left, and back again.
 */
import { expect, test } from 'vitest';
import { discountFrom, discountIn } from './discount';

test.each([
  ['percent', 85, 0.85],
  ['tenths', 8.5, 0.85],
  ['percent', 7, 0.07],
  ['tenths', 9.95, 0.995],
  ['tenths', '8.8', 0.88],
  ['percent', 0, 0],
] as const)('%s: %s leaves %s of the price', (unit, written, discount) => {
  expect(discountFrom(unit, written)).toBe(discount);
  // A discount written as text comes back as a number.
  expect(discountIn(unit, discount)).toBe(Number(written));
});
