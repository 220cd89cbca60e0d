import { action, makeObservable, observable } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { fileAddress } from '../../net/fileAddress';
import { CheckApi } from './CheckApi';

/** Every good of the plan, what is off, or what nobody has counted. */
export type LoadType = 'all' | 'diff' | 'unCheck';

export interface CheckedSku {
  colorId: number;
  sizeId: number;
  isCounted: number;
  commitNum: number;
  stockNum?: number;
  diffNum?: number;
  vxCaption?: Record<string, string>;
}

export interface CheckedStyle {
  tenantSpuId: number;
  dresCode: string;
  dresName: string;
  docId: string;
  commitNum: number;
  stockNum?: number;
  diffNum?: number;
  details: CheckedSku[];
}

/** What a plan comes to, style by style. */
export class CheckPlanPLStore extends ListBaseStore<CheckedStyle> {
  override cellKey = 'tenantSpuId';
  loadType: LoadType = 'all';
  /** The styles whose colours and sizes are listed. */
  readonly open = observable.set<number>();

  constructor(readonly planId: number) {
    super();
    makeObservable(this, { loadType: observable, setLoadType: action, toggle: action });
  }

  setLoadType(loadType: LoadType) {
    this.loadType = loadType;
  }

  toggle(id: number) {
    if (!this.open.delete(id)) this.open.add(id);
  }

  /** What is too much, what is missing and, as long as somebody counts, what nobody has counted yet. */
  get differences() {
    const { profitNum, profitMoney, lossNum, lossMoney, unCheckNum, unCheckMoney } = this.sumInfo;
    return [
      { title: 'profitNum' as const, num: profitNum, money: profitMoney },
      { title: 'lossNum' as const, num: lossNum, money: lossMoney },
      ...(unCheckNum
        ? [{ title: 'notCounted' as const, num: unCheckNum, money: unCheckMoney }]
        : []),
    ];
  }

  private get conditions() {
    return { planId: this.planId, loadType: this.loadType };
  }

  override formData(): ListParams {
    return { jsonParam: this.conditions };
  }

  executeRequest(params: ListParams): Promise<ListResponse<CheckedStyle>> {
    return CheckApi.fetchCheckPlanPL(params);
  }

  /** The address of the list as a file. */
  async exportList() {
    const { data } = await CheckApi.exportBillForSkuListByPlanId({ jsonParam: this.conditions });
    return fileAddress(data);
  }
}
