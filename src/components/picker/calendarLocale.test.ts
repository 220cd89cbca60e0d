import { expect, test } from 'vitest';
import XDate from 'xdate';
import { updateLanguage } from '../../core/i18n';
import { followLanguage, setupCalendarZhLocale } from './calendarLocale';

test.each([
  ['zh-Hans-CN', '周日', '十二月'],
  ['ru', 'вс', 'декабрь'],
  ['en', 'Sun', 'December'],
])('a calendar in %s begins with %s', async (locale, sunday, december) => {
  setupCalendarZhLocale();
  await updateLanguage(locale);
  followLanguage();
  const { dayNamesShort, monthNames } = XDate.locales[XDate.defaultLocale];
  expect([dayNamesShort?.[0], monthNames?.[11]]).toEqual([sunday, december]);
});
