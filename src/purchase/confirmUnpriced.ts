import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { t } from '../core/texts/i18n';
import { listed } from '../core/texts/punctuation';

/** A question names no more of them. */
const NAMED_STYLES = 5;

/** Goods without a sale price would get labels without one, and the till would ask for it. */
export async function confirmUnpriced(codes: readonly string[]) {
  if (!codes.length) return true;
  const more = codes.length > NAMED_STYLES ? ' …' : '';
  return asyncConfirmAlert({
    message: t('scanStorageUnpricedConfirm', {
      codes: listed(codes.slice(0, NAMED_STYLES)) + more,
    }),
    cancelBtnTxt: t('scanStorageReturnToEdit'),
    confirmBtnTxt: t('scanStorageContinueStorage'),
    showCancelBtn: true,
  });
}
