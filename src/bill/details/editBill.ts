import { Toast } from '../../components/popup/Toast';
import { UserConfirmKeyMap, userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { AppConfig } from '../../core/AppConfig';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { DELETED } from '../copyAs/copiedLines';
import type { BillFullRecord } from './BillFullRecord';
import type { Navigation } from './copyBill';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

/** What a later change would make wrong. */
function refusalOf({ acts, details = [], coups, main }: BillFullRecord): TextKey | undefined {
  const hasDiscount = details.some(({ timeLimitDiscountActId }) => timeLimitDiscountActId);
  if (acts?.length || hasDiscount) return 'joinActBillCantEdit';
  if (coups?.length) return 'useCouponsBillCantEdit';
  return main.scoreTimesFlag ? 'mulScoreBillCantEdit' : undefined;
}

async function restoreGoods(store: SaleBillDetailsStore, tenantSpuIds: number[]) {
  if (!PermissionSvc.hasPermission(Features.goods.batchDel)) {
    throw new Error(t('noRecoveryPermissionTip'));
  }
  await userAlert({ message: t('goodsDeletedIsRestoreThem'), confirmBtnTxt: t('recovery') });
  await withLoading(async () => {
    await store.restore([...new Set(tenantSpuIds)].join());
    await store.load();
  });
  Toast.success(t('recoverySuccess'));
}

/** Opens the bill in its editor; deleted goods are restored first, and the user looks again. */
export async function editBill(store: SaleBillDetailsStore, navigation: Navigation) {
  const bill = store.billItem;
  if (!bill || !PermissionSvc.hasPermissionAndShowMessage(Features.sale.update)) return;
  const refusal = refusalOf(bill);
  if (refusal === 'joinActBillCantEdit' && bill.canChangeParticulars) {
    navigation.navigate('SaleParticularsScreen', { details: store });
    return;
  }
  if (refusal) throw new Error(t(refusal));
  const deleted = store.details.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (deleted.length) {
    return restoreGoods(
      store,
      deleted.map(({ tenantSpuId }) => tenantSpuId),
    );
  }
  if (bill.billGivenCoupons?.length || bill.billedCash) {
    const { key } = UserConfirmKeyMap.SALE_EDIT;
    const docId = AppConfig.couponsStayDocId;
    await userAlert({ message: t('billManualChangeCoupons'), key, docId });
  }
  navigation.navigate('SaleBillEditor', {
    saleTrackingMode: 'edit',
    saleTrackingEntry: 'history',
    type: 'edit',
    data: bill,
    async readAnew() {
      await store.load();
      const hindrance = store.billItem && refusalOf(store.billItem);
      if (hindrance) throw new Error(t(hindrance));
      return store.billItem;
    },
  });
}
