import { putAside } from '../bill/editor/putAside';
import { takePickedGoods } from '../bill/editorPage/takePickedGoods';
import { PendingBillSvc } from '../bill/pending/PendingBillSvc';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { t } from '../core/texts/i18n';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

/** Puts the purchase aside, to be finished later on any device of the shop. */
export async function suspendPurchase(editor: PurchaseEditorSession) {
  const { store } = editor;
  if (!(await takePickedGoods(store))) return;
  if (!store.details.size) {
    AppAlert.alert(t('suspendBillNotNull'));
    return;
  }
  if (await editor.goOnWhenSaved()) return;
  Toast.loading();
  try {
    // A server without a list of purchases would keep this one where nobody finds it again.
    await PendingBillSvc.count(store.billType);
    await putAside(editor);
    Toast.success(t('saveSuccess'));
  } catch (error) {
    Toast.dismiss();
    showError(error);
  }
}
