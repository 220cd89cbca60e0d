import { type TextKey, t } from '../../core/texts/i18n';
import { writtenDayOfYear } from '../../core/texts/writtenDay';
import { CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import type { Diary } from './Diary';

const PERIODS: Record<DateChooseMode, Record<'own' | 'before' | 'yearAgo', TextKey>> = {
  [DateChooseMode.day]: { own: 'thisDay', before: 'yesterday', yearAgo: 'sameDayLastYear' },
  [DateChooseMode.week]: { own: 'thisWeek', before: 'lastWeek', yearAgo: 'sameWeekLastYear' },
  [DateChooseMode.month]: { own: 'thisMonth', before: 'lastMonth', yearAgo: 'sameMonthLastYear' },
  [DateChooseMode.year]: { own: 'thisYear', before: 'lastYear', yearAgo: 'lastYear' },
  [DateChooseMode.other]: { own: 'custom', before: 'custom', yearAgo: 'sameDaysLastYear' },
};

interface Shown {
  mode: DateChooseMode;
  compareMode: CompareChooseMode;
  getData?: Diary;
}

/** What stands above the columns of a section. */
export function diaryTitles({ mode, compareMode, getData }: Shown) {
  const { own, before, yearAgo } = PERIODS[mode];
  const isYearAgo = compareMode === CompareChooseMode.lastPeriod;
  const { startDate, endDate } = getData?.lastDateArea ?? {};
  const hasDays = mode === DateChooseMode.week && isYearAgo && startDate && endDate;
  return {
    current: t(own),
    last: t(isYearAgo ? yearAgo : before),
    ratio: t(isYearAgo ? 'changeToLastYear' : 'changeToBefore'),
    // Which week of last year it was, nobody knows by heart.
    lastDays: hasDays ? [startDate, endDate].map(writtenDayOfYear).join('~') : undefined,
  };
}
