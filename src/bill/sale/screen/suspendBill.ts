import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import { t } from '../../../core/i18n';
import { DuoConfirmAlert } from '../../../duo/DuoConfirmAlert';
import type { SaleEditorStore } from '../SaleEditorStore';
import { startSaleTracking } from './startSaleTracking';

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
export async function commitSuspendBill(store: SaleEditorStore) {
  Toast.loading();
  try {
    await store.suspend();
    await store.forceCleanCache();
    Toast.success(t('saveSuccess'));
    store.reset();
    store.setDefaultDiscount();
    store.setDefaultPriceType();
    startSaleTracking(store);
    await loadPromotions(store);
  } catch (error) {
    Toast.dismiss();
    AppAlert.alert((error as Error).message);
  }
}

export function suspendBill(store: SaleEditorStore) {
  if (!store.details.size && !store.giftDetails.size) {
    AppAlert.alert(t('suspendBillNotNull'));
    return;
  }
  const commit = () => commitSuspendBill(store);
  DuoConfirmAlert.alert(t('suspendBill'), t('suspendMessage'), () => {
    if (!store.usedCoups.length) return commit();
    AppAlert.alert(t('reminder'), t('suspendBillCouponsTip'), [
      { text: t('cancel') },
      { text: t('suspendBill'), onPress: commit },
    ]);
  });
}
