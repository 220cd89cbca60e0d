import { expect, test } from 'vitest';
import { discountText } from './discountText';
import { updateLanguage } from './i18n';

test.each([
  ['zh-Hans-CN', '9.07折', '200%'],
  ['es', '-9,3%', '200%'],
])('a price that was typed makes no endless discount in %s', async (language, text, double) => {
  await updateLanguage(language);
  expect(discountText(180.5 / 199)).toBe(text);
  expect(discountText(2)).toBe(double);
});
