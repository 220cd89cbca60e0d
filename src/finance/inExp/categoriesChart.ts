import { shortName } from '../../components/picture/shortName';
import type { Theme } from '../../components/theme/ThemeKit';
import { percentText } from '../../core/texts/figureText';
import type { IncomeChartStore } from './IncomeChartStore';

/** A ring of the categories, which tells the money of the one that is tapped. */
export function categoriesChart(
  sums: IncomeChartStore['chartListData'],
  { qk_secondaryBackgroundColor: borderColor, qk_primaryInfoColor: color }: Theme['colors'],
) {
  const data = sums.map(({ catName, money, ratio }) => {
    const name = shortName(catName);
    // The share as the list below has it: the chart's own ones are bent to make 100 together.
    return { name, value: money, label: { formatter: `{b}:\n${percentText(ratio)}` } };
  });
  return {
    color: sums.map((sum) => sum.color),
    tooltip: { trigger: 'item' },
    series: [
      {
        type: 'pie',
        radius: ['40%', '70%'],
        center: ['50%', '50%'],
        startAngle: 180,
        itemStyle: { borderRadius: 10, borderColor, borderWidth: 2 },
        label: { show: true, color, position: 'outside' },
        labelLine: { show: true },
        data,
      },
    ],
  };
}
