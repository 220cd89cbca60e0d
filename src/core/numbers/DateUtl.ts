import dayjs, { type Dayjs } from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat';
import { type TextKey, t } from '../texts/i18n';
import { writtenDay, writtenDayOfYear } from '../texts/writtenDay';

dayjs.extend(customParseFormat);

/** A date, a time in milliseconds, or a text such as "2026-03-05" or "2026-03-05 14:30:00". */
export type DateValue = Date | string | number;

const DAY = 'YYYY-MM-DD';
const MONTH = 'YYYY-MM';

const WEEKDAYS = [
  'sunday',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
] as const;

const SHORT_WEEKDAYS = [
  'sundayShort',
  'mondayShort',
  'tuesdayShort',
  'wednesdayShort',
  'thursdayShort',
  'fridayShort',
  'saturdayShort',
  'sundayShort',
] as const;

const MINUTE_MS = 60_000;

/** How far the shop's clock is ahead of this device's, which may be wrong, or in another time zone. */
let aheadMs = 0;

/** Now, as a clock in the shop shows it. */
export const shopNow = () => new Date(Date.now() + aheadMs);

/** Goes by the time that an answer of the server tells, unless it was long under way. */
export function followShopClock(time: unknown, askedAt: number) {
  const now = Date.now();
  const difference = dayjs(String(time ?? '')).valueOf() - now;
  if (Number.isNaN(difference) || Math.abs(now - askedAt) > MINUTE_MS) return;
  if (Math.abs(difference - aheadMs) < 5 * MINUTE_MS) return;
  aheadMs = Math.abs(difference) < 5 * MINUTE_MS ? 0 : difference;
}

const HALF_A_DAY_MS = 12 * 60 * MINUTE_MS;

/** No two places are further apart. A clock that is more than that ahead or behind is a wrong one. */
const MOST_APART_MS = 26 * 60 * MINUTE_MS;

/**
 * From the moment in which a day began in the shop to about noon of the same day here. Elsewhere it is known to the
 * hour only, since clocks are changed on other days there; nothing begins at noon.
 */
const intoDayMs = () =>
  aheadMs && Math.abs(aheadMs) <= MOST_APART_MS ? aheadMs + HALF_A_DAY_MS : 0;

/** Parts days from each other that came as the moments in which they began in the shop. */
export const shopDayMs = (time: string) => dayjs(time).valueOf() - intoDayMs();

/** The day that began in the shop in this moment. */
export const shopDayText = (moment: number) => dayjs(moment + intoDayMs()).format(DAY);

/** Whoever logs in next may do so elsewhere. */
export const leaveShopClock = () => {
  aheadMs = 0;
};

/** The text of a value in records, where a missing date shows as nothing. */
function shown(value: DateValue | null | undefined, pattern: string): string {
  if (!value) return '';
  const date = dayjs(value);
  return date.isValid() ? date.format(pattern) : '';
}

function weekday(day: number, names: readonly TextKey[] = WEEKDAYS): string {
  const name = names[day];
  return name ? t(name) : '';
}

function monday(): Dayjs {
  const today = dayjs(shopNow());
  return today.subtract((today.day() + 6) % 7, 'day');
}

function today(): string {
  return dayjs(shopNow()).format(DAY);
}

export const DateUtl = {
  /** 0 and 7 are Sunday. */
  getWeek: (day: number = dayjs(shopNow()).day()) => weekday(day),
  getShortWeek: (day: number = dayjs(shopNow()).day()) => weekday(day, SHORT_WEEKDAYS),
  getWeekFromDate(date?: string): string {
    const [year, month, day] = (date ?? '').split('-').map((part) => Number.parseInt(part, 10));
    return weekday(new Date(year, month - 1, day).getDay());
  },

  recentDateString(time: string): string {
    const date = dayjs(time, 'YY-MM-DD HH:mm');
    const day = date.format(DAY);
    if (day === today()) return t('today');
    if (day === DateUtl.daysAgo(1)) return t('yesterdayTitle');
    return writtenDayOfYear(day);
  },

  /** The days between two days, without these. */
  dateDiff(from: string, to: string): string[] {
    const start = dayjs(from, DAY, true);
    if (!start.isValid() || !dayjs(to, DAY, true).isValid()) return [];
    const days: string[] = [];
    for (let n = 1; ; n++) {
      const day = start.add(n, 'day').format(DAY);
      if (day >= to) return days;
      days.push(day);
    }
  },

  currentDate: today,
  /** Below 0, one that comes. */
  daysAgo: (days: number) => dayjs(shopNow()).subtract(days, 'day').format(DAY),
  getYMD: today,
  getYMW: today,
  currentTimeYYYYMMDD: today,
  currentTime: () => dayjs(shopNow()).format('YYYY-MM-DD HH:mm:ss'),

  dateStr: (value: DateValue = shopNow()) => shown(value, DAY),
  /** As the language writes it. */
  dateText: (value?: DateValue | null) => writtenDay(shown(value, DAY)),
  dateTimeText: (value?: DateValue | null) =>
    [writtenDay(shown(value, DAY)), shown(value, 'HH:mm')].join(' ').trim(),
  /** Without the year. */
  monthDayTimeText: (value?: DateValue | null) =>
    [writtenDayOfYear(shown(value, DAY)), shown(value, 'HH:mm')].join(' ').trim(),
  monthAndDayStr: (value?: DateValue | null) => writtenDayOfYear(shown(value, DAY)),
  monthDayStr: (value?: DateValue | null) => writtenDayOfYear(shown(value, DAY)),
  /** A business day has no time to show. */
  ruleDateStr: (value?: DateValue | null, pattern?: string) =>
    shown(value, pattern ?? (String(value).length === DAY.length ? DAY : 'YYYY-MM-DD HH:mm')),
  ruleTimeStr: (value?: DateValue | null) => shown(value, 'HH:mm'),
  posterDealTime: (value?: DateValue | null) => ({
    dealTime: shown(value, 'HH:mm'),
    ymd: shown(value, DAY),
  }),

  momentDate: (value: DateValue): Date => dayjs(value).toDate(),
  dateFromStr: (value: DateValue): Date => dayjs(value).toDate(),
  isBefore: (a: DateValue, b: DateValue) => dayjs(a).isBefore(b),
  isAfter: (a: DateValue, b: DateValue) => dayjs(a).isAfter(b),

  /** A week goes from Monday to Sunday. */
  weekStartDate: () => monday().format(DAY),
  weekEndDate: () => monday().add(6, 'day').format(DAY),
  monthStartDate: (date: DateValue = shopNow()) => dayjs(date).startOf('month').format(DAY),
  monthEndDate: (date: DateValue = shopNow()) => dayjs(date).endOf('month').format(DAY),
  yearStartDate: (date: DateValue = shopNow()) => dayjs(date).startOf('year').format(DAY),
  yearEndDate: (date: DateValue = shopNow()) => dayjs(date).endOf('year').format(DAY),

  /** A month is held as "2026-03". */
  monthStr: (date: DateValue) => shown(date, MONTH),
  formatMonth: (yearAndMonth: string) => shown(yearAndMonth, MONTH),
  getMonthFirstDay: (month: string) => dayjs(month).startOf('month').format(DAY),
  getMonthFinalDay: (month: string) => dayjs(month).endOf('month').format(DAY),
  isCurrMonth: (month: string) => month === dayjs(shopNow()).format(MONTH),
};
