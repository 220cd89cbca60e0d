/** The shop's years are those of its calendar in every language, and a month is never taken for a day. */
const WRITTEN_IN: Record<string, string> = {
  en: 'en-GB',
  th: 'th-TH-u-ca-gregory',
  // The same order and points, known everywhere.
  ka: 'ru',
};

/** To make one takes longer than to draw the text. */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatOf(language: string, ...parts: ('day' | 'year')[]) {
  const key = [language, ...parts].join(' ');
  const known = formats.get(key);
  if (known) return known;
  // Some browsers don't know what Georgian calls the months.
  const isInDigits = language === 'ka';
  const format = new Intl.DateTimeFormat(WRITTEN_IN[language] ?? language, {
    ...(parts.includes('day') && { day: isInDigits ? '2-digit' : 'numeric' }),
    month: isInDigits ? '2-digit' : 'short',
    ...(parts.includes('year') && { year: 'numeric' }),
  });
  formats.set(key, format);
  return format;
}

const dateOf = (day: string) => {
  const [year, month, date = 1] = day.split('-').map(Number);
  return new Date(year, month - 1, date);
};

/** The day of a time such as "2026-12-30 12:43" as a language writes it: "30 Dec 2026". */
export function dayIn(language: string, time: string): string {
  const [day] = time.match(/^\d{4}-\d\d-\d\d/) ?? [];
  if (!day) return time;
  return language.startsWith('zh') ? day : formatOf(language, 'day', 'year').format(dateOf(day));
}

/** The same without a year, which "12-30" hasn't got either: "30 Dec". */
export function dayOfYearIn(language: string, time: string): string {
  const [day] = time.match(/\b\d\d-\d\d(?![-\d])/) ?? [];
  if (!day) return time;
  return language.startsWith('zh') ? day : formatOf(language, 'day').format(dateOf(`2000-${day}`));
}

/** One of a year's months, from 1: "Feb", "2月". */
export const monthOfYearIn = (language: string, month: number) =>
  formatOf(language).format(dateOf(`2000-${month}`));

/** A day that comes each year: "5 Feb", "2月5日". */
export const yearlyDayIn = (language: string, month: number, day: number) =>
  formatOf(language, 'day').format(dateOf(`2000-${month}-${day}`));

/** The month of a day such as "2026-12-30", or "2026-12" itself: "Dec 2026". */
export function monthIn(language: string, day: string): string {
  return language.startsWith('zh')
    ? day.slice(0, 7)
    : formatOf(language, 'year').format(dateOf(day));
}
