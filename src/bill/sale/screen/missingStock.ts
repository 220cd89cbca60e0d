import { reaction, runInAction } from 'mobx';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { minus, plus } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import { listed } from '../../../core/texts/punctuation';
import type { Stock } from '../../../goods/GoodsApi';
import { followShop } from '../../../message/followShop';
import { billKind } from '../../billKinds';
import type { BillDetailItem } from '../../editor/BillDetailItem';
import type { CoreBillEditorStore } from '../../editor/CoreBillEditorStore';
import { exceedsStock } from '../../editor/exceedsStock';
import { describeLine, warnOfLines } from '../../editorPage/returnWarning';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Pieces that a saved bill took aren't in the shop any more, and those of an order needn't be there yet. */
const takesStock = ({ billType, isOrder, type }: CoreBillEditorStore) =>
  billKind(billType).stock < 0 && !isOrder && type !== 'edit';

/** Goods that the shop never had aren't in the server's answer. */
const UNKEPT: Stock = { stockNum: -1 };

const linesOf = (store: CoreBillEditorStore) => [
  ...store.detailItems,
  ...store.giftDetails.values(),
];

/** The pieces of its goods that a bill takes, paid or given away. */
const takenNum = (store: CoreBillEditorStore, line: BillDetailItem) =>
  plus(
    0,
    ...[false, true].flatMap((isGift) => store.linesLike(line, isGift)).map(({ num }) => num),
  );

/** Whether a bill takes pieces that were there for an order. */
function breaksPromise(store: CoreBillEditorStore, line: BillDetailItem) {
  const { stockNum, promisedNum = 0 } = store.shopStock.get(line.goodsItem.key) ?? UNKEPT;
  const isKept = takesStock(store) && promisedNum > 0 && stockNum >= promisedNum;
  return isKept && takenNum(store, line) > minus(stockNum, promisedNum);
}

/**
 * What the shop has of goods, where a bill takes more: nobody is kept from it, but he knows. Where it never had any, or
 * has less than none, nobody keeps its stock.
 */
export function missingStock(store: CoreBillEditorStore, line: BillDetailItem) {
  const { key, isServGoods } = line.goodsItem;
  const { stockNum, promisedNum } = store.shopStock.get(key) ?? UNKEPT;
  if (!takesStock(store) || store.showInv || isServGoods || stockNum < 0) return undefined;
  if (breaksPromise(store, line)) return t('stockPromised', { stockNum, promisedNum });
  return takenNum(store, line) > stockNum ? `${t('inventory')} ${stockNum}` : undefined;
}

/** Somebody else waits for them, and may have paid already. */
export async function agreesToPromisedGoods(store: SaleEditorStore) {
  const promised = linesOf(store).filter((line) => breaksPromise(store, line));
  const lines = promised.map((line) =>
    listed(
      [describeLine(line, t('dress_code')), missingStock(store, line) ?? ''].filter(Boolean),
      '，',
    ),
  );
  return !lines.length || warnOfLines(t('goodsPromised'), [...new Set(lines)], true);
}

/** What the sale would be refused for at its end, where the shop checks its stock. */
const linesTooMany = (store: SaleEditorStore) =>
  linesOf(store).filter(({ goodsItem }) => {
    const stockNum = store.shopStock.get(goodsItem.key)?.stockNum;
    // The last piece is on the sale already.
    return exceedsStock(store, { goodsItem, stockNum, picked: -1, change: 1 });
  });

/** Nobody takes money for goods that another till has sold meanwhile. */
export async function hasGoodsInStock(store: SaleEditorStore) {
  if (!linesTooMany(store).length) return true;
  // They may have come in since.
  await readStock(store);
  const texts = linesTooMany(store).map((line) => describeLine(line, t('dress_code')));
  return !texts.length || warnOfLines(t('stockNumNotEnough'), [...new Set(texts)], false);
}

/** Reads what the shop has by now of the goods on the bill. */
export async function readStock(store: CoreBillEditorStore) {
  const styles = new Set(linesOf(store).map(({ goodsItem }) => goodsItem.spuID));
  if (!styles.size || !takesStock(store)) return;
  const stock = await store.stockOfStyles([...styles]);
  runInAction(() => {
    for (const { goodsItem } of linesOf(store)) {
      const { key, spuID } = goodsItem;
      if (styles.has(spuID)) store.shopStock.set(key, stock[key] ?? UNKEPT);
    }
  });
}

/** Keeps it up to date while the bill is open, until the function that it gives is called. */
export function watchStock(store: CoreBillEditorStore) {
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
