import type { Theme } from '../../components/theme/ThemeKit';
import { writtenDayOfYear } from '../../core/texts/writtenDay';

/** The chart of the sales money along a period. */
export function salesTrendOption(trend: Record<string, number>, { colors }: Theme) {
  const hidden = { axisTick: { show: false }, axisLine: { show: false } };
  return {
    // The first and the last amount need room beside their points.
    grid: { left: '2%', right: '5%', top: '15%', bottom: '20%' },
    xAxis: {
      type: 'category',
      ...hidden,
      axisLabel: { show: true, color: colors.qk_tertiaryInfoColor },
      // Hours, or days without their year.
      data: Object.keys(trend).map(writtenDayOfYear),
    },
    yAxis: {
      type: 'value',
      ...hidden,
      axisLabel: { show: false },
      splitLine: {
        show: true,
        lineStyle: { type: 'dashed', color: colors.qk_actionSheetBottomBg },
      },
    },
    series: [
      {
        data: Object.values(trend),
        type: 'line',
        smooth: true,
        label: {
          show: true,
          position: 'top',
          fontSize: 12,
          fontWeight: 'bold',
          color: colors.qk_secondaryInfoColor,
        },
        // A month has more days than there is room for amounts.
        labelLayout: { hideOverlap: true },
        itemStyle: { color: colors.qk_blueColor },
        lineStyle: { color: `${colors.qk_blueColor}55` },
      },
    ],
  };
}
