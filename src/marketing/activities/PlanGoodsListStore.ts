import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { GoodsApi } from '../../goods/GoodsApi';
import type { GoodsRow } from '../../goods/GoodsRow';
import { operation, type Rows } from '../../net/operation';

const findPlanGoods = operation<Rows<GoodsRow>>('vx-mkt-findDimSpuByEventPlanId');

/** The goods of an activity or a coupon, or those with given ids. */
export class PlanGoodsListStore extends ListBaseStore<GoodsRow> {
  constructor(
    readonly spuIds: readonly number[] = [],
    readonly planId?: number,
  ) {
    super();
  }

  override formData(): ListParams {
    return { jsonParam: { planId: this.planId } };
  }

  async executeRequest(params: ListParams) {
    if (this.planId !== undefined) return findPlanGoods(params);
    // Without any id the server would list all goods.
    if (!this.spuIds.length) return { data: { rows: [], total: 0 } };
    const jsonParam = { tenantSpuIds: this.spuIds.join() };
    return GoodsApi.loadGoods({ wrapper: true, pageSize: 0, jsonParam });
  }
}
