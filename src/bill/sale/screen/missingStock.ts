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

/** Goods that the shop never had aren't in the server's answer. */
const UNKEPT = -1;

/**
 * What the shop has of goods, where a sale takes more: nobody is kept from selling them, but he knows. Where it
 * never had any, or has less than none, nobody keeps its stock.
 */
export function missingStock(store: SaleEditorStore, line: BillDetailItem) {
  const { key, isServGoods } = line.goodsItem;
  const stockNum = store.shopStock.get(key) ?? UNKEPT;
  if (!takesStock(store) || store.showInv || isServGoods || stockNum < 0) return undefined;
  const num = plus(0, ...store.linesLike(line, line.isGift).map((one) => one.num));
  return num > stockNum ? `${t('inventory')} ${stockNum}` : undefined;
}

const linesOf = (store: SaleEditorStore) => [...store.detailItems, ...store.giftDetails.values()];

/** Reads what the shop has by now of the goods on the sale. */
export async function readStock(store: SaleEditorStore) {
  const styles = new Set(linesOf(store).map(({ goodsItem }) => goodsItem.spuID));
  if (!styles.size || !takesStock(store)) return;
  const stock = await store.stockOfStyles([...styles]);
  runInAction(() => {
    for (const { goodsItem } of linesOf(store)) {
      const { key, spuID } = goodsItem;
      if (styles.has(spuID)) store.shopStock.set(key, stock[key]?.stockNum ?? UNKEPT);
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
