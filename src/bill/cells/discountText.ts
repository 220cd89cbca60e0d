import { minus, round } from '../../core/numbers/DecimalMath';
import { discountIn } from '../../core/numbers/discount';
import { figureText, shortFigure } from '../../core/texts/figureText';
import { isChineseLocale, t } from '../../core/texts/i18n';

/**
 * Chinese names the tenths of the price that remain, other languages the percentage taken off. Who paid
 * more than the price paid so much of it.
 */
export function discountText(discount: number): string {
  if (discount > 1) return `${figureText(round(discountIn('percent', discount), 1))}%`;
  const n = isChineseLocale()
    ? round(discountIn('tenths', discount), 2)
    : round(minus(100, discountIn('percent', discount)), 1);
  return t('discountRate', { n: shortFigure(n) });
}
