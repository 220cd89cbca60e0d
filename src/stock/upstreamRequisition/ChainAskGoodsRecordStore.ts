import { action, makeObservable, observable, observableRef } from 'mobx';
import { FilterConfig } from '../../bill/history/filter/FilterConfig';
import { filterRequest } from '../../bill/history/filter/filterRequest';
import { EVERY_STATE } from '../../bill/history/HistoryListStore';
import { isBillNo } from '../../bill/history/isBillNo';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type UpstreamAsk, upstreamAskApi } from './upstreamAskApi';

const IN_FORCE = 1;

/** What the shop asked of its head office. */
export class ChainAskGoodsRecordStore extends ListBaseStore<UpstreamAsk> {
  /** What the filter panel asks for. */
  filterItems: ListParams = {};
  searchToken = '';

  constructor() {
    super();
    makeObservable(this, {
      filterItems: observableRef,
      searchToken: observable,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    const seesSuppliers = PermissionSvc.hasGeneralPermission(Generals.provider);
    return FilterConfig.upstream_asks().filter(({ key }) => key !== 'suppId' || seesSuppliers);
  }

  /** In force is what the list shows anyway. */
  get slideFilterParams(): ListParams {
    const { flag, ...others } = this.filterItems;
    return flag === undefined || flag === IN_FORCE ? others : this.filterItems;
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  slideFilterChanged(values: Record<string, unknown>) {
    this.filterItems = filterRequest(values);
  }

  override formData(): ListParams {
    const { searchToken, filterItems } = this;
    return {
      jsonParam: {
        flag: IN_FORCE,
        orderBy: 'askDate desc, billNo desc',
        ...filterItems,
        ...(searchToken && { searchToken }),
        ...(isBillNo(searchToken) && { flag: EVERY_STATE }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return upstreamAskApi.ofChain(params);
  }
}

/** The same of the linked wholesaler. */
export class WrAskGoodsRecordStore extends ChainAskGoodsRecordStore {
  override executeRequest(params: ListParams) {
    return upstreamAskApi.ofLink(params);
  }
}
