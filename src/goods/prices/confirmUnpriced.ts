import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { type TextKey, t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';

/** A question names no more of them. */
const NAMED_STYLES = 5;

interface Question {
  message: TextKey;
  back: TextKey;
  goOn: TextKey;
}

export const STORING: Question = {
  message: 'scanStorageUnpricedConfirm',
  back: 'scanStorageReturnToEdit',
  goOn: 'scanStorageContinueStorage',
};

/** Goods without a sale price get labels without one, and the till asks for it. */
export async function confirmUnpriced(codes: readonly string[], { message, back, goOn } = STORING) {
  if (!codes.length) return true;
  const more = codes.length > NAMED_STYLES ? ' …' : '';
  return asyncConfirmAlert({
    message: t(message, { codes: listed(codes.slice(0, NAMED_STYLES)) + more }),
    cancelBtnTxt: t(back),
    confirmBtnTxt: t(goOn),
    showCancelBtn: true,
  });
}
