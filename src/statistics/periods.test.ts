import { expect, test } from 'vitest';
import { diaryTitles } from './diary/diaryTitles';
import { comparedPeriod, periodOf } from './periods';
import { CompareChooseMode, DateChooseMode } from './statisticsConstants';

const { day, week, month, year } = DateChooseMode;
const { chain, lastPeriod } = CompareChooseMode;

test.each([
  [day, chain, '2026-03-01', '2026-03-01 2026-03-01', '2026-02-28 2026-02-28', '今日 昨天'],
  [
    day,
    lastPeriod,
    '2024-02-29',
    '2024-02-29 2024-02-29',
    '2023-02-28 2023-02-28',
    '今日 去年今日',
  ],
  [week, chain, '2026-01-04', '2025-12-29 2026-01-04', '2025-12-22 2025-12-28', '本周 上周'],
  // Monday meets Monday.
  [
    week,
    lastPeriod,
    '2025-03-05',
    '2025-03-03 2025-03-09',
    '2024-03-04 2024-03-10',
    '本周 去年本周',
  ],
  [month, chain, '2026-03-31', '2026-03-01 2026-03-31', '2026-02-01 2026-02-28', '本月 上月'],
  [
    month,
    lastPeriod,
    '2025-02-10',
    '2025-02-01 2025-02-28',
    '2024-02-01 2024-02-29',
    '本月 去年本月',
  ],
  [year, chain, '2026-07-01', '2026-01-01 2026-12-31', '2025-01-01 2025-12-31', '今年 去年'],
  [year, lastPeriod, '2026-07-01', '2026-01-01 2026-12-31', '2025-01-01 2025-12-31', '今年 去年'],
])('period %i compared by %i on %s', (mode, compareMode, date, own, other, titles) => {
  const text = ({ startDate, endDate }: ReturnType<typeof periodOf>) => `${startDate} ${endDate}`;
  expect(text(periodOf(date, mode))).toBe(own);
  const lastDateArea = comparedPeriod(date, mode, compareMode);
  expect(text(lastDateArea)).toBe(other);
  const shown = diaryTitles({ mode, compareMode, getData: { lastDateArea } });
  expect(`${shown.current} ${shown.last}`).toBe(titles);
  const hasDays = mode === week && compareMode === lastPeriod;
  expect(shown.lastDays).toBe(hasDays ? '03-04~03-10' : undefined);
});
