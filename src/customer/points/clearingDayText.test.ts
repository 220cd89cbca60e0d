import { afterAll, expect, test } from 'vitest';
import { i18n, updateLanguage } from '../../core/texts/i18n';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';
import { clearingDayText } from './clearingDayText';

const before = i18n.locale;
afterAll(() => updateLanguage(before));

test.each([
  ['en', 'Feb', 'Each year on 5 Feb'],
  ['es', 'feb', 'Cada año, el 5 feb'],
  ['ka', '02', 'ყოველწლიურად 05.02'],
  ['ja', '2月', '毎年2月5日'],
  ['zh-Hans-CN', '2月', '每年2月5日'],
])('in %s the month can’t be taken for the day', async (language, month, text) => {
  await updateLanguage(language);
  expect([writtenMonthOfYear(2), clearingDayText([2, 5])]).toEqual([month, text]);
});
