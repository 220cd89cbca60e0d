import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type MerchantRow, merchantApi } from './merchantApi';

/** All merchants of the unit. */
export class PaymentMerchantStore extends ListBaseStore<MerchantRow> {
  override pageSize = 0;

  executeRequest(params: ListParams) {
    return merchantApi.list(params);
  }
}
