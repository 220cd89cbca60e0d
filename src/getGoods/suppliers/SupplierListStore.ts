import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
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
export class SupplierListStore extends ListBaseStore<OwnSupplier> {
  searchToken = '';

  constructor() {
    super();
    makeObservable(this, { searchToken: observable, setSearchToken: action });
    this.pageSize = 0;
  }

  setSearchToken(searchToken: string) {
    this.searchToken = searchToken;
  }

  override formData(): ListParams {
    return { searchToken: this.searchToken, wrapper: true, pageSize: 0, fillData: 1 };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.fetchSuppliers(params) as Promise<{ data: { rows: OwnSupplier[] } }>;
  }
}
