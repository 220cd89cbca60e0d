import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { operation, type Rows } from '../../net/operation';

/** An upstream of the shop, as one of its suppliers. */
export interface ChainSupplierRow extends Record<string, unknown> {
  id: number;
  name?: string;
}

const list = operation<Rows<ChainSupplierRow>>('vx-rofa-chain-supp-getShopChainSuppList');

const LINKED = 2;

/** Who supplies the shop within its chain. */
export class SelectProviderStore extends ListBaseStore<ChainSupplierRow> {
  searchToken = '';

  override formData(): ListParams {
    const { searchToken } = this;
    return { shopId: stores.commonStore.shopId, ...(searchToken && { searchToken }) };
  }

  executeRequest(params: ListParams) {
    return list(params);
  }
}

/** The wholesalers to whom the shop is linked. */
export class WrSelectProviderStore extends SelectProviderStore {
  override formData(): ListParams {
    return { ...super.formData(), type: LINKED };
  }
}
