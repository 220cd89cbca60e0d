import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { whatCanMove } from '../../orders/delivery/whatCanMove';
import type { PurchaseOrderDetailsStore } from '../details/PurchaseOrderDetailsStore';

/** The shop stores orders without a page for what they cost. */
function isQuick() {
  try {
    const config = JSON.parse(stores.commonStore.systemParam.pur_scan_code_config || '{}');
    return Number(config.enableOrderQuickReceive) === 1;
  } catch {
    return false;
  }
}

interface Entry {
  store: PurchaseOrderDetailsStore;
  orderId: number;
  navigation: ScreenProps['navigation'];
}

/** Leads from an order to its goods that arrive, once it is clear which of them the shop still has. */
export async function enterPurchaseOrderDelivery({ store, orderId, navigation }: Entry) {
  const movable = whatCanMove(store.goodsLines);
  if (movable === 'none') {
    AppAlert.alert(t('hint'), t('invalidGoodsCantStore'));
    return;
  }
  if (movable === 'some') {
    const question = { message: t('receiveWithoutDeleted'), confirmBtnTxt: t('continue') };
    if (!(await asyncConfirmAlert({ ...question, showCancelBtn: true }))) return;
  }
  if (isQuick()) navigation.navigate('OrderBillStorageScreen', { order: store.orderOriginalData });
  else navigation.navigate('PurchaseOrderDeliveryScreen', { orderId });
}
