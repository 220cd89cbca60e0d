import { dayIn, dayOfYearIn, monthIn, monthOfYearIn, yearlyDayIn } from './dayIn';
import { i18n, isChineseLocale } from './i18n';

/** The day of a time such as "2026-12-30 12:43" as the language writes it: "30 Dec 2026". */
export const writtenDay = (time = '') => dayIn(i18n.locale, time);

/** The same without a year, which "12-30" hasn't got either: "30 Dec". */
export const writtenDayOfYear = (time: string) => dayOfYearIn(i18n.locale, time);

/** One of a year's months, from 1: "Feb", "2月". */
export const writtenMonthOfYear = (month: number) => monthOfYearIn(i18n.locale, month);

/** A day that comes each year, in a sentence: "5 Feb", and "2月5日" where lists and charts have "02-05". */
export const writtenYearlyDay = (month: number, day: number) =>
  yearlyDayIn(i18n.locale, month, day);

/** The month of a day such as "2026-12-30", or "2026-12" itself: "Dec 2026". */
export const writtenMonth = (day: string) => monthIn(i18n.locale, day);

/** From the first day to the last one: "2026-12-30 ~ 2027-01-23", "30 Dec 2026 – 23 Jan 2027". */
export const writtenDays = (start?: string, end?: string) =>
  [...new Set([writtenDay(start), writtenDay(end)])].join(isChineseLocale() ? ' ~ ' : ' – ');
