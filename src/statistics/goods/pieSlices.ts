import type { PieEntry } from '../../components/picture/PieView';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { CHART_MAX_NUM, ChartColorParam } from '../statisticsConstants';

type Slice<Field extends string, Measure extends string> = {
  vxCaption?: { [name in Field]?: string };
} & { [name in Measure]?: number };

/** The first shares and the rest as one. Rows that came to nothing take up their place all the same. */
export function pieSlices<Field extends string, Measure extends string>(
  rows: readonly Slice<Field, Measure>[],
  captionKey: Field,
  measure: Measure,
): PieEntry[] {
  const most = CHART_MAX_NUM - 1;
  const slices: PieEntry[] = [];
  let others = 0;
  for (const [place, row] of rows.entries()) {
    const value: number = row[measure] ?? 0;
    if (!(value > 0)) continue;
    if (place < most) {
      const label = row.vxCaption?.[captionKey] || t('without');
      slices.push({ label, value, color: ChartColorParam[place] });
    } else others = plus(others, value);
  }
  if (others > 0) slices.push({ label: t('other'), value: others, color: ChartColorParam[most] });
  return slices;
}
