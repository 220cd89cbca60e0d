import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SkuQuery } from '../../db/SkuQuery';
import type { LoadedLine } from './LoadedBill';

/** The goods of saved lines, in their order, with the prices of colours and sizes that have own ones. */
export async function loadSavedGoods(details: readonly LoadedLine[]): Promise<GoodsItem[]> {
  const items = await GoodsSvc.batchFetchGoodsItem(details as never);
  const priced = items.filter((item) => item.priceBySku).map((item) => item.spuID);
  const skus = priced.length ? await SkuQuery.getSKUItemsWithSPUIds([...new Set(priced)]) : [];
  return items.map((item, index) => {
    const { spuID, colorID, sizeID } = item;
    return GoodsItem.copy(item, {
      skuItem: skus.find(
        (sku) => sku.tenantSpuId === spuID && sku.colorId === colorID && sku.sizeId === sizeID,
      ),
      providerName: details[index].providerName ?? item.providerName,
    });
  });
}
