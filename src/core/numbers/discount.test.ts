import { expect, test } from 'vitest';
import { discountFrom, discountIn, tenthsAsPercent } from './discount';

test.each([
  ['percent', 85, 0.85],
  ['tenths', 8.5, 0.85],
  ['percent', 7, 0.07],
  ['tenths', 9.95, 0.995],
  ['tenths', '8.8', 0.88],
  ['percent', 0, 0],
] as const)('%s: %s leaves %s of the price', (unit, written, discount) => {
  expect(discountFrom(unit, written)).toBe(discount);
  expect(discountIn(unit, discount)).toBe(Number(written));
});

test.each([
  ['8.5/10 of the price', '85% of the price'],
  ['8.5/10引き', '15%引き'],
  ['8.5折', '8.5折'],
])('%s is read as %s', (written, read) => {
  expect(tenthsAsPercent(written)).toBe(read);
});
