import dayjs from 'dayjs';

export interface DateBounds {
  start?: string;
  end?: string;
}

/** A span never runs backwards: the bound chosen last takes the other one along. */
export function withBound(
  bounds: DateBounds,
  end: 'start' | 'end',
  date: Date,
  precision: string,
): DateBounds {
  const next = { ...bounds, [end]: boundText(end, date, precision) };
  if (!next.start || !next.end || next.start <= next.end) return next;
  return { start: boundText('start', date, precision), end: boundText('end', date, precision) };
}

/** A bound picked to the minute takes in the whole minute. */
function boundText(end: 'start' | 'end', date: Date, precision: string): string {
  if (precision === 'day') return dayjs(date).format('YYYY-MM-DD');
  const moment = dayjs(date);
  const exact = precision === 'second' || end === 'start' ? moment : moment.endOf('minute');
  return exact.format('YYYY-MM-DD HH:mm:ss');
}
