/** The shop's years are those of its calendar in every language, and a month is never taken for a day. */
const WRITTEN_IN: Record<string, string> = {
  en: 'en-GB',
  th: 'th-TH-u-ca-gregory',
  // The same order and points, known everywhere.
  ka: 'de',
};

/** To make one takes longer than to draw the text. */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatOf(language: string, day?: 'numeric') {
  const key = `${language} ${day}`;
  const known = formats.get(key);
  if (known) return known;
  // Some browsers don't know what Georgian calls the months.
  const month = language === 'ka' ? '2-digit' : 'short';
  const format = new Intl.DateTimeFormat(WRITTEN_IN[language] ?? language, {
    day,
    month,
    year: 'numeric',
  });
  formats.set(key, format);
  return format;
}

/** The day of a time such as "2026-12-30 12:43" as a language writes it: "30 Dec 2026". */
export function dayIn(language: string, time: string): string {
  const [day] = time.match(/^\d{4}-\d\d-\d\d/) ?? [];
  if (!day) return time;
  if (language.startsWith('zh')) return day;
  const [year, month, date] = day.split('-').map(Number);
  return formatOf(language, 'numeric').format(new Date(year, month - 1, date));
}

/** The month of a day such as "2026-12-30", or "2026-12" itself: "Dec 2026". */
export function monthIn(language: string, day: string): string {
  if (language.startsWith('zh')) return day.slice(0, 7);
  const [year, month] = day.split('-').map(Number);
  return formatOf(language).format(new Date(year, month - 1));
}
