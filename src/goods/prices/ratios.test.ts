import { expect, test } from 'vitest';
import { times } from '../../core/numbers/DecimalMath';
import { checkMantissa } from './checkMantissa';
import { factorOf } from './PriceRatioSection';

test.each(['115', '33.3', '100.01', '7'])('%s %% is kept and shown without a rest', (percent) => {
  expect(String(times(factorOf(percent), 100))).toBe(percent);
});

test.each([
  ['', '', undefined],
  ['9', '9', undefined],
  ['05', '5', undefined],
  ['12', '', 'inputIntegerOfTenNum'],
  ['a', '', 'please_enter_positive_integer'],
])('the last digit "%s" becomes "%s"', (text, mantissa, refusal) => {
  expect(checkMantissa(text)).toEqual(refusal ? { mantissa, refusal } : { mantissa });
});
