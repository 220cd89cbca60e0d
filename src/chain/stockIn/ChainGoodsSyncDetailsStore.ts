import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { DistributionSvc, type SyncedGoods } from './DistributionSvc';

/** The goods that a purchase has added to the shop's own. */
export class ChainGoodsSyncDetailsStore extends ListBaseStore<SyncedGoods> {
  constructor(readonly purBillId: number) {
    super();
  }

  executeRequest(params: ListParams) {
    return DistributionSvc.syncedGoods({ jsonParam: { ...params, purBillId: this.purBillId } });
  }
}
