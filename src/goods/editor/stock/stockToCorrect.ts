import { GoodsEditStore } from '../GoodsEditStore';
import type { GoodsInventoryParams } from './GoodsInventoryManagerStore';
import { stockedSpecs } from './stockedSpecs';

/** Opens the shop's stock of a style to be corrected, from where its colours and sizes aren't known. */
export async function stockToCorrect(goodsId: number | string): Promise<GoodsInventoryParams> {
  const goods = new GoodsEditStore({ type: 'check', goodsId });
  await goods.load();
  goods.dispose();
  const { colors, sizes } = stockedSpecs(goods);
  const codesOf = (specs: typeof colors) => specs.map(({ codeValue }) => codeValue).join();
  return {
    tenantSpuId: goodsId,
    type: 'edit',
    colors,
    sizes,
    inventoryList: goods.stock.rows,
    defaultColors: codesOf(colors),
    defaultSizes: codesOf(sizes),
  };
}
