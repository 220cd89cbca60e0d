/*
 * Checks the small number helpers on results worked out while the table is built, and then which
 * values pass as a number.
 */
import { expect, test } from 'vitest';
import { NumberUtl } from './NumberUtl';

// For 123.4 and 9, the price is cut to 120 and 9 is added. A price of 0 counts as missing and gets
// no last digit.
test.each<[string, unknown, unknown]>([
  ['a text becomes a number', NumberUtl.toFixed('7', 0), 7],
  ['a price is rounded to its scale', NumberUtl.toFixed(12.3456, 2), 12.35],
  ['no zeros are added', NumberUtl.toFixed(2.5, 2), 2.5],
  ['a day gets two digits', NumberUtl.prefixZero(3, 2), '03'],
  ['a long number stays', NumberUtl.prefixZero(12, 2), '12'],
  ['no setting cuts nothing off a barcode', NumberUtl.trimDigit(undefined), []],
  ['the lengths to cut keep their order', NumberUtl.trimDigit('4, 2'), [4, 2]],
  ['a price takes the wanted last digit', NumberUtl.dealCustomMantissa('9', '123.4'), 129],
  ['a missing price stays missing', NumberUtl.dealCustomMantissa(8, 0), 0],
])('%s', (_reason, result, expected) => {
  expect(result).toEqual(expected);
});

// Texts may have leading zeros, as barcodes do, but no separators, blanks or letters.
test.each([
  [12, true],
  ['-3.5', true],
  ['010123456789', true],
  ['', false],
  [undefined, false],
  [null, false],
  [Number.NaN, false],
  [Number.POSITIVE_INFINITY, false],
  ['12a', false],
  ['1,000', false],
  [' ', false],
])('isNumber(%j) is %s', (value, expected) => {
  expect(NumberUtl.isNumber(value)).toBe(expected);
});
