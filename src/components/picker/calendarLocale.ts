import XDate from 'xdate';
import { DateUtl } from '../../core/numbers/DateUtl';
import { i18n, isChineseLocale } from '../../core/texts/i18n';

const CHINESE_MONTHS = '一月 二月 三月 四月 五月 六月 七月 八月 九月 十月 十一月 十二月'.split(' ');

/** What the device calls the months in a language. */
const monthsIn = (locale: string, month: 'long' | 'short') =>
  Array.from({ length: 12 }, (_, index) =>
    new Date(2023, index).toLocaleDateString(locale, { month }),
  );

/** Days have our own words: some browsers know Georgian ones by their English names only. */
const daysBy = (nameOf: (day: number) => string) =>
  Array.from({ length: 7 }, (_, day) => nameOf(day));

/** Calendars speak the user's language. */
export function followLanguage() {
  const { locale } = i18n;
  XDate.locales[locale] ??= {
    monthNames: isChineseLocale() ? CHINESE_MONTHS : monthsIn(locale, 'long'),
    monthNamesShort: isChineseLocale() ? CHINESE_MONTHS : monthsIn(locale, 'short'),
    dayNames: daysBy(DateUtl.getWeek),
    dayNamesShort: daysBy(DateUtl.getShortWeek),
  };
  XDate.defaultLocale = locale;
}

/** The day that weeks begin with in the user's language: 0 is Sunday. */
export const firstWeekday = () => (['es', 'ru', 'ka'].includes(i18n.locale) ? 1 : 0);
