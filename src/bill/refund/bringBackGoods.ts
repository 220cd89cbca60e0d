import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import type { BillFullLine } from '../details/BillFullRecord';
import { SalesBillRefundSomeStore } from './SalesBillRefundSomeStore';

const DELETED = -1;

/** Goods that were deleted since are restored before they come back, by who may do that. */
export async function bringBackGoods(lines: readonly BillFullLine[]) {
  const deleted = lines.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  if (!deleted.length) return;
  if (!PermissionSvc.hasPermission(Features.goods.batchDel)) {
    throw new Error(t('noRecoveryPremissionTip'));
  }
  await userAlert({ message: t('goodsDeletedIsRestoreThem'), confirmBtnTxt: t('recovery') });
  const ids = new Set(deleted.map(({ tenantSpuId }) => tenantSpuId));
  await withLoading(() => SalesBillRefundSomeStore.recoverySPUs([...ids]));
}
