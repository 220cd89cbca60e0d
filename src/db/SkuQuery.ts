import { isIn } from './isIn';
import type { SqlCondition } from './SqlCondition';
import { selectFrom } from './selectFrom';
import { Sku } from './tables/Sku';

export interface SkuOrder {
  props: keyof Sku;
  order: 'ASC' | 'DESC';
}

export const SkuQuery = {
  /** `where` names the columns under the alias "sku". */
  getSKUItemsWithSPUId(
    tenantSpuId: number | string,
    order?: SkuOrder,
    where?: SqlCondition,
  ): Promise<Sku[]> {
    return selectFrom(Sku, 'sku', {
      conditions: [isIn('sku.tenantSpuId', [Number(tenantSpuId)]), where],
      order: order && order.props in Sku.columns ? { [`sku.${order.props}`]: order.order } : {},
    });
  },

  getSKUItemsWithSPUIds(spuIds: readonly (number | string)[]): Promise<Sku[]> {
    return selectFrom(Sku, 'sku', {
      conditions: [isIn('sku.tenantSpuId', spuIds.map(Number))],
    });
  },
};
