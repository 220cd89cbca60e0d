import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { t } from '../../../core/texts/i18n';
import type { GoodsItem } from '../../../db/GoodsItem';
import { addScannedGoods } from '../../editor/addScannedGoods';
import type { ScanType } from '../../editor/BillLinesStore';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Puts a scanned piece on a sale. Of goods that the shop has none of, it is one that comes back, if the cashier says so. */
export async function addScannedPiece(
  store: SaleEditorStore,
  goodsItem: GoodsItem,
  kind: ScanType,
  source: 'scanner' | 'camera_scan',
) {
  try {
    await addScannedGoods(store, goodsItem, kind, source);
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
