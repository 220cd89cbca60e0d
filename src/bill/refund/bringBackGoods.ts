import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { BillFullLine } from '../details/BillFullRecord';
import { SalesBillRefundSomeStore } from './SalesBillRefundSomeStore';

const DELETED = -1;
const STOPPED = 0;

const idsOf = (lines: readonly BillFullLine[]) => [
  ...new Set(lines.map(({ tenantSpuId }) => tenantSpuId)),
];

/** Goods that were deleted or stopped since are there again before they come back, by who may do that. */
export async function bringBackGoods(lines: readonly BillFullLine[]) {
  await restoreDeleted(lines.filter(({ shopSpuFlag }) => shopSpuFlag === DELETED));
  await offerToEnable(lines.filter(({ dresBranchSpu }) => dresBranchSpu?.flag === STOPPED));
}

async function restoreDeleted(deleted: readonly BillFullLine[]) {
  if (!deleted.length) return;
  if (!PermissionSvc.hasPermission(Features.goods.batchDel)) {
    throw new Error(t('noRecoveryPermissionTip'));
  }
  await userAlert({ message: t('goodsDeletedIsRestoreThem'), confirmBtnTxt: t('recovery') });
  await withLoading(() => SalesBillRefundSomeStore.recoverySPUs(idsOf(deleted)));
}

/** Stopped goods can come back as they are, but then nobody can sell them again. */
async function offerToEnable(stopped: readonly BillFullLine[]) {
  if (!stopped.length || !PermissionSvc.hasPermission(Features.goods.batchEnable)) return;
  const isWanted = await asyncConfirmAlert({
    message: t('goodsStoppedIsEnableThem'),
    confirmBtnTxt: t('startUse'),
    cancelBtnTxt: t('leaveStopped'),
    showCancelBtn: true,
  });
  if (isWanted) await withLoading(() => SalesBillRefundSomeStore.enableSPUs(idsOf(stopped)));
}
