/*
 * Checks that each mode rounds the size of an amount and puts the sign back afterwards: with
 * Floor, -10.99 becomes -10, where `Math.floor` alone would give -11.
 */
import { expect, test } from 'vitest';
import { RoundMode } from '../RoundMode';
import { roundAmount } from './roundAmount';

test.each([
  ['None', 10.456, 10.46],
  ['Round', 10.5, 11],
  ['Round', -10.5, -11],
  ['Ceil', 10.01, 11],
  ['Ceil', -10.01, -11],
  ['Floor', 10.99, 10],
  ['Floor', -10.99, -10],
  ['FiveCents', 10.98, 11],
  ['FiveCents', 10.92, 10.9],
  ['FiveCents', -10.93, -10.95],
  ['TenCents', 35.112, 35.1],
  ['TenCents', -35.15, -35.2],
] as const)('%s turns %d into %d', (mode, amount, rounded) => {
  expect(roundAmount(amount, RoundMode[mode], 2)).toBe(rounded);
});
