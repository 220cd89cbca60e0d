import { minus, times } from '../../core/DecimalMath';
import { isChineseLocale, t } from '../../core/i18n';

/** Chinese names the tenths of the price that remain, other languages the percentage taken off. */
export function discountText(discount: number): string {
  const n = isChineseLocale() ? times(discount, 10) : minus(100, times(discount, 100));
  return t('discountRate', { n });
}
