import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { CustomerApiSvc, type Party } from '../../customer/CustomerApiSvc';
import type { BoughtSums } from '../supplierPlatform';

/** One of the shop's own suppliers, with what was bought from him. */
export interface OwnSupplier extends Party, BoughtSums {
  targetUnitId?: number;
  /** His picture. */
  fileId?: string;
  targetSn?: string;
}

/** The shop's own suppliers, all at once. */
export class SupplierListStore extends SearchedListStore<OwnSupplier> {
  constructor() {
    super();
    this.pageSize = 0;
  }

  override formData(): ListParams {
    return { searchToken: this.searchToken, wrapper: true, pageSize: 0, fillData: 1 };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.fetchSuppliers(params) as Promise<{ data: { rows: OwnSupplier[] } }>;
  }
}
