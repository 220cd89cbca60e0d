import { minus } from '../../core/numbers/DecimalMath';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { asyncConfirmAlert } from './asyncConfirmAlert';

/** Whether only so many percent of the price are to be paid. */
export function confirmDeepDiscount(paid: number | string) {
  const message = t('deepDiscountConfirm', {
    off: percentText(minus(100, paid)),
    paid: percentText(paid),
  });
  return asyncConfirmAlert({ message, showCancelBtn: true });
}
