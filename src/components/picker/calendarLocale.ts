import XDate from 'xdate';
import { i18n, isChineseLocale } from '../../core/i18n';

const monthNames = '一月 二月 三月 四月 五月 六月 七月 八月 九月 十月 十一月 十二月'.split(' ');
const dayNames = '周日 周一 周二 周三 周四 周五 周六'.split(' ');

/** Gives calendars their Chinese names. */
export function setupCalendarZhLocale() {
  XDate.locales.zh = {
    monthNames,
    monthNamesShort: monthNames,
    dayNames,
    dayNamesShort: dayNames,
  };
}

/** What the device calls the months and days in a language. */
function namesIn(locale: string) {
  const names = (count: number, dateOf: (index: number) => Date, part: 'month' | 'weekday') =>
    (['long', 'short'] as const).map((length) =>
      Array.from({ length: count }, (_, index) =>
        dateOf(index).toLocaleDateString(locale, { [part]: length }),
      ),
    );
  const [months, shortMonths] = names(12, (month) => new Date(2023, month), 'month');
  // This year began on a Sunday.
  const [days, shortDays] = names(7, (day) => new Date(2023, 0, day + 1), 'weekday');
  return {
    monthNames: months,
    monthNamesShort: shortMonths,
    dayNames: days,
    dayNamesShort: shortDays,
  };
}

/** Calendars speak the user's language. */
export function followLanguage() {
  const language = isChineseLocale() ? 'zh' : i18n.locale;
  XDate.locales[language] ??= namesIn(language);
  XDate.defaultLocale = language;
}
