import { t } from '../core/texts/i18n';
import { writtenDay, writtenMonth } from '../core/texts/writtenDay';
import type { Period } from './periods';
import { DateChooseMode } from './statisticsConstants';

/** A period as its caption says it. */
export function periodText({ mode, startDate, endDate }: Period & { mode: DateChooseMode }) {
  const range = `${writtenDay(startDate)}${t('dateRangeTo')}${writtenDay(endDate)}`;
  const texts: Record<DateChooseMode, string> = {
    [DateChooseMode.day]: writtenDay(startDate),
    [DateChooseMode.week]: range,
    [DateChooseMode.month]: writtenMonth(startDate),
    [DateChooseMode.year]: startDate.slice(0, 4),
    [DateChooseMode.other]: range,
  };
  return texts[mode] ?? '';
}
