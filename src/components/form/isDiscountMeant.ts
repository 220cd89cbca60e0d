import { minus } from '../../core/numbers/DecimalMath';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { asyncConfirmAlert } from '../popup/asyncConfirmAlert';
import { askAboutEntry } from './endEditing';

const HALF = 50;

/** Both in percent of the price. More than half off may be a slip, and is asked about when it is new. */
export function isDiscountMeant(paid: number | string, former?: number | string) {
  const isDeep = paid !== '' && Number(paid) < HALF;
  if (!isDeep || (former !== '' && Number(paid) === Number(former))) return true;
  const message = t('deepDiscountConfirm', {
    off: percentText(minus(100, paid)),
    paid: percentText(paid),
  });
  return askAboutEntry(() => asyncConfirmAlert({ message, showCancelBtn: true }));
}
