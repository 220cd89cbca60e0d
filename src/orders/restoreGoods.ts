import { Toast } from '../components/popup/Toast';
import { userAlert } from '../components/popup/userAlert';
import { withLoading } from '../components/popup/withLoading';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { t } from '../core/texts/i18n';
import type { SaleOrderDetailsStore } from './SaleOrderDetailsStore';

const DELETED = -1;

/** An order changes only while all its goods exist. */
export async function restoreGoods(store: SaleOrderDetailsStore) {
  if (!PermissionSvc.hasPermission(Features.goods.batchDel)) {
    throw new Error(t('noRecoveryPermissionTip'));
  }
  await userAlert({ message: t('goodsDeletedIsRestoreThem'), confirmBtnTxt: t('recovery') });
  const deleted = store.goodsLines.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  const ids = new Set(deleted.map(({ tenantSpuId }) => tenantSpuId));
  await withLoading(async () => {
    await store.restore([...ids].join());
    await store.loadMallDetails();
  });
  Toast.success(t('recoverySuccess'));
}
