import { minus } from '../../core/DecimalMath';
import { discountIn } from '../../core/discount';
import { isChineseLocale, t } from '../../core/i18n';

/** Chinese names the tenths of the price that remain, other languages the percentage taken off. */
export function discountText(discount: number): string {
  const n = isChineseLocale()
    ? discountIn('tenths', discount)
    : minus(100, discountIn('percent', discount));
  return t('discountRate', { n });
}
