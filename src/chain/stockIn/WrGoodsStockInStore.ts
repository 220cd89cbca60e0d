import type { ListParams } from '../../components/list/ListBaseStore';
import { ChainGoodsStockInStore } from './ChainGoodsStockInStore';
import { DistributionSvc } from './DistributionSvc';

/** What the linked wholesaler has sent. */
export class WrGoodsStockInStore extends ChainGoodsStockInStore {
  override executeRequest(params: ListParams) {
    return DistributionSvc.listFromLink({ jsonParam: params });
  }
}
