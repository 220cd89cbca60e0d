import { action, computed, makeObservable, observable } from 'mobx';
import type { AddedLine } from '../../bill/goodsPicker/kit/BillStoreContext';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import type { AskGoodsEditStore } from './AskGoodsEditStore';
import { type Proposal, replenishmentApi } from './replenishmentApi';

const genKey = ({ tenantSpuId, colorId, sizeId }: Proposal) =>
  [tenantSpuId, colorId, sizeId].join('_');

/** What the server proposes to ask of the bill's upstream. */
export class AskGoodsSuggestStore extends ListBaseStore<Proposal> {
  searchToken = '';
  /** The numbers that somebody typed; all others are those proposed last. */
  readonly askNums = observable.map<string, number>();
  readonly ticked = new Ticked<Proposal>(genKey);

  constructor(readonly editStore: AskGoodsEditStore) {
    super();
    makeObservable(this, {
      searchToken: observable,
      selDataSource: computed,
      setSearchToken: action,
      updateAskNum: action,
    });
  }

  protected override rowKey(row: Proposal) {
    return genKey(row);
  }

  override formData(): ListParams {
    const { editStore, searchToken } = this;
    return { suppId: editStore.provider?.id, ...(searchToken && { searchToken }) };
  }

  executeRequest(params: ListParams) {
    return replenishmentApi.proposals(params);
  }

  override dealResponse(response: ListResponse<Proposal>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    for (const row of response.data?.rows ?? []) this.ticked.renew(row);
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  numOf(row: Proposal) {
    return this.askNums.get(genKey(row)) ?? row.proposalNum;
  }

  /** Who types a number wants it. */
  updateAskNum(row: Proposal, num: number) {
    this.askNums.set(genKey(row), num);
    this.ticked.type(row, num);
  }

  /** The ticked ones among those on show. */
  get selDataSource() {
    return this.dataSource.filter((row) => this.ticked.has(row));
  }

  /** The lines for the bill, also those that an earlier search had found. */
  getDetails(): AddedLine[] {
    return this.ticked.rows.flatMap((row) => {
      const num = this.numOf(row);
      const { tenantSpuId, colorId, sizeId } = row;
      const sku = { spuId: String(tenantSpuId), colorId: String(colorId), sizeId: String(sizeId) };
      return num > 0 ? { ...sku, num } : [];
    });
  }

  /** Typed numbers stay. */
  clear() {
    this.ticked.clear();
  }
}
