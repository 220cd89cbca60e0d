import XDate from 'xdate';
import { isChineseLocale } from '../../core/i18n';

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

/** Calendars speak the user's language; languages without names of their own here get the built-in ones. */
export function followLanguage() {
  XDate.defaultLocale = isChineseLocale() ? 'zh' : '';
}
