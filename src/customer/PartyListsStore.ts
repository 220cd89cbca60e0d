import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { beginListRead, isListReadSkipped } from '../components/list/listRead';
import { showError } from '../components/popup/showError';
import type { Json } from '../core/Json';
import { captureSession } from '../core/loading/captureSession';
import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { track } from '../core/usage/track';
import { CustomerApiSvc, type Party } from './CustomerApiSvc';
import { createCustomerRefreshRequest } from './createCustomerRefreshRequest';
import { TargetType } from './TargetType';

declare module '../core/stores' {
  interface Stores {
    partyLists: PartyListsStore;
  }
}

type Id = number | string;
type Filter = Record<string, Json>;

export interface SumBarItem {
  key: string;
  title: string;
  value: number | string;
  unit?: string;
}

const PAGE_SIZE = 20;
const HIDDEN = '***';

const requests = {
  customer: (params: Json) => CustomerApiSvc.fetchCustomerList(params),
  supplier: (params: Json) => CustomerApiSvc.fetchSupplierList(params),
};

/** The customers or the suppliers, as far as they were loaded. */
class PartyList {
  rows = observable.map<string, Party>({}, { deep: false });
  sum?: Json = undefined;
  /** What the server is asked for. */
  filter: Filter = {};
  /** The last page that was loaded. */
  page = 0;
  total = 0;
  isNoMore = false;
  /** By what the rows on show were asked; nothing while nobody knows them. */
  asked?: string = undefined;
  /** Parties that were opened from elsewhere. */
  cache: Record<string, Party> = {};

  constructor() {
    makeAutoObservable(this, {
      rows: false,
      sum: observableRef,
      filter: observableRef,
      cache: observableRef,
    });
  }

  addPage(rows: Party[], page: number, pages = 1) {
    if (page === pages) this.rows.clear();
    for (const row of rows) this.rows.set(String(row.id), row);
    this.page = page;
    this.isNoMore = rows.length < PAGE_SIZE * pages;
  }

  /** Rows and sums of other conditions go when theirs can't be read. */
  fail(asked: string) {
    if (asked === this.asked) return;
    this.rows.clear();
    Object.assign(this, { asked: undefined, sum: undefined, page: 0, isNoMore: false });
  }
}

const newLists = () => ({ customer: new PartyList(), supplier: new PartyList() });

/** The lists of customers and suppliers, which all screens share. */
export class PartyListsStore {
  targetType: TargetType = TargetType.customer;

  visitorList: Json[] = [];
  visitorPage = 0;
  visitorNoMore = false;
  visitorTotal = 0;
  /** The customer to whom a visitor will be linked. */
  selectedItem?: Party = undefined;

  private lists = newLists();

  constructor() {
    makeAutoObservable<PartyListsStore, 'lists'>(this, {
      lists: observableRef,
      visitorList: observableRef,
      selectedItem: observableRef,
      currentRows: false,
      partyOf: false,
    });
  }

  // --- What was loaded -------------------------------------------------------------------------

  get customersById() {
    return this.lists.customer.rows;
  }

  get suppliersById() {
    return this.lists.supplier.rows;
  }

  get customers() {
    return [...this.customersById.values()];
  }

  get suppliers() {
    return [...this.suppliersById.values()];
  }

  get customerSum() {
    return this.lists.customer.sum;
  }

  get supplierSum() {
    return this.lists.supplier.sum;
  }

  get customerFilterParam() {
    return this.lists.customer.filter;
  }

  get supplierFilterParam() {
    return this.lists.supplier.filter;
  }

  /** What was asked for last couldn't be read, which doesn't mean that there is nobody. */
  isUnread(type: TargetType) {
    return this.lists[type].asked === undefined;
  }

  get customerPage() {
    return this.lists.customer.page;
  }

  get supplierPage() {
    return this.lists.supplier.page;
  }

  get customerNoMore() {
    return this.lists.customer.isNoMore;
  }

  get supplierNoMore() {
    return this.lists.supplier.isNoMore;
  }

  get cacheCustData() {
    return this.lists.customer.cache;
  }

  set cacheCustData(cache) {
    this.lists.customer.cache = cache;
  }

  get cachedSupplierData() {
    return this.lists.supplier.cache;
  }

  set cachedSupplierData(cache) {
    this.lists.supplier.cache = cache;
  }

  get visitors() {
    return this.visitorList.slice();
  }

  currentRows() {
    return this.lists[this.targetType].rows;
  }

  /** A party of the current kind, if he was loaded. */
  partyOf(id: Id): Party | undefined {
    const { rows, cache } = this.lists[this.targetType];
    return rows.get(String(id)) ?? cache[id];
  }

  get customerSumBarDataSource(): SumBarItem[] {
    const { balance = 0, arrears = 0, score = 0, count = 0 } = this.customerSum ?? {};
    const { curMoneyUnit: unit, useScore } = stores.commonStore;
    const isVisible = PermissionSvc.hasPermission(Features.customer.balanceSum);
    const seesMoney = isVisible && PermissionSvc.hasGeneralPermission(Generals.customerBalance);
    const shown = (value: number) => (isVisible ? value : HIDDEN);
    const money = (value: number) => (seesMoney ? value : HIDDEN);
    return [
      { key: 'balance', title: t('spareMoney'), value: money(balance), unit },
      { key: 'arrears', title: t('owe'), value: money(arrears), unit },
      ...(useScore ? [{ key: 'score', title: t('score'), value: shown(score) }] : []),
      { key: 'count', title: t('cusAllNum'), value: count, unit: t('person') },
    ];
  }

  get supplierSumBarDataSource(): SumBarItem[] {
    const { balance = 0, arrears = 0 } = this.supplierSum ?? {};
    const { curMoneyUnit: unit } = stores.commonStore;
    const isVisible = PermissionSvc.hasGeneralPermission(Generals.providerBalance);
    const shown = (value: number) => (isVisible ? value : HIDDEN);
    return [
      { key: 'balance', title: t('spareMoney'), value: shown(balance), unit },
      { key: 'arrears', title: t('owe'), value: shown(arrears), unit },
    ];
  }

  // --- Lists -----------------------------------------------------------------------------------

  setTargetType(type: TargetType) {
    this.targetType = type;
  }

  /** The whole filter of the current kind, for all later loads. */
  addFilterParam(filter: Filter) {
    this.lists[this.targetType].filter = filter;
  }

  /** The first page of customers. A ticket joins the load under which it was made. */
  async loadCustomers(ticket?: object) {
    await this.loadPage(TargetType.customer, { isFirst: true, ticket });
  }

  /** The first page of suppliers; the filter is kept for later loads, unless it replaces theirs once. */
  async loadSuppliers(filter?: Filter, replace = false, ticket?: object) {
    if (!replace) this.mergeSupplierFilter(filter);
    await this.loadPage(TargetType.supplier, {
      isFirst: true,
      ticket,
      filter: replace ? filter : undefined,
    });
  }

  /** The next page of the current kind. */
  async loadMore() {
    await this.loadPage(this.targetType, { isFirst: false });
  }

  async loadCustomersSumData() {
    await this.loadSum(TargetType.customer);
  }

  async loadSuppliersSumData(filter?: Filter) {
    this.mergeSupplierFilter(filter);
    await this.loadSum(TargetType.supplier);
  }

  // --- Single parties --------------------------------------------------------------------------

  /** Brings the list up to date after a party in it was changed. */
  async renewParty(id: Id, type: TargetType) {
    if (!this.lists[type].rows.has(String(id))) return;
    const request = createCustomerRefreshRequest(this, type);
    if (!request) return;
    try {
      await this.loadPage(type, { isFirst: true, ticket: request.ticket });
      if (!request.isCurrent()) return;
      const party = await this.fetchParty(type, id);
      if (party && request.isCurrent()) this.putParty(type, party);
    } catch (error) {
      if (request.isCurrent()) throw error;
    } finally {
      request.release();
    }
  }

  /** Brings the money of a party of the current kind up to date, wherever he is shown. */
  async renewMoney(id: Id) {
    const type = this.targetType;
    const isSameSession = captureSession();
    const party = await this.fetchParty(type, id);
    if (party && isSameSession()) this.putParty(type, party);
  }

  putParty(type: TargetType, party: Party) {
    const list = this.lists[type];
    const key = String(party.id);
    if (list.rows.has(key)) list.rows.set(key, this.dealCustomersData(party));
    else list.cache = { ...list.cache, [key]: party };
  }

  /** Makes a customer known who needn't be in the list. */
  async loadCustomer(id: Id) {
    await this.loadIntoCache(TargetType.customer, id);
  }

  async loadSupplier(id: Id) {
    await this.loadIntoCache(TargetType.supplier, id);
  }

  // --- Visitors: people with the shop's card who aren't customers yet --------------------------

  /** Chooses the customer for a visitor; the chosen one again chooses nobody. */
  selectCustomer(id: Id) {
    const { rows } = this.lists.customer;
    const former = this.selectedItem;
    const next = String(former?.id) === String(id) ? undefined : rows.get(String(id));
    this.selectedItem = next;
    for (const party of [former, next]) {
      const row = party && rows.get(String(party.id));
      if (row) rows.set(String(row.id), this.dealCustomersData(row));
    }
  }

  async loadCardVisitors(more = false) {
    const page = more ? this.visitorPage + 1 : 1;
    const read = beginListRead(this, !more);
    if (!read) return;
    const isSameSession = captureSession();
    try {
      const answer = await read.settle(
        CustomerApiSvc.loadVisitorList({ jsonParam: { wrapper: true }, pageNo: page }),
      );
      if (isListReadSkipped(answer) || !isSameSession()) return;
      const { code, data } = answer as Json;
      if (code !== 0 || !data) return;
      const rows: Json[] = data.rows ?? [];
      runInAction(() => {
        this.visitorList = more ? [...this.visitorList, ...rows] : rows;
        this.visitorPage = page;
        this.visitorNoMore = rows.length < PAGE_SIZE;
        this.visitorTotal = data.total;
      });
    } finally {
      read.end();
    }
  }

  async linkVisitor(id: Id) {
    const customer = this.selectedItem;
    await CustomerApiSvc.relevanceVisitor({ id, localCustId: customer?.id });
    // The next visitor must not be linked to the same customer by oversight.
    if (customer && customer.id === this.selectedItem?.id) this.selectCustomer(customer.id);
  }

  async createCustomerByVisitor(id: Id) {
    await CustomerApiSvc.createCustomerByVisitor({ id });
  }

  /** Nothing of the former user or shop remains. */
  endSession() {
    this.targetType = TargetType.customer;
    this.lists = newLists();
    this.visitorList = [];
    this.visitorPage = 0;
    this.visitorNoMore = false;
    this.visitorTotal = 0;
    this.selectedItem = undefined;
  }

  /** Marks the chosen customer, also in a row that has just been loaded. */
  private dealCustomersData(party: Party): Party {
    return { ...party, checked: party.id === this.selectedItem?.id };
  }

  private mergeSupplierFilter(filter?: Filter) {
    const { supplier } = this.lists;
    if (filter) supplier.filter = { ...supplier.filter, ...filter };
  }

  /** Loads a page and shows its failure. The newest first page wins over whatever is under way. */
  private async loadPage(
    type: TargetType,
    options: { isFirst: boolean; filter?: Filter; ticket?: object },
  ) {
    const { isFirst, ticket } = options;
    const list = this.lists[type];
    const { filter } = list;
    const request = createCustomerRefreshRequest(this, type, ticket);
    if (!request) return;
    const read = beginListRead(list, isFirst);
    if (!read) {
      request.release();
      return;
    }
    const isWanted = () =>
      request.isCurrent() &&
      this.lists[type] === list &&
      (isFirst || (list.filter === filter && this.targetType === type));
    if (isFirst) trackQuery(type, filter);
    const jsonParam = options.filter ?? filter;
    const ask = (page: object) => read.settle(requests[type]({ ...page, jsonParam }));
    try {
      const pageNo = isFirst ? 1 : list.page + 1;
      let answer = await ask(listParams(pageNo));
      if (isListReadSkipped(answer)) return;
      const total = Number((answer as Json).data?.total ?? 0);
      // Others have added or removed some since: a page by its number would leave people out.
      const pages = isFirst || total === list.total ? 1 : pageNo;
      if (pages > 1) answer = await ask({ ...listParams(1), pageSize: PAGE_SIZE * pages });
      if (isListReadSkipped(answer) || !isWanted()) return;
      const { rows = [], sum } = (answer as Json).data ?? {};
      runInAction(() => {
        const isCustomer = type === TargetType.customer;
        list.addPage(isCustomer ? rows.map(this.dealCustomersData, this) : rows, pageNo, pages);
        list.total = total;
        if (isFirst) Object.assign(list, { sum, asked: JSON.stringify(jsonParam) });
      });
    } catch (error) {
      if (!isWanted()) return;
      if (isFirst) runInAction(() => list.fail(JSON.stringify(jsonParam)));
      showError(error);
    } finally {
      read.end();
      request.release();
    }
  }

  private async loadSum(type: TargetType, params: Json = {}) {
    const list = this.lists[type];
    const { filter } = list;
    const request = createCustomerRefreshRequest(this, type);
    if (!request) return;
    const isWanted = () =>
      request.isCurrent() && this.lists[type] === list && list.filter === filter;
    try {
      const asked = { ...listParams(1), ...params, jsonParam: filter, searchList: 0 };
      const { data } = await requests[type](asked);
      if (!isWanted()) return;
      runInAction(() => {
        list.sum = data?.sum;
      });
    } catch (error) {
      if (isWanted()) showError(error);
    } finally {
      request.release();
    }
  }

  private async fetchParty(type: TargetType, id: Id): Promise<Party | undefined> {
    const { data } = await requests[type]({
      ...listParams(1),
      pageSize: 1,
      jsonParam: { id, forceNewest: 1 },
    });
    return data?.rows?.[0];
  }

  private async loadIntoCache(type: TargetType, id: Id) {
    const isSameSession = captureSession();
    const party = await this.fetchParty(type, id);
    if (!party || !isSameSession()) return;
    runInAction(() => {
      const list = this.lists[type];
      list.cache = { ...list.cache, [party.id]: party };
    });
  }
}

function listParams(pageNo: number) {
  return { wrapper: true, pageSize: PAGE_SIZE, pageNo, includeBalance: true };
}

function trackQuery(type: TargetType, filter: Filter) {
  const { orderBy, orderByDesc, queryByBirth, cardRecFlag } = filter;
  const order = { step: '查询列表', orderBy: [orderBy, orderByDesc].join(' ') };
  if (type === TargetType.supplier) {
    track('UA_PROVIDER', order);
    return;
  }
  track('UA_CUSTOMER', {
    ...order,
    ...(queryByBirth === 1 && { queryByBirth }),
    ...(cardRecFlag === 1 && { cardRecFlag }),
  });
}
