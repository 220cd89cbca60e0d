import dayjs from 'dayjs';

/** The latest day that a range may reach. */
export const CUSTOM_DATE_PICKER_MAX_DATE = new Date(2050, 11, 11);
export const FIRST_DATE = new Date(2000, 0, 1);

const YEAR = 0;
const MONTH = 1;
const DAY = 2;

function withinRange(date: Date) {
  if (dayjs(date).add(1, 'day').toDate() <= FIRST_DATE) return new Date(FIRST_DATE);
  const end = dayjs(CUSTOM_DATE_PICKER_MAX_DATE).add(1, 'day').toDate();
  return date >= end ? new Date(CUSTOM_DATE_PICKER_MAX_DATE) : date;
}

/** The date after one of the wheels for year, month and day was turned. */
export function getPendingDateFromPickerValues(
  current: Date,
  values: readonly (number | string)[],
  column: number,
): Date {
  const value = Number.parseInt(String(values[column]), 10);
  if (!Number.isFinite(value)) return current;
  const next = new Date(current);
  if (column === YEAR) next.setFullYear(value);
  else if (column === MONTH) {
    const lastDay = new Date(next.getFullYear(), value + 1, 0).getDate();
    next.setDate(Math.min(next.getDate(), lastDay));
    next.setMonth(value);
  } else if (column === DAY) next.setDate(value);
  else return current;
  return withinRange(next);
}
