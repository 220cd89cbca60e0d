import XDate from 'xdate';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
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

/** Whose weeks begin with another day than Monday; 0 is Sunday. */
const WEEKS: [day: number, currencies: string][] = [
  [
    0,
    'BDT BRL BSD BTN BWP BZD CAD CNY COP DOP ETB GTQ HKD HNL IDR ILS INR ISK JMD JPY KES KHR KRW LAK MMK MOP MXN MZN NIO NPR PAB PEN PHP PKR PYG SAR SGD SVC THB TTD TWD USD VES WST YER ZAR ZWG ZWL',
  ],
  [5, 'MVR'],
  [6, 'AFN BHD DJF DZD EGP IQD IRR JOD KWD LYD OMR QAR SDG SYP'],
];

/** The day that weeks begin with where the shop is. */
export function firstWeekday() {
  const { abbr = 'CNY' } = stores.commonStore?.moneyUnitData ?? {};
  return WEEKS.find(([, currencies]) => currencies.includes(abbr))?.[0] ?? 1;
}
