import { discountIn } from '../../core/numbers/discount';
import { percentText, shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import type { BillDetailItem } from './BillDetailItem';

/** Refuses goods that are cheaper than the user may sell them; returned ones may be. */
export function assertDiscounts(lines: readonly BillDetailItem[], minDiscount: number) {
  const cheap = lines.filter(({ num, roundDiscount }) => num > 0 && roundDiscount < minDiscount);
  if (!cheap.length) return;
  const entries = cheap.map(({ goodsItem: { code, colorName, sizeName }, roundDiscount }) => {
    const percent = percentText(discountIn('percent', roundDiscount));
    return `[${code}, ${colorName ?? ''}/${sizeName ?? ''}, ${percent}]`;
  });
  const text = t('discountLimitPleaseEdit', { n: shortFigure(discountIn('percent', minDiscount)) });
  throw new Error(text + entries.join('\n'));
}
