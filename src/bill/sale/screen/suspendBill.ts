import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/i18n';
import { DuoConfirmAlert } from '../../../duo/DuoConfirmAlert';
import type { SaleEditorStore } from '../SaleEditorStore';
import type { SaleEditor } from './SaleEditor';
import { startSaleTracking } from './startSaleTracking';
import { takePickedGoods } from './takePickedGoods';

async function loadPromotions(store: SaleEditorStore) {
  await store.loadEnableActs();
  await store.loadTimeLimitDiscountActs();
  await store.loadCountLimitActs();
  await store.loadBuyXFreeYActs();
  await store.loadCommonActs();
  // Goods may be on the next bill already, at prices without promotions.
  if (store.details.size) store.updatePrice();
}

/** Puts the bill aside, so that the next customer can be served. */
export async function commitSuspendBill({ store, scannerSvc }: SaleEditor) {
  Toast.loading();
  try {
    // Goods that are scanned meanwhile belong to the next bill.
    const isCleared = await scannerSvc.betweenCodes(async () => {
      const { hashkey } = store;
      await store.suspend();
      // Who didn't wait for the answer may be making another bill.
      if (store.hashkey !== hashkey) return false;
      await store.forceCleanCache();
      store.reset();
      store.setDefaultDiscount();
      store.setDefaultPriceType();
      return true;
    });
    Toast.success(t('saveSuccess'));
    if (!isCleared) return;
    startSaleTracking(store);
    await loadPromotions(store);
  } catch (error) {
    Toast.dismiss();
    showError(error);
  }
}

export async function suspendBill(editor: SaleEditor) {
  const { store } = editor;
  if (!(await takePickedGoods(store))) return;
  if (!store.details.size && !store.giftDetails.size) {
    AppAlert.alert(t('suspendBillNotNull'));
    return;
  }
  if (await editor.goOnWhenSaved()) return;
  const commit = () => commitSuspendBill(editor);
  DuoConfirmAlert.alert(t('suspendBill'), t('suspendMessage'), () => {
    if (!store.usedCoups.length) return commit();
    AppAlert.alert(t('reminder'), t('suspendBillCouponsTip'), [
      { text: t('cancel') },
      { text: t('suspendBill'), onPress: commit },
    ]);
  });
}
