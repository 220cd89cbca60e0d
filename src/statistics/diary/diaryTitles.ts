import { type TextKey, t } from '../../core/i18n';
import { CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import type { Diary } from './Diary';

const PERIODS: Record<DateChooseMode, { own: TextKey; before: TextKey }> = {
  [DateChooseMode.day]: { own: 'thisDay', before: 'yesterday' },
  [DateChooseMode.week]: { own: 'thisWeek', before: 'lastWeek' },
  [DateChooseMode.month]: { own: 'thisMonth', before: 'lastMonth' },
  [DateChooseMode.year]: { own: 'thisYear', before: 'lastYear' },
  [DateChooseMode.other]: { own: 'custom', before: 'custom' },
};

interface Shown {
  mode: DateChooseMode;
  compareMode: CompareChooseMode;
  getData?: Diary;
}

/** What stands above the columns of a section. */
export function diaryTitles({ mode, compareMode, getData }: Shown) {
  const { own, before } = PERIODS[mode];
  const isYearAgo = compareMode === CompareChooseMode.lastPeriod;
  const sameAYearAgo = mode === DateChooseMode.year ? t('lastYear') : t('lastYear') + t(own);
  const { startDate, endDate } = getData?.lastDateArea ?? {};
  const hasDays = mode === DateChooseMode.week && isYearAgo && startDate && endDate;
  return {
    current: t(own),
    last: isYearAgo ? sameAYearAgo : t(before),
    ratio: t(isYearAgo ? 'changeToLastYear' : 'changeToBefore'),
    // Which week of last year it was, nobody knows by heart.
    lastDays: hasDays ? `${startDate.slice(5)}~${endDate.slice(5)}` : undefined,
  };
}
