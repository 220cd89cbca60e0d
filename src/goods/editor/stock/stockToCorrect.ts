import { withGoods } from '../withGoods';
import type { GoodsInventoryParams } from './GoodsInventoryManagerStore';
import { stockedSpecs } from './stockedSpecs';

/** Opens the shop's stock of a style to be corrected, from where its colours and sizes aren't known. */
export const stockToCorrect = (goodsId: number | string): Promise<GoodsInventoryParams> =>
  withGoods({ type: 'check', goodsId }, (goods) => {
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
  });
