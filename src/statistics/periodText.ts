import { t } from '../core/texts/i18n';
import type { Period } from './periods';
import { DateChooseMode } from './statisticsConstants';

/** A period as its caption says it. */
export function periodText({ mode, startDate, endDate }: Period & { mode: DateChooseMode }) {
  const range = `${startDate}${t('dateRangeTo')}${endDate}`;
  const texts: Record<DateChooseMode, string> = {
    [DateChooseMode.day]: startDate,
    [DateChooseMode.week]: range,
    [DateChooseMode.month]: startDate.slice(0, 7),
    [DateChooseMode.year]: startDate.slice(0, 4),
    [DateChooseMode.other]: range,
  };
  return texts[mode] ?? '';
}
