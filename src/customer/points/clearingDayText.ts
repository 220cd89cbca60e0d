import { t } from '../../core/texts/i18n';
import { writtenYearlyDay } from '../../core/texts/writtenDay';

/** "每年2月5日", "Each year on 5 Feb". */
export const clearingDayText = ([month, day]: number[]) =>
  t('scoreClearDay', { date: writtenYearlyDay(month, day) });
