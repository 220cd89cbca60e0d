import { expect, test } from 'vitest';
import { type NumberKind, typedNumber } from './typedNumber';

const below: NumberKind = { canBeNegative: true };
const comma: NumberKind = { hasDecimalComma: true };
const pointed: NumberKind = { hasPointedThousands: true };

test.each<[string, string | undefined, NumberKind?]>([
  ['', ''],
  ['12,', '12.'],
  ['1,250,', '1250.'],
  ['1,250,000', '1250000'],
  ['1.250.000', '1250000'],
  ['1,250.000', '1250.000'],
  ['1.250,000', '1250.000'],
  // No thousands stand before these.
  ['0,125', '0.125'],
  ['1250,125', '1250.125'],
  ['1,2500', '1.2500'],
  ['12,50', '12.50', comma],
  ['12.50', '12.50', comma],
  ['1,250', '1.250', comma],
  ['1.250', '1250', comma],
  ['1.250,50', '1250.50', comma],
  ['1 250,5', '1250.5', comma],
  ['1.250', '1250', pointed],
  ['1,250', '1250', pointed],
  ['1.299,90', '1299.90', pointed],
  ['1,299.90', '1299.90', pointed],
  ['12.50', '12.50', pointed],
  ['0.125', '0.125', pointed],
  ['-', '-', below],
  ['\u22125', '-5', below],
  ['-5.75', '-5', { isWhole: true, canBeNegative: true }],
  ['-5', undefined],
  ['5-', undefined, below],
  ['1,25,5', undefined],
  ['1e3', undefined],
  ['¥', undefined],
])('"%s" is "%s" %j', (text, number, kind) => {
  expect(typedNumber(text, kind)).toBe(number);
});
