/*
 * Builds a new style from what the local database holds now and carries over what the bill itself
 * knows of each line. The style passed in isn't changed.
 */
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SkuQuery } from '../../db/SkuQuery';
import { BillDetailItem } from './BillDetailItem';
import { SPUItem } from './SPUItem';

/** Goods without sizes have the size 0 and name none. */
const isAmong = (codes: string, id?: number) =>
  id ? codes.split(',').includes(String(id)) : !codes;

/** The style as the local database has it now, with those lines whose goods still exist. */
export async function rereadStyle(style: SPUItem, getPrice: (goodsItem: GoodsItem) => number) {
  const { spuID } = style.goodsItem;
  const goodsItem = await GoodsSvc.fetchSPUGoodsItemWithID(spuID);
  // Goods that the database doesn't find leave nothing to compare with, so the caller gets the
  // very same object back.
  if (!goodsItem) return style;
  const skus = goodsItem.priceBySku ? await SkuQuery.getSKUItemsWithSPUId(spuID) : [];

  const fresh = new SPUItem(goodsItem, getPrice(goodsItem), style.realPrice);
  fresh.isCollapse = style.isCollapse;
  // Nothing is awaited from here on, so lines that were added during the reads above are carried
  // over too.
  for (const [key, line] of style.details) {
    const { colorID, colorName, sizeID, sizeName, lastPrice, returnPrice } = line.goodsItem;
    if (!isAmong(goodsItem.colorIDs, colorID) || !isAmong(goodsItem.sizeIDs, sizeID)) continue;
    const { stockNum, repFlag } = line.goodsItem;
    const item = GoodsItem.copy(goodsItem, {
      ...{ colorID, colorName, sizeID, sizeName, lastPrice, returnPrice, stockNum, repFlag },
      skuItem: skus.find((sku) => sku.colorId === colorID && sku.sizeId === sizeID),
    });
    // The price is asked for the item with its `skuItem`, so one that belongs to a colour and size
    // can count.
    const copy = BillDetailItem.copy(line, { price: getPrice(item) });
    copy.goodsItem = item;
    fresh.details.set(key, copy);
  }
  return fresh;
}
