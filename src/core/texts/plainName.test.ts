import { expect, test } from 'vitest';
import { plainName } from './plainName';

test.each([
  ['jeans', 'Jeans', true],
  ['repairs  done', ' Repairs done', true],
  ['T-shirt', 'T–Shirt', true],
  ['微信 支付', '微信支付', true],
  ['Ｘ Ｌ', 'xl', true],
  ['36-38', '36 – 38', true],
  ['3-4Y', '34Y', false],
  ['9 1/2', '91/2', false],
  [' 12 - XL ', '12xl', true],
  ['S', 'M', false],
  ['año', 'ano', false],
])('"%s" and "%s" are the same name: %s', (one, other, isSame) => {
  expect(plainName(one) === plainName(other)).toBe(isSame);
});
