import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { captioned } from '../../core/texts/punctuation';

/** Pieces of one colour, size or class. */
export interface Share {
  name?: string;
  count: number;
  /** Of colours. */
  rgb?: string;
}

const MOST_SLICES = 7;
const OUTLINE = '#80808080';

/** A colour as the server keeps it, with or without its "#". */
export const colorOf = (rgb: string) => `#${rgb.replace('#', '')}`;

/** The largest shares, and the rest as one. */
export function slicesOf(shares: Share[] = []) {
  const all = shares.map(({ name, count, rgb }) => ({
    name: name || t('unnamedShare'),
    value: count,
    ...(rgb && { itemStyle: { color: colorOf(rgb) } }),
  }));
  if (all.length <= MOST_SLICES) return all;
  const rest = all.slice(MOST_SLICES - 1).reduce((sum, { value }) => sum + value, 0);
  return [...all.slice(0, MOST_SLICES - 1), { name: t('restOfShares'), value: rest }];
}

/** A ring; nothing where there is nothing to draw. */
export function sharesChart(slices: ReturnType<typeof slicesOf>) {
  if (!slices.length) return undefined;
  return {
    color: ['#FDA30F', '#FFC760', '#ABF07E', '#83DBFF', '#6F9EF2', '#ffbd52'],
    tooltip: { trigger: 'item', confine: true, formatter: captioned('{b}', piecesText('{c}')) },
    series: [
      {
        type: 'pie',
        radius: ['35%', '60%'],
        center: ['50%', '50%'],
        startAngle: 180,
        padAngle: 2,
        // White is seen on white by its edge, and black in the dark.
        itemStyle: { borderRadius: 4, borderColor: OUTLINE, borderWidth: 1 },
        label: { position: 'outside', formatter: `${captioned('{b}')}\n{d}%` },
        labelLine: { show: true, lineStyle: { color: OUTLINE } },
        data: slices,
      },
    ],
  };
}
