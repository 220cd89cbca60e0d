import { minus, round } from '../../core/numbers/DecimalMath';
import { discountIn } from '../../core/numbers/discount';
import { isChineseLocale, t } from '../../core/texts/i18n';

/** Chinese names the tenths of the price that remain, other languages the percentage taken off. */
export function discountText(discount: number): string {
  const n = isChineseLocale()
    ? round(discountIn('tenths', discount), 2)
    : round(minus(100, discountIn('percent', discount)), 1);
  return t('discountRate', { n });
}
