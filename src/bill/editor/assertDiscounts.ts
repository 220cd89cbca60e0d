import { discountIn } from '../../core/numbers/discount';
import { discountTag } from '../../core/texts/discountText';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { writtenPercent } from '../../core/texts/writtenDiscount';
import type { BillDetailItem } from './BillDetailItem';
import type { BillLinesStore } from './BillLinesStore';

/**
 * Refuses goods that are cheaper than the user may sell them. Returned ones may be, and those that the bill
 * itself makes so cheap.
 */
export function assertDiscounts(
  lines: readonly BillDetailItem[],
  bill: Pick<BillLinesStore, 'minDiscount' | 'realPriceOf'>,
) {
  const { minDiscount } = bill;
  const cheap = lines.filter((line) => {
    if (line.num <= 0 || line.roundDiscount >= minDiscount) return false;
    const usual = bill.realPriceOf(line.goodsItem, line.price);
    return line.realPrice < usual && !line.isAt(usual);
  });
  if (!cheap.length) return;
  const entries = cheap.map(({ goodsItem: { code, colorName, sizeName }, roundDiscount }) => {
    return `[${code}, ${colorName ?? ''}/${sizeName ?? ''}, ${discountTag(roundDiscount)}]`;
  });
  const text = t('discountLimitPleaseEdit', {
    n: shortFigure(writtenPercent(discountIn('percent', minDiscount))),
  });
  throw new Error(text + entries.join('\n'));
}
