import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { DistributionBill } from './DistributionBill';
import { DistributionSvc } from './DistributionSvc';

/** Which bills a list shows. */
export const DistributionFlag = { waiting: 1, takenIn: 2 } as const;

/** What the head office has sent. */
export class ChainGoodsStockInStore extends ListBaseStore<DistributionBill> {
  override cellKey = 'distBillId';
  searchToken = '';
  flag?: number = 1;

  constructor(flag?: number) {
    super();
    this.flag = flag;
    makeObservable(this, { searchToken: observable, setSearchToken: action });
  }

  get isWaiting() {
    return this.flag !== DistributionFlag.takenIn;
  }

  setSearchToken(token: string) {
    this.searchToken = token;
  }

  override formData() {
    const { flag, searchToken } = this;
    return { flag, searchToken };
  }

  executeRequest(params: ListParams) {
    return DistributionSvc.listFromOffice({ jsonParam: params });
  }
}
