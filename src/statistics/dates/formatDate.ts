import dayjs from 'dayjs';

/** A date as text; what is no date gives none. */
export function formatDate(value?: Date | string | null, format = 'YYYY-MM-DD') {
  const date = dayjs(value || Number.NaN);
  return date.isValid() ? date.format(format) : '';
}
