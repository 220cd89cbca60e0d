import solarLunar, { type SolarLunarResult } from 'solarlunar';
import { isChineseLocale, t } from '../../core/texts/i18n';

/** Year, month and day. The leap month that follows the sixth one is -6. */
export type LunarDate = [year: number, month: number, day: number];

/** The tables reach from 1900 to 2100; whoever is older starts from today. */
const known = (day: SolarLunarResult | -1) =>
  day === -1 ? (solarLunar.solar2lunar() as SolarLunarResult) : day;

export const lunarCalendar = {
  fromSolar(date: Date): LunarDate {
    const { lYear, lMonth, lDay, isLeap } = known(
      solarLunar.solar2lunar(date.getFullYear(), date.getMonth() + 1, date.getDate()),
    );
    return [lYear, isLeap ? -lMonth : lMonth, lDay];
  },

  /** By the first of the month: the tables don't know the last day of some leap months. */
  toSolar([year, month, day]: LunarDate) {
    const { cYear, cMonth, cDay } = known(
      solarLunar.lunar2solar(year, Math.abs(month), 1, month < 0),
    );
    return new Date(cYear, cMonth - 1, cDay + day - 1);
  },

  monthsOf(year: number) {
    const months = Array.from({ length: 12 }, (_, index) => index + 1);
    const leap = solarLunar.leapMonth(year);
    return months.flatMap((month) => (month === leap ? [month, -month] : month));
  },

  daysOf: (year: number, month: number) =>
    month < 0 ? solarLunar.leapDays(year) : solarLunar.monthDays(year, month),

  monthName(given: number) {
    const number = Math.abs(given);
    const month = isChineseLocale() ? solarLunar.toChinaMonth(number) : String(number);
    return given < 0 ? t('leapMonth', { month }) : month;
  },

  dayName: (day: number) => (isChineseLocale() ? solarLunar.toChinaDay(day) : String(day)),

  /** "1990五月初一", or "1990-5-1" for who can't read that. */
  text: ([year, month, day]: LunarDate) =>
    [year, lunarCalendar.monthName(month), lunarCalendar.dayName(day)].join(
      isChineseLocale() ? '' : '-',
    ),
};
