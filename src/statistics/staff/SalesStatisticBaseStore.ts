import { action, computed, makeObservable, observableRef } from 'mobx';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { isListReadSkipped } from '../../components/list/listRead';
import { showError } from '../../components/popup/showError';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import type { RankedPerson } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';

interface RankingCell<Key extends string = string> {
  title: string;
  key: Key;
  /** Names the column in a sort. */
  valueKey?: string;
  /** It can be sorted by. */
  enabled?: boolean;
  shopName?: string;
}

export interface RankingItem {
  /** Its place in the whole ranking. */
  key: string;
  rows: RankingCell[];
}

/** A ranking of the reports: what is ranked at the left, its figures beside it. */
export class SalesStatisticBaseStore extends AnalyseBaseStore<RankedPerson> {
  readonly leftWidth = 110;
  readonly cellItemH = 60;
  /** Only these people are ranked, if any are named. */
  ownerIds: number[] = [];

  constructor() {
    super();
    makeObservable(this, {
      ownerIds: observableRef,
      leftListItems: computed,
      rightListItems: computed,
      setOwnerIds: action,
    });
  }

  get rowKey() {
    return 'id' as const;
  }

  /** The page that was asked for last. */
  get page() {
    return this.pages.pageNo;
  }

  get totalMoney() {
    return Number(this.sum?.totalMoney) || 0;
  }

  get totalNum() {
    return Number(this.sum?.totalNum) || 0;
  }

  get leftListItems() {
    return this.rows.map((row, index) => this.convertLeftListItem(row, String(index)));
  }

  get rightListItems() {
    return this.rows.map((row, index) => this.convertRightListItem(row, String(index)));
  }

  setOwnerIds(ids: number[]) {
    this.ownerIds = ids;
  }

  override getCommonJsonParam() {
    const ownerIds = this.ownerIds.join();
    return { ...super.getCommonJsonParam(), ...(ownerIds && { ownerIds }) };
  }

  /** The first page. */
  load(onSuccess?: (items: RankingItem[]) => void, onFailure?: () => void) {
    return this.read(true, () => onSuccess?.(this.rightListItems), onFailure);
  }

  /** The next page, or the first one when other days or shops were chosen since. */
  override loadMore(onSuccess?: (rows: RankedPerson[]) => void, onFailure?: () => void) {
    return this.read(!this.pages.isCurrent, onSuccess, onFailure);
  }

  convertLeftListItem(row: RankedPerson, key: string) {
    return { key, rank: Number(key) + 1, title: String(row.vxCaption?.compId ?? '') };
  }

  convertRightListItem(_row: RankedPerson, key: string): RankingItem {
    return { key, rows: [] };
  }

  override request(params: ListParams): Promise<ListResponse<RankedPerson>> {
    return StatisticsApi.fetchCustomersBySales({
      ...params,
      orderBy: 'totalMoney desc',
      jsonParam: this.jsonParam,
    });
  }

  /** A page that was dropped for a newer one, or not asked for while another one came, counts as failed. */
  private async read(
    isRefresh: boolean,
    onSuccess?: (rows: RankedPerson[]) => void,
    onFailure?: () => void,
  ) {
    try {
      const response = await this.pages.load(isRefresh);
      if (isListReadSkipped(response)) onFailure?.();
      else onSuccess?.((response as ListResponse<RankedPerson>).data?.rows ?? []);
    } catch (error) {
      showError(error);
      onFailure?.();
    }
  }
}
