import { expect, test, vi } from 'vitest';
import XDate from 'xdate';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import { firstWeekday, followLanguage } from './calendarLocale';

test.each([
  ['zh-Hans-CN', '周日', '十二月'],
  ['zh-Hant-CN', '週日', '十二月'],
  ['ru', 'Вс', 'декабрь'],
  ['en', 'Sun', 'December'],
])('a calendar in %s calls Sunday %s', async (locale, sunday, december) => {
  await updateLanguage(locale);
  followLanguage();
  const { dayNamesShort, monthNames } = XDate.locales[XDate.defaultLocale];
  expect([dayNamesShort?.[0], monthNames?.[11]]).toEqual([sunday, december]);
});

test('a browser without Georgian names has ours', async () => {
  await updateLanguage('ka');
  const ofBrowser = vi.spyOn(Date.prototype, 'toLocaleDateString').mockReturnValue('Sun');
  followLanguage();
  ofBrowser.mockRestore();
  expect(XDate.locales[XDate.defaultLocale].dayNamesShort?.[0]).toBe('კვი');
});

interface Weeks extends Intl.Locale {
  getWeekInfo?(): { firstDay: number };
  weekInfo?: { firstDay: number };
}

test('weeks begin as people in the shop’s country have them', () => {
  const { commonStore } = stores;
  const countries = new Intl.DisplayNames('en', { type: 'region', fallback: 'none' });
  for (const abbr of Intl.supportedValuesOf('currency')) {
    if (!countries.of(abbr.slice(0, 2))) continue;
    stores.commonStore = { moneyUnitData: { abbr } } as typeof commonStore;
    const place: Weeks = new Intl.Locale(`und-${abbr.slice(0, 2)}`);
    const { firstDay = 0 } = place.getWeekInfo?.() ?? place.weekInfo ?? {};
    // Chinese calendars begin with either.
    expect([abbr, firstWeekday()]).toEqual([abbr, abbr === 'CNY' ? 0 : firstDay % 7]);
  }
  stores.commonStore = commonStore;
});
