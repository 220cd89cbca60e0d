import { makeObservable, observableRef, reaction, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../components/list/ListBaseStore';
import { dropListRead } from '../components/list/listRead';
import { captureSession, sessionName } from '../core/loading/captureSession';
import { loadInBackground } from '../core/loading/loadAgain';
import { NewestRequest } from '../core/loading/NewestRequest';
import { stores } from '../core/stores';
import { track } from '../core/usage/track';
import { CustomerApiSvc, type Party } from './CustomerApiSvc';
import { TargetType } from './TargetType';

/** By what a list of customers or suppliers is asked. */
export interface PartyFilter {
  searchToken?: string;
  [condition: string]: unknown;
}

/** The customers or the suppliers, page by page, for all screens that show them. */
export class PartyList extends ListBaseStore<Party> {
  /** Who was changed since he was read last. */
  private readonly changed = new Set<number | string>();
  private readonly renewals = new NewestRequest();

  /** `filter` is what the server is asked for. */
  constructor(
    readonly type: TargetType,
    public filter: PartyFilter = {},
  ) {
    super();
    makeObservable(this, { filter: observableRef });
  }

  /** Everybody whom these conditions find. */
  find(filter: PartyFilter) {
    runInAction(() => {
      this.filter = filter;
    });
    return this.reload();
  }

  override formData(): ListParams {
    return { ...super.formData(), includeBalance: true, jsonParam: this.filter };
  }

  executeRequest(params: ListParams) {
    return this.type === TargetType.customer
      ? CustomerApiSvc.fetchCustomerList(params)
      : CustomerApiSvc.fetchSupplierList(params);
  }

  /** Who leaves the shop and comes back has started anew: an answer from before is dropped. */
  override async load(isRefresh: boolean, shownPages?: number) {
    if (isRefresh) this.trackQuery();
    const stopWatching = reaction(sessionName, () => this.drop());
    try {
      return await super.load(isRefresh, shownPages);
    } finally {
      stopWatching();
    }
  }

  /** Whatever is under way comes too late. */
  drop() {
    dropListRead(this);
  }

  async loadSum() {
    const { filter, pageSize, wrapper } = this;
    const isSameSession = captureSession();
    const { data } = await this.executeRequest({
      ...this.formData(),
      // Who asks; the list may be that of all shops.
      ...(this.type === TargetType.supplier && {
        shopId: stores.commonStore.shopId,
        ofAllShops: filter.shopId ? undefined : 1,
      }),
      wrapper,
      pageSize,
      pageNo: 1,
      searchList: 0,
    });
    if (!isSameSession() || this.filter !== filter) return;
    runInAction(() => {
      this.sumInfo = data?.sum ?? {};
    });
  }

  /** One of them as he is now, whether or not he is in the list. */
  async fetch(id: number | string): Promise<Party | undefined> {
    const asked = { id, forceNewest: 1 };
    const { data } = await this.executeRequest({
      ...this.formData(),
      pageNo: 1,
      pageSize: 1,
      jsonParam: asked,
    });
    return data?.rows?.[0];
  }

  get(id: number | string) {
    return this.rowsByKey.get(String(id));
  }

  /** A changed party takes the place that he had. */
  put(party: Party) {
    if (!this.get(party.id)) return;
    runInAction(() => this.rowsByKey.set(String(party.id), party));
  }

  async renew(id: number | string) {
    if (!this.get(id)) return;
    this.changed.add(id);
    await loadInBackground(this.readChanged);
  }

  /** The newest reading takes along whom an earlier one hasn't brought. */
  private readonly readChanged = () =>
    this.renewals.run(async (isNewest) => {
      await this.reloadShown();
      // One after the other: after an hour without a line there may be many, and the next sale doesn't wait.
      for (const id of this.changed) {
        const party = isNewest() && this.get(id) ? await this.fetch(id) : undefined;
        if (!isNewest()) return;
        this.changed.delete(id);
        if (party) this.put(party);
      }
    });

  private trackQuery() {
    const { orderBy, orderByDesc, queryByBirth, cardRecFlag } = this.filter;
    const order = { step: '查询列表', orderBy: [orderBy, orderByDesc].join(' ') };
    if (this.type === TargetType.supplier) {
      track('UA_PROVIDER', order);
      return;
    }
    track('UA_CUSTOMER', {
      ...order,
      ...(queryByBirth === 1 && { queryByBirth }),
      ...(cardRecFlag === 1 && { cardRecFlag }),
    });
  }
}
