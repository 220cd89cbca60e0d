import { discountIn } from '../../core/numbers/discount';
import { discountTag } from '../../core/texts/discountText';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { writtenPercent } from '../../core/texts/writtenDiscount';
import type { BillDetailItem } from './BillDetailItem';
import type { BillLinesStore } from './BillLinesStore';
import { isTooCheap } from './isTooCheap';

/** Refuses goods that are cheaper than the user may sell them. */
export function assertDiscounts(
  lines: readonly BillDetailItem[],
  bill: Pick<BillLinesStore, 'minDiscount' | 'realPriceOf'>,
) {
  const cheap = lines.filter((line) => isTooCheap(line, bill));
  if (!cheap.length) return;
  const entries = cheap.map(({ goodsItem: { code, colorName, sizeName }, roundDiscount }) => {
    return `[${code}, ${colorName ?? ''}/${sizeName ?? ''}, ${discountTag(roundDiscount)}]`;
  });
  const text = t('discountLimitPleaseEdit', {
    n: shortFigure(writtenPercent(discountIn('percent', bill.minDiscount))),
  });
  throw new Error(text + entries.join('\n'));
}
