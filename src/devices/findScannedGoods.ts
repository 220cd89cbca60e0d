import { BillDetailsSvc } from '../bill/details/BillDetailsSvc';
import { ActionSheet } from '../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { withLoading } from '../components/popup/withLoading';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { variantText } from '../core/texts/variantText';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { OperationSounds } from './OperationSounds';
import { scannedGoods } from './scannedGoods';

/** Many hangtags name the style alone: then somebody says which colour and size he has before him. */
async function findByStyle(code: string): Promise<GoodsItem | undefined> {
  const variants = await GoodsSvc.fetchStyleVariants(code);
  if (variants.length < 2) return variants[0];
  const title = `[${code}] ${variants[0].name}`;
  const options = variants.map(({ colorName, sizeName }) => variantText(colorName, sizeName));
  return new Promise((resolve, reject) => {
    ActionSheet.showActionSheetWithOptions(
      { title, options },
      (index) => resolve(variants[index]),
      () => reject(new Error('')),
    );
  });
}

/**
 * The goods of a code that is scanned for a bill. Stopped ones are said to be so, and who may take them
 * into use again is asked whether he does.
 */
export async function findScannedGoods(code: string): Promise<GoodsItem | undefined> {
  const found = await scannedGoods.find(code);
  const stopped = !found && (await GoodsSvc.fetchStoppedGoods(code, scannedGoods.trimNums()));
  if (!stopped) return found ?? findByStyle(code);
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
