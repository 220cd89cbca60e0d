import { reaction, runInAction } from 'mobx';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { plus } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import { followShop } from '../../../message/followShop';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Pieces that a saved sale took aren't in the shop any more, and those of an order needn't be there yet. */
const takesStock = ({ isOrder, type }: SaleEditorStore) => !isOrder && type !== 'edit';

/** What the shop has of goods, where a sale takes more: nobody is kept from selling them, but he knows. */
export function missingStock(store: SaleEditorStore, line: BillDetailItem) {
  const { stockNum, isServGoods } = line.goodsItem;
  if (!takesStock(store) || store.showInv || isServGoods || stockNum === undefined)
    return undefined;
  const num = plus(0, ...store.linesLike(line, line.isGift).map((one) => one.num));
  return num > Math.max(stockNum, 0) ? `${t('inventory')} ${stockNum}` : undefined;
}

const linesOf = (store: SaleEditorStore) => [...store.detailItems, ...store.giftDetails.values()];

/** Reads what the shop has by now of the goods on the sale. */
export async function readStock(store: SaleEditorStore) {
  const styles = new Set(linesOf(store).map(({ goodsItem }) => goodsItem.spuID));
  if (!styles.size || !takesStock(store)) return;
  const stock = await store.stockOfStyles([...styles]);
  runInAction(() => {
    for (const line of linesOf(store)) {
      const { key, spuID, stockNum: known } = line.goodsItem;
      // Goods that the shop never had aren't in the answer.
      const stockNum = stock[key]?.stockNum ?? 0;
      if (styles.has(spuID) && stockNum !== known) line.updateGoods({ stockNum });
    }
  });
}

/** Keeps it up to date while the sale is open, until the function that it gives is called. */
export function watchStock(store: SaleEditorStore) {
  const load = () => readStock(store);
  const read = () => void loadInBackground(load);
  EventBus.on(EventTypes.REFRESH_GOODS_INV, read);
  const ends = [
    () => EventBus.off(EventTypes.REFRESH_GOODS_INV, read),
    followShop(read),
    reaction(
      () =>
        linesOf(store)
          .map(({ goodsItem }) => goodsItem.key)
          .join(),
      read,
    ),
  ];
  return () => {
    for (const end of ends) end();
  };
}
