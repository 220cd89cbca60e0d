import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { t } from '../../../core/texts/i18n';
import type { GoodsItem } from '../../../db/GoodsItem';
import { scannedGoods } from '../../../devices/scannedGoods';
import { afterPaint } from '../../../platform/afterPaint';
import { addScannedGoods } from '../../editor/addScannedGoods';
import type { ScanType } from '../../editor/BillLinesStore';
import type { SaleEditorStore } from '../SaleEditorStore';
import { missingStock, readStock } from './missingStock';

/** The scan's own word comes at once, and again where the shop has too few of the goods. */
async function tellMissing(store: SaleEditorStore, goodsItem: GoodsItem, isGift: boolean) {
  await readStock(store);
  const line = store.lineFor(goodsItem, 1, isGift);
  const warning = line && missingStock(store, line);
  if (warning) afterPaint(() => scannedGoods.confirm(goodsItem, warning));
}

/** Puts a scanned piece on a sale. Of goods that the shop has none of, it is one that comes back, if the cashier says so. */
export async function addScannedPiece(
  store: SaleEditorStore,
  goodsItem: GoodsItem,
  kind: ScanType,
  source: 'scanner' | 'camera_scan',
) {
  try {
    await addScannedGoods(store, goodsItem, kind, source);
    if (kind !== 'reduction') {
      tellMissing(store, goodsItem, kind === 'gift').catch(() => undefined);
    }
  } catch (error) {
    const isMissing = (error as Error).message === t('stockNumNotEnough');
    if (kind !== 'add' || !isMissing || Number(goodsItem.stockNum) > 0) throw error;
    const isReturned = await asyncConfirmAlert({
      message: t('noneLeftReturned', { name: goodsItem.name }),
      confirmBtnTxt: t('return'),
      showCancelBtn: true,
    });
    // He knows by now why it isn't on the sale.
    if (!isReturned) throw new Error('');
    await addScannedGoods(store, goodsItem, 'reduction', source);
  }
}
