import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { StockListStore } from './StockListStore';
import { StockSvc, type WarnedGoods } from './StockSvc';

/** Goods of which there are too few or too many. It begins with the own shop. */
export class GoodsInvWarnStore extends StockListStore<WarnedGoods> {
  constructor() {
    super(String(stores.commonStore.shopId));
  }

  executeRequest(jsonParam: ListParams) {
    return StockSvc.warnings({ jsonParam });
  }
}
