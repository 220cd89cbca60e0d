import { discountFrom, discountIn } from '../core/numbers/discount';
import { lowestDiscount } from '../core/rights/lowestDiscount';
import { shortFigure } from '../core/texts/figureText';
import { t } from '../core/texts/i18n';
import { writtenPercent } from '../core/texts/writtenDiscount';
import { isDiscountAllowed } from './isDiscountAllowed';

/** Why the user can't give a customer the discount that he typed in percent. */
export function discountFault(percent: string) {
  const discount = discountFrom('percent', percent);
  if (!isDiscountAllowed(discount)) return t('batchDiscountLimit');
  const lowest = lowestDiscount();
  return discount < lowest
    ? t('discountLimit', { n: shortFigure(writtenPercent(discountIn('percent', lowest))) })
    : undefined;
}
