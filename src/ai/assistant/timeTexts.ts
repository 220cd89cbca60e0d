import dayjs from 'dayjs';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

/** A moment as the shop's clock shows it. */
export const shopTime = (ms: number) => dayjs(ms + shopNow().getTime() - Date.now());

/** The same on all times of one day. */
export const dayKey = (ms: number) => shopTime(ms).format('YYYY-MM-DD');

export const isToday = (ms: number) => dayKey(ms) === DateUtl.currentDate();

export function listTimeText(ms: number) {
  if (isToday(ms)) return shopTime(ms).format('HH:mm');
  return dayKey(ms) === DateUtl.daysAgo(1) ? t('yesterday') : shopTime(ms).format('M/D');
}
