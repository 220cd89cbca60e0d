import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import type { DistributionBill } from './DistributionBill';
import { DistributionSvc } from './DistributionSvc';

/** Which bills a list shows. */
export const DistributionFlag = { waiting: 1, takenIn: 2 } as const;

/** What the head office has sent. */
export class ChainGoodsStockInStore extends SearchedListStore<DistributionBill> {
  override cellKey = 'distBillId';
  flag?: number = 1;

  constructor(flag?: number) {
    super();
    this.flag = flag;
  }

  get isWaiting() {
    return this.flag !== DistributionFlag.takenIn;
  }

  override formData() {
    const { flag, searchToken } = this;
    return { flag, searchToken };
  }

  executeRequest(params: ListParams) {
    return DistributionSvc.listFromOffice({ jsonParam: params });
  }
}
