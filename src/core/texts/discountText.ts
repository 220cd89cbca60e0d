import { minus, round } from '../numbers/DecimalMath';
import { discountIn } from '../numbers/discount';
import { figureText, percentText, shortFigure } from './figureText';
import { isChineseLocale, t } from './i18n';
import { writtenPercent } from './writtenDiscount';

/**
 * Chinese names the tenths of the price that remain, other languages the percentage taken off. Who paid
 * more than the price paid so much of it.
 */
export function discountText(discount: number): string {
  if (discount > 1) return `${figureText(round(discountIn('percent', discount), 1))}%`;
  if (discount === 1) return percentText(writtenPercent(100));
  const n = isChineseLocale()
    ? round(discountIn('tenths', discount), 2)
    : round(minus(100, discountIn('percent', discount)), 1);
  return t('discountRate', { n: shortFigure(n) });
}

/** Chinese names a line's discount in percent, as it is typed. */
export const discountTag = (discount: number) =>
  isChineseLocale() ? percentText(discountIn('percent', discount)) : discountText(discount);
