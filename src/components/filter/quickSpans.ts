import dayjs from 'dayjs';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import type { DateBounds } from './dateBounds';

const DAY = 'YYYY-MM-DD';

/** The spans of days that are asked for most. */
export function quickSpans(dataType?: string, now: Date | string = shopNow()) {
  const today = dayjs(now);
  const span = (title: TextKey, from: number, to: number) => ({
    title: t(title),
    start: today.add(from, 'day').format(DAY),
    end: today.add(to, 'day').format(DAY),
  });
  const month = (title: TextKey, offset: number) => {
    const first = today.add(offset, 'month').startOf('month');
    return { title: t(title), start: first.format(DAY), end: first.endOf('month').format(DAY) };
  };
  if (dataType === 'birthday') {
    return [span('today', 0, 0), span('nextSevenDays', 0, 6), month('thisMonth', 0)];
  }
  return [
    span('today', 0, 0),
    span('yesterdayTitle', -1, -1),
    span('lastSevDays', -6, 0),
    span('lastThirtyDays', -29, 0),
    month('thisMonth', 0),
    month('lastMonth', -1),
  ];
}

/** Days up to today, as it was `then`, have the new one as well. "The last 7 days" stay seven, a month stays that month. */
export function daysByNow<Days extends DateBounds>(days: Days, then: string, today: string): Days {
  const isMonth =
    days.start === DateUtl.getMonthFirstDay(then) && then === DateUtl.getMonthFinalDay(then);
  if (days.end !== then || isMonth) return days;
  const known = quickSpans(undefined, then).findIndex(
    ({ start, end }) => start === days.start && end === days.end,
  );
  const { start = days.start, end = today } = quickSpans(undefined, today)[known] ?? {};
  return { ...days, start, end };
}
