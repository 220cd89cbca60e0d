import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SkuQuery } from '../../db/SkuQuery';
import type { SPUItem } from './SPUItem';

/** A style as the local database has it, with the prices that its colours and sizes have of their own. */
type StoredStyle = Awaited<ReturnType<typeof readStyle>>;

export async function readStyle(spuId: number | string) {
  const goodsItem = await GoodsSvc.fetchSPUGoodsItemWithID(Number(spuId));
  const skus = goodsItem?.priceBySku ? await SkuQuery.getSKUItemsWithSPUId(Number(spuId)) : [];
  return { goodsItem, skus };
}

/** Goods without sizes have the size 0 and name none. */
const isAmong = (codes: string, id?: number) =>
  id ? codes.split(',').includes(String(id)) : !codes;

/**
 * Brings the goods of a style up to date where they stand, in one step: pieces that were added while
 * the database was read stay. Only lines whose colour or size has gone go too. What it costs is up to its bill.
 */
export function renewStyle(style: SPUItem, { goodsItem, skus }: StoredStyle) {
  if (!goodsItem) return;
  const { lastPrice, returnPrice, stockNum } = style.goodsItem;
  style.goodsItem = GoodsItem.copy(goodsItem, { lastPrice, returnPrice, stockNum });
  for (const [key, line] of style.details) {
    const { colorID, colorName, sizeID, sizeName, lastPrice, returnPrice } = line.goodsItem;
    if (!isAmong(goodsItem.colorIDs, colorID) || !isAmong(goodsItem.sizeIDs, sizeID)) {
      style.details.delete(key);
      continue;
    }
    const { stockNum, repFlag, exchanged } = line.goodsItem;
    line.goodsItem = GoodsItem.copy(goodsItem, {
      colorID,
      colorName,
      sizeID,
      sizeName,
      lastPrice,
      returnPrice,
      exchanged,
      stockNum,
      repFlag,
      skuItem: skus.find((sku) => sku.colorId === colorID && sku.sizeId === sizeID),
    });
  }
}
