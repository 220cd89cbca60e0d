import { t } from '../../core/texts/i18n';

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** The time of day. */
export function hhmm(ms: number) {
  const time = new Date(ms);
  return `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}

/** The same on all times of one day. */
export function dayKey(ms: number) {
  const time = new Date(ms);
  return [time.getFullYear(), time.getMonth(), time.getDate()].join('-');
}

export const isToday = (ms: number) => dayKey(ms) === dayKey(Date.now());

export function listTimeText(ms: number) {
  if (isToday(ms)) return hhmm(ms);
  if (dayKey(ms) === dayKey(Date.now() - 86_400_000)) return t('yesterday');
  const time = new Date(ms);
  return `${time.getMonth() + 1}/${time.getDate()}`;
}
