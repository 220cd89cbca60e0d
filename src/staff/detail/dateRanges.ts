import dayjs from 'dayjs';
import { shopNow } from '../../core/numbers/DateUtl';

/** The usual ranges. */
export const DateKeyTypes = {
  thisDay: 'thisDay',
  yesterday: 'yesterday',
  lastSevDays: 'lastSevDays',
  lastThirtyDays: 'lastThirtyDays',
  custom: 'custom',
} as const;

export type DateKeyType = keyof typeof DateKeyTypes;

/** How many days ago a range begins and ends. */
const RANGES: Partial<Record<DateKeyType, readonly [first: number, last: number]>> = {
  thisDay: [0, 0],
  yesterday: [1, 1],
  lastSevDays: [6, 0],
  lastThirtyDays: [29, 0],
};

export const dayText = (date: Date | dayjs.Dayjs) => dayjs(date).format('YYYY-MM-DD');

/** The days of a usual range up to today, as the server writes them; nothing for a custom one. */
export function rangeOf(
  key: DateKeyType,
): readonly [startDate: string, endDate: string] | undefined {
  const range = RANGES[key];
  if (!range) return;
  const [first, last] = range.map((days) => dayText(dayjs(shopNow()).subtract(days, 'day')));
  return [first, last];
}
