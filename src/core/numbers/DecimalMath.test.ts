/*
 * Checks the decimal arithmetic first on chosen cases, then on bad input, and at last on 5000
 * random rounds against big.js. The random part covers both the fast way through whole
 * ten-thousandths and the fallback to the library, which must agree to the last digit.
 */
import Big from 'big.js';
import { expect, test } from 'vitest';
import { DecimalMath } from './DecimalMath';

const { plus, minus, times, divide, round } = DecimalMath;

// toBe tells -0 from 0. round(1.005, 2) works on 10050 units: 100.5 steps of 100 become 101, which
// is 1.01.
test.each<[string, number, number]>([
  ['tenths add up exactly', plus(0.1, 0.2), 0.3],
  ['texts of fields count as numbers', plus('19.9', 0.1, '5'), 25],
  ['a single operand is its own sum', plus(7.25), 7.25],
  ['nothing to add gives zero', plus(), 0],
  ['more decimals than money has', plus(0.000_001, 0.000_002), 0.000_003],
  ['each further operand is subtracted', minus(10, 1, 2, 3), 4],
  ['a difference of texts', minus('100', '0.01'), 99.99],
  ['a price times a quantity', times(1.1, 3), 3.3],
  ['a price times a discount', times(19.99, 0.85), 16.9915],
  ['a quotient of tenths', divide(0.3, 0.1), 3],
  ['a share of nothing is nothing', divide(5, 0), 0],
  ['a half goes up', round(1.005, 2), 1.01],
  ['a negative half goes down', round(-1.005, 2), -1.01],
  ['a refund is the mirror of its sale', round(-2.5, 0), -3],
  ['many decimals are rounded once', round(0.123_449_99, 4), 0.1234],
  ['just below a half stays below', round(1.004_999_999, 2), 1],
])('%s', (_reason, result, expected) => {
  expect(result).toBe(expected);
});

// Big throws on such operands, and the catch in exactly turns that into NaN.
test('what is no number gives NaN instead of stopping the screen', () => {
  expect(plus('', 1)).toBeNaN();
  expect(times('abc', 1)).toBeNaN();
  expect(round(Number.NaN, 2)).toBeNaN();
});

test('every result is the one of exact decimal arithmetic', () => {
  // A fixed seed gives the same numbers in each run, so a failure can be repeated.
  let seed = 42;
  const random = () => {
    seed = (seed * 16_807) % 2_147_483_647;
    return seed / 2_147_483_647;
  };
  // About two in five are negative. toFixed cuts its argument to 0 to 5 decimals, and a fifth
  // decimal doesn't fit into ten-thousandths.
  const amount = () => Number(((random() - 0.4) * 10 ** (random() * 9)).toFixed(random() * 6));
  for (let n = 0; n < 5000; n++) {
    const [a, b, c] = [amount(), amount(), amount()];
    const digits = Math.floor(random() * 5);
    // Adding 0 turns a -0 from Big into 0, which toBe would otherwise refuse.
    expect(plus(a, b, c), `${a}+${b}+${c}`).toBe(new Big(a).plus(b).plus(c).toNumber() + 0);
    expect(minus(a, b, c), `${a}-${b}-${c}`).toBe(new Big(a).minus(b).minus(c).toNumber() + 0);
    expect(times(a, b), `${a}*${b}`).toBe(new Big(a).times(b).toNumber() + 0);
    expect(round(a, digits), `${a} to ${digits}`).toBe(new Big(a).round(digits).toNumber() + 0);
    // A divisor of 0 becomes 1, since Big throws on it where divide gives 0. Quotients are
    // compared rounded, as a binary one isn't exact.
    const share = new Big(a).div(b || 1).round(digits);
    expect(round(divide(a, b || 1), digits), `${a}/${b} to ${digits}`).toBe(share.toNumber() + 0);
  }
});
