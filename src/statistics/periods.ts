import dayjs, { type Dayjs, type ManipulateType } from 'dayjs';
import { CompareChooseMode, DateChooseMode } from './statisticsConstants';

/** The first and the last day, as "2026-03-05". */
export interface Period {
  startDate: string;
  endDate: string;
}

const UNITS: ManipulateType[] = ['day', 'week', 'month', 'year'];

/** So many days ago the same weekday was, and nearly the same date. */
const WEEKS_OF_A_YEAR = 364;

const between = (start: Dayjs, end: Dayjs): Period => ({
  startDate: start.format('YYYY-MM-DD'),
  endDate: end.format('YYYY-MM-DD'),
});

/** The day, week, month or year in which a day lies. A week goes from Monday to Sunday. */
export function periodOf(day: string | Dayjs, mode: DateChooseMode): Period {
  const date = dayjs(day);
  if (mode === DateChooseMode.week) {
    const monday = date.subtract((date.day() + 6) % 7, 'day');
    return between(monday, monday.add(6, 'day'));
  }
  const unit = UNITS[mode] ?? 'day';
  return between(date.startOf(unit), date.endOf(unit));
}

/** The whole period with which the one of this day is compared. */
export function comparedPeriod(day: string, mode: DateChooseMode, compare: CompareChooseMode) {
  const start = dayjs(periodOf(day, mode).startDate);
  if (compare === CompareChooseMode.chain) {
    return periodOf(start.subtract(1, UNITS[mode] ?? 'day'), mode);
  }
  const isWeek = mode === DateChooseMode.week;
  return periodOf(
    isWeek ? start.subtract(WEEKS_OF_A_YEAR, 'day') : start.subtract(1, 'year'),
    mode,
  );
}
