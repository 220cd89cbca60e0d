/*
 * Runs each mode over the one amount 238.56 and compares what is left, rounded to cents so that
 * binary fractions don't matter.
 */
import { expect, test } from 'vitest';
import { type EraseModeName, eraseMoney } from './eraseMoney';

test.each<[EraseModeName, number | undefined, number]>([
  ['eraseUnit', undefined, 230],
  ['eraseDecimal', undefined, 238],
  ['eraseCustom', 5, 233.56],
  ['eraseTo', 235, 235],
  ['eraseTo', 0, 238.56],
  ['noErase', undefined, 238.56],
])('%s %s leaves %d of 238.56', (mode, typed, left) => {
  expect(Math.round((238.56 - eraseMoney(mode, 238.56, typed)) * 100) / 100).toBe(left);
});
