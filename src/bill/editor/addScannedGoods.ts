import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import type { ScanType } from './BillLinesStore';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { trackSaleGoodsCommitted } from './saleGoodsSource';

/** Puts one scanned piece on the bill. Rejects where the bill is full or the stock is used up. */
export async function addScannedGoods(
  store: CoreBillEditorStore,
  goodsItem: GoodsItem,
  kind: ScanType,
  source: 'scanner' | 'camera_scan',
) {
  if (!store.enableAddOrStash(goodsItem.key, kind)) {
    throw new Error(t('tooManyLines', { n: store.maxLines }));
  }
  const num = kind === 'reduction' ? -1 : 1;
  const isGift = kind === 'gift';
  if (stores.commonStore.checksStock && !store.isOrder) {
    await store.asyncAddDetailItem(goodsItem, num, isGift);
  } else {
    await store.addDetailItem(goodsItem, num, isGift);
  }
  store.scansGoods = true;
  const item = store.lineFor(goodsItem, num, isGift);
  trackSaleGoodsCommitted(store, [{ item, isGift }], source);
}
