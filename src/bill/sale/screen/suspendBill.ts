/*
 * Suspends a sale in two stages: suspendBill checks and asks, commitSuspendBill stores the bill
 * and readies the screen for the next one. Goods still ticked in the picker are taken over before
 * the check for an empty bill, since until then they aren't in its details.
 */
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/texts/i18n';
import { putAside } from '../../editor/putAside';
import { takePickedGoods } from '../../editorPage/takePickedGoods';
import { hasEndedEntries } from './hasEndedEntries';
import type { SaleEditor } from './SaleEditor';
import { startSaleTracking } from './startSaleTracking';

/** Puts the bill aside, so that the next customer can be served. */
export async function commitSuspendBill(editor: SaleEditor) {
  const { store } = editor;
  Toast.loading();
  try {
    const isCleared = await putAside(editor, () => {
      store.setDefaultDiscount();
      store.setDefaultPriceType();
    });
    Toast.success(t('saveSuccess'));
    // If the bill wasn't cleared, no new sale has begun, so neither tracking nor offers start
    // again.
    if (!isCleared) return;
    startSaleTracking(store);
    await editor.readOffers();
  } catch (error) {
    Toast.dismiss();
    showError(error);
  }
}

export async function suspendBill(editor: SaleEditor) {
  const { store } = editor;
  if (!(await hasEndedEntries(editor)) || !(await takePickedGoods(store))) return;
  if (!store.details.size && !store.giftDetails.size) {
    AppAlert.alert(t('suspendBillNotNull'));
    return;
  }
  if (await editor.goOnWhenSaved()) return;
  const commit = () => commitSuspendBill(editor);
  // Without coupons nothing is asked; otherwise the commit waits for the button and its promise
  // isn't awaited here.
  if (!store.promotions.usedCoups.length) return commit();
  AppAlert.alert(t('reminder'), t('suspendBillCouponsTip'), [
    { text: t('cancel') },
    { text: t('suspendBill'), onPress: commit },
  ]);
}
