import { divide, minus, round, times } from '../../core/numbers/DecimalMath';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { asyncConfirmAlert } from './asyncConfirmAlert';

type Question = 'deepDiscountConfirm' | 'deepDebtCutConfirm';

/** Whether only so many percent of the price are to be paid. */
export function confirmDeepDiscount(
  paid: number | string,
  question: Question = 'deepDiscountConfirm',
) {
  const message = t(question, {
    off: percentText(minus(100, paid)),
    paid: percentText(paid),
  });
  return asyncConfirmAlert({ message, showCancelBtn: true });
}

/** Whether so much is to be let off a price or a debt. Where it is one `part`th of that or more, it may be a slip. */
export function isLetOffMeant(off: number, whole: number, part: number, question?: Question) {
  if (times(off, part) < whole) return true;
  const paid = divide(times(minus(whole, off), 100), whole);
  return confirmDeepDiscount(round(paid, 0), question);
}
