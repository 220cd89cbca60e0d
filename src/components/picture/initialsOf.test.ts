import { expect, test } from 'vitest';
import { initialsOf } from './initialsOf';

test.each([
  ['Linen dress', 'LD'],
  ['jeans', 'J'],
  ['Women’s jeans', 'WJ'],
  ['Émilie – 2 en 1', 'É2'],
  ['льняное платье', 'ЛП'],
  ['亚麻衬衫', '亚'],
  ['เสื้อยืด ขาว', 'ส'],
  ['ჯინსის შარვალი', 'ჯშ'],
  ['— ?', ''],
])('goods called “%s” have “%s” in place of a picture', (name, initials) => {
  expect(initialsOf(name)).toBe(initials);
});
