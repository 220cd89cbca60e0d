import { expect, test, vi } from 'vitest';
import XDate from 'xdate';
import { updateLanguage } from '../../core/texts/i18n';
import { firstWeekday, followLanguage } from './calendarLocale';

test.each([
  ['zh-Hans-CN', '周日', '十二月', 0],
  ['zh-Hant-CN', '週日', '十二月', 0],
  ['ru', 'Вс', 'декабрь', 1],
  ['en', 'Sun', 'December', 0],
])('a calendar in %s calls Sunday %s', async (locale, sunday, december, first) => {
  await updateLanguage(locale);
  followLanguage();
  const { dayNamesShort, monthNames } = XDate.locales[XDate.defaultLocale];
  expect([dayNamesShort?.[0], monthNames?.[11], firstWeekday()]).toEqual([sunday, december, first]);
});

test('a browser without Georgian names has ours', async () => {
  await updateLanguage('ka');
  const ofBrowser = vi.spyOn(Date.prototype, 'toLocaleDateString').mockReturnValue('Sun');
  followLanguage();
  ofBrowser.mockRestore();
  expect(XDate.locales[XDate.defaultLocale].dayNamesShort?.[0]).toBe('კვი');
});
