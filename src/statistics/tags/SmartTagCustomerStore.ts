import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { LikelyCustomer } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';

/** Who is likely to buy these goods. */
export class SmartTagCustomerStore extends ListBaseStore<LikelyCustomer> {
  constructor(readonly tenantSpuId: number) {
    super();
  }

  override formData(): ListParams {
    return { tenantSpuId: this.tenantSpuId };
  }

  executeRequest(params: ListParams) {
    return StatisticsApi.fetchLikelyCustomers(params);
  }
}
