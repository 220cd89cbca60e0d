/*
 * Turns day records into the options of a line chart, with days along the bottom and piece counts
 * as labelled points. Short input is filled up at the front, so the real days stand at the right.
 * The records are drawn in the order given, so they must come oldest first.
 */
import type { Theme } from '../../components/theme/ThemeKit';
import { DateUtl } from '../../core/numbers/DateUtl';

/** The pieces that the shop got on a day. */
export interface DayRecord {
  proDate: string;
  totalNum: number;
}

const DAYS = 7;
/**
 * Recognised by identity when the labels are made: every filler is this same object and gets a
 * blank label, while a real day with 0 pieces keeps its date.
 */
const NO_DAY: DayRecord = { proDate: '0', totalNum: 0 };

/** The chart of the last days on which the shop got goods; the latest stands on the right. */
export function buyingChart(records: readonly DayRecord[], { colors }: Theme) {
  // Three records get 4 fillers before them. Nine would give -2, which is raised to 0, so all nine
  // are drawn: `DAYS` is a minimum, not a limit.
  const missing = Math.max(0, DAYS - records.length);
  const days = [...Array<DayRecord>(missing).fill(NO_DAY), ...records];
  const hidden = { axisTick: { show: false }, axisLine: { show: false } };
  return {
    tooltip: { trigger: 'axis' },
    grid: { left: '0%', right: '0%', top: '12%', bottom: '20%' },
    xAxis: {
      type: 'category',
      ...hidden,
      axisLabel: { show: true, color: colors.qk_tertiaryInfoColor },
      data: days.map((day) => (day === NO_DAY ? '' : DateUtl.monthDayStr(day.proDate))),
    },
    yAxis: {
      type: 'value',
      ...hidden,
      axisLabel: { show: false },
      splitLine: { show: true, lineStyle: { width: 1, color: colors.qk_primarySeparatorColor } },
    },
    series: [
      {
        type: 'line',
        smooth: true,
        data: days.map(({ totalNum }) => totalNum),
        label: {
          show: true,
          position: 'top',
          fontSize: 12,
          fontWeight: 'bold',
          color: colors.qk_secondaryInfoColor,
        },
        itemStyle: { color: colors.qk_blueColor },
        lineStyle: { color: `${colors.qk_blueColor}55` },
      },
    ],
  };
}
