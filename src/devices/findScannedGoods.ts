import { BillDetailsSvc } from '../bill/details/BillDetailsSvc';
import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { withLoading } from '../components/popup/withLoading';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { OperationSounds } from './OperationSounds';
import { scannedGoods } from './scannedGoods';

/**
 * The goods of a code that is scanned for a bill. Stopped ones are said to be so, and who may take them
 * into use again is asked whether he does.
 */
export async function findScannedGoods(code: string): Promise<GoodsItem | undefined> {
  const found = await scannedGoods.find(code);
  const stopped = !found && (await GoodsSvc.fetchStoppedGoods(code, scannedGoods.trimNums()));
  if (!stopped) return found;
  OperationSounds.playAddMatFailureSound();
  const message = t('goodsAreStopped', { name: stopped.name, code: stopped.code });
  const mayEnable = PermissionSvc.hasPermission(Features.goods.batchEnable);
  const isWanted = await asyncConfirmAlert(
    mayEnable ? { message, confirmBtnTxt: t('startUse'), showCancelBtn: true } : { message },
  );
  if (!isWanted || !mayEnable) throw new Error('');
  await withLoading(async () => {
    await BillDetailsSvc.enable(String(stopped.tenantSpuId), stores.commonStore.shopId);
    await DbSyncSvc.execTask('dres_style', true);
  });
  return scannedGoods.find(code);
}
