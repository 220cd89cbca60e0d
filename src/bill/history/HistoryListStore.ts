import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { DateBounds } from '../../components/filter/dateBounds';
import { ALL_SHOPS, defaultRange, firstShop } from '../../components/filter/firstConditions';
import { daysByNow } from '../../components/filter/quickSpans';
import { confirmedValue, type SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { type LazyOptions, SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { shopOptions } from '../../components/filter/shopOptions';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Toast } from '../../components/popup/Toast';
import { DateUtl } from '../../core/numbers/DateUtl';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { Generals } from '../../core/rights/Generals';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AccountsTypes } from '../AccountsTypes';
import type { SumBarItem } from './BillHistoryFooterBar';
import { filterRequest } from './filter/filterRequest';
import type { HistoryOpening } from './HistoryOpening';
import { isBillNo } from './isBillNo';
import { orderByOf, type SortItem, withSortChosen } from './SortItem';
import type { SearchValue } from './search/SearchValue';

/** In force or cancelled. */
export const EVERY_STATE = '1,-1';

/** The shop whose list it is, and the one at the other end of a transfer. */
const SHOP_FILTERS = ['shopId', 'otherShopId'];

/** What a list reads of its rows, whatever was saved. */
interface ListedRecord {
  id?: number | string;
  ver?: number;
  billNo?: string;
  compId?: number;
  vxCaption?: { compId?: string };
}

/** Whether somebody asked for the bills of one customer or supplier, and this is another's. */
const isOfOther = ({ compId }: ListedRecord, asked: unknown) =>
  Number(asked) > 0 && compId !== undefined && Number(compId) !== Number(asked);

/** Which filters and figures a person is offered. */
const OFFERED: Record<string, () => boolean> = {
  shopId: () => stores.commonStore.enableCheckMultiShopBill,
  suppId: () => stores.commonStore.hasGeneralPermission(Generals.provider),
  brandId: () => stores.commonStore.hasGeneralPermission(Generals.brand),
  wallets: () => Boolean(stores.commonStore.onlinePay.isOpen),
};

const isSameRange = (one: DateBounds, other: DateBounds) =>
  one.start === other.start && one.end === other.end;

export const seesOwnSalesOnly = () =>
  stores.commonStore.roleParams[RoleParamKeys.ONLY_SHOW_OWN_SALES] === '1';

/**
 * A list of what was saved: searched, filtered, put in order and summed up. A kind gives its request,
 * its filters, its rows and its sums.
 */
export abstract class HistoryListStore<
  Shown,
  Row extends ListedRecord = ListedRecord,
> extends ListBaseStore<Row, Shown> {
  /** The filter panel as it was left. */
  readonly panel = new SlideFilterStore();
  /** What the search field shows. */
  searchText = '';
  searchToken = '';
  searchBillNo = '';
  searchCompId?: number = undefined;
  searchSpuId?: number = undefined;
  /** The panel's choice as the server is asked. */
  filterInfo: ListParams = this.waiting ?? {};
  /** What the panel has chosen at first. */
  firstFilter: ListParams = this.waiting ?? {};
  outerInjectDate: DateBounds = this.usualDays;
  /** The opening screen named the days. */
  private hasGivenDays = false;
  /** "-1" for all shops. */
  outerInjectShopId = '';
  /** Conditions of the screen that opened the list; they hold whatever the user chooses. */
  passedFilterParam: ListParams = {};
  /** Everything that one customer bought, whenever it was. */
  isFromBuyRecords = false;
  /** The day from which its days were reckoned. */
  private today = DateUtl.currentDate();
  /** How often rows and sums were asked for: an answer to an earlier question is out of date. */
  private asked = 0;

  constructor(public sortParams: SortItem[]) {
    super();
    makeObservable<HistoryListStore<Shown, Row>, 'followToday'>(this, {
      searchText: observable,
      searchToken: observable,
      searchBillNo: observable,
      searchCompId: observable,
      searchSpuId: observable,
      filterInfo: observableRef,
      firstFilter: observableRef,
      outerInjectDate: observableRef,
      outerInjectShopId: observable,
      passedFilterParam: observableRef,
      isFromBuyRecords: observable,
      sortParams: observableRef,
      filterDataSource: computed,
      sumBarDataSource: computed,
      onSearchChange: action,
      setFilter: action,
      sortUpdate: action,
      setOuterInjectDate: action,
      chooseDays: action,
      openWith: action,
      followToday: action,
      reset: action,
    });
  }

  /** What still waits, where a list begins with that: from whichever day it is. */
  protected get waiting(): ListParams | undefined {
    return undefined;
  }

  /** The days that nobody has to choose: all of them for one customer's records and for what waits. */
  protected get usualDays(): DateBounds {
    return this.isFromBuyRecords || this.waiting ? {} : defaultRange();
  }

  /** All that the panel can offer for this kind. */
  protected abstract get allFilters(): SlideFilterItem[];

  abstract get sumBarDataSource(): SumBarItem[];

  get getLazyOptions(): LazyOptions {
    return {
      accountId: async () =>
        stores.accountsStore.availableAccounts
          .filter(({ chanId }) => chanId !== AccountsTypes.MALL)
          .map(({ id, name }) => ({ key: id, title: name })),
    };
  }

  protected isOffered(key: string): boolean {
    return OFFERED[key]?.() ?? true;
  }

  /** The panel as long as nobody has chosen anything, nor the list begun with something. */
  private get usualFilters(): SlideFilterItem[] {
    return this.allFilters
      .filter(({ key }) => this.isOffered(key))
      .map((item) => {
        if (item.key === 'shape')
          return { ...item, result: this.outerInjectDate } as SlideFilterItem;
        return SHOP_FILTERS.includes(item.key) ? this.shopFilter(item) : item;
      });
  }

  get filterDataSource(): SlideFilterItem[] {
    return this.usualFilters.map((item) => this.withFirst(item));
  }

  /** What is looked for can be of any day. */
  protected get isAnyDay() {
    return Boolean(this.searchBillNo);
  }

  /** The days that it shows, where it has any to choose from. */
  get days(): DateBounds | undefined {
    if (!this.usualFilters.some(({ key }) => key === 'shape')) return undefined;
    if (this.isAnyDay) return {};
    const { proDateGte: start, proDateLte: end } = this.filterInfo;
    return start || end ? { start, end } : this.outerInjectDate;
  }

  /** As in the panel. */
  chooseDays(days: DateBounds) {
    this.followToday();
    this.setFilter(this.panel.choose(this.filterDataSource, 'shape', days));
  }

  /** Shows the days of another list. What still waits is of any day. */
  takeDaysOf(other: HistoryListStore<unknown>) {
    const { days } = other;
    if (!days || !this.days || other.isAnyDay || this.waiting || other.waiting) return;
    if (!isSameRange(days, this.days)) this.chooseDays(days);
  }

  /** The shop that it shows, or all of them, where it has any to choose from. */
  get shop(): string | undefined {
    if (!this.usualFilters.some(({ key }) => key === 'shopId')) return undefined;
    return String(this.filterInfo.shopId ?? this.standardShop);
  }

  /** Shows the shop of another list. */
  takeShopOf({ shop }: HistoryListStore<unknown>) {
    if (!shop || !this.shop || shop === this.shop) return;
    const { result } = shopOptions(shop);
    this.setFilter(this.panel.choose(this.filterDataSource, 'shopId', result));
  }

  /** Rows are left out that the list shows otherwise. */
  get isFiltered() {
    const values = this.usualFilters.map((item) => [item.key, confirmedValue(item)]);
    const usual = filterRequest(Object.fromEntries(values));
    return Object.entries(this.filterInForce).some(
      ([key, value]) => String(value ?? '') !== String(usual[key] ?? ''),
    );
  }

  private get isSearching() {
    return Boolean(this.searchToken || this.searchBillNo || this.searchCompId || this.searchSpuId);
  }

  /** A search looks at all states, unless somebody chose one. */
  private get looksEverywhere() {
    const states = Object.entries(this.waiting ?? {});
    return (
      this.isSearching &&
      states.every(([key, state]) =>
        [this.filterInfo, this.firstFilter].every((filter) => String(filter[key]) === state),
      )
    );
  }

  /** Nobody has asked for more than what waits. */
  get showsWaiting() {
    const states = Object.entries(this.waiting ?? {});
    return (
      states.length > 0 &&
      states.every(([key, state]) => String(this.filterInForce[key]) === String(state))
    );
  }

  /** What is over, too, from whichever day. */
  showAll() {
    const { isFromBuyRecords, passedFilterParam } = this;
    this.openWith({ isFromBuyRecords, passedFilterParam, filter: {} });
    return this.reload();
  }

  private withoutStates(filter: ListParams): ListParams {
    const states = Object.keys(this.waiting ?? {});
    return Object.fromEntries(Object.entries(filter).filter(([key]) => !states.includes(key)));
  }

  /** The conditions of the panel that count now. */
  get filterInForce(): ListParams {
    return this.looksEverywhere ? this.withoutStates(this.filterInfo) : this.filterInfo;
  }

  private withFirst(item: SlideFilterItem): SlideFilterItem {
    const filter = this.looksEverywhere ? this.withoutStates(this.firstFilter) : this.firstFilter;
    const result = item.options?.filter(({ key }) => {
      // Some choices are a field and its value: "isRefund_1".
      const [field, value] = item.key === 'bizType' ? String(key).split('_') : [item.key, key];
      const first = filter[field];
      return first !== undefined && String(first).split(',').includes(String(value));
    });
    return result?.length ? ({ ...item, result } as SlideFilterItem) : item;
  }

  private shopFilter(item: SlideFilterItem): SlideFilterItem {
    return { ...item, ...shopOptions(item.key === 'shopId' ? this.standardShop : ALL_SHOPS) };
  }

  private get standardShop() {
    if (this.outerInjectShopId) return String(this.outerInjectShopId);
    return firstShop();
  }

  /** Undefined for all shops, which only some may see. */
  private get askedShop() {
    const { enableCheckMultiShopBill, shopId } = stores.commonStore;
    if (!enableCheckMultiShopBill) return shopId;
    if (this.searchBillNo) return undefined;
    const asked = String(this.filterInfo.shopId ?? this.standardShop);
    return asked === ALL_SHOPS ? undefined : asked;
  }

  requestParams(): ListParams {
    const { start, end } = this.outerInjectDate;
    const params: ListParams = {
      searchToken: this.searchToken,
      compId: this.searchCompId,
      tenantSpuId: this.searchSpuId,
      proDateGte: start,
      proDateLte: end,
      ...this.filterInForce,
      orderBy: orderByOf(this.sortParams),
      ...this.passedFilterParam,
      shopId: this.askedShop,
    };
    if (!this.searchBillNo) return params;
    // A number stands for one bill, on whatever day, in whatever state and shop it is.
    const { proDateGte: _from, proDateLte: _to, searchToken: _text, ...others } = params;
    // Not every server knows a condition of its own for it.
    return {
      ...others,
      searchToken: this.searchBillNo,
      ...this.billNoCondition(this.searchBillNo),
    };
  }

  protected billNoCondition(billNo: string): ListParams {
    return { billNo };
  }

  override formData(): ListParams {
    return { jsonParam: this.requestParams() };
  }

  /** Asks for one bill, whatever the list is filtered by. Some servers find it by its number only. */
  protected oneBill(id: number | string): ListParams {
    const known = this.rowsByKey.get(String(id));
    return { ids: id, searchToken: known?.billNo, flag: EVERY_STATE };
  }

  override load(isRefresh: boolean, shownPages?: number) {
    if (isRefresh) {
      this.asked += 1;
      this.followToday();
    }
    return super.load(isRefresh, shownPages);
  }

  /** A list may stay open overnight, and some outlive their page. */
  private followToday() {
    const { days = {}, today: then, outerInjectDate: given } = this;
    const today = DateUtl.currentDate();
    const isChosen = 'proDateGte' in this.filterInfo;
    // The panel forgets chosen days when its own ones change.
    if (isChosen && then === today) return;
    this.today = today;
    const usual = this.hasGivenDays ? daysByNow(given, then, today) : this.usualDays;
    if (!isSameRange(usual, given)) this.outerInjectDate = usual;
    if (isChosen) this.chooseDays(daysByNow(days, then, today));
  }

  /** Brings one bill up to date where it stands, and the sums with it. */
  async updateBill(id: number | string) {
    const jsonParam = this.requestParams();
    const { orderBy } = jsonParam;
    const first = { wrapper: true, pageNo: 1, pageSize: 1 };
    this.asked += 1;
    const { asked } = this;
    const [bill, list] = await Promise.all([
      this.executeRequest({ ...first, jsonParam: { orderBy, ...this.oneBill(id) } }),
      this.executeRequest({ ...first, jsonParam }),
    ]);
    runInAction(() => {
      const row = bill.data?.rows?.find((one) => String(one.id) === String(id));
      const known = this.rowsByKey.get(String(id));
      if (row && known && (row.ver ?? 0) >= (known.ver ?? 0)) {
        if (isOfOther(row, jsonParam.compId)) this.giveUp(row);
        else this.rowsByKey.set(String(id), row);
      }
      // Another filter has sums of its own.
      if (
        asked !== this.asked ||
        JSON.stringify(jsonParam) !== JSON.stringify(this.requestParams())
      )
        return;
      this.sumInfo = list.data?.sum ?? {};
      this.total = list.data?.total ?? 0;
    });
  }

  /** A bill that was moved to somebody else no longer stands among those of its former customer. */
  private giveUp({ id, billNo = '', vxCaption }: ListedRecord) {
    this.rowsByKey.delete(String(id));
    Toast.show(t('billMovedAway', { billNo, name: vxCaption?.compId || t('withoutCustomer') }));
  }

  seen(id: number | string): SeenRecord {
    return { id, ver: this.rowsByKey.get(String(id))?.ver };
  }

  /** Takes over what the search bar says; a text that is a whole bill number finds that bill. */
  onSearchChange(value: SearchValue) {
    const { searchToken = '', billNo, customerId, providerId, tenantSpuId } = value;
    this.searchText = value.text ?? searchToken;
    const text = searchToken.trim();
    const isWholeNo = isBillNo(text);
    this.searchToken = isWholeNo ? '' : text;
    this.searchBillNo = (isWholeNo ? text : (billNo ?? '')).toUpperCase();
    this.searchCompId = customerId ?? providerId;
    this.searchSpuId = tenantSpuId;
  }

  setFilter(values: Record<string, unknown>) {
    const asked = this.withState(filterRequest(values));
    const { proDateGte: start, proDateLte: end, ...others } = asked;
    // Who leaves the usual days as they are means those of tomorrow as well.
    this.filterInfo = isSameRange({ start, end }, this.outerInjectDate) ? others : asked;
  }

  /** After a search that looked at all states the list is again as it began, unless one was chosen. */
  private withState(asked: ListParams): ListParams {
    if (!this.looksEverywhere) return asked;
    const isChosen = Object.keys(this.waiting ?? {}).some((key) => key in asked);
    if (!isChosen) return { ...this.waiting, ...asked };
    this.firstFilter = this.withoutStates(this.firstFilter);
    return asked;
  }

  sortUpdate({ key }: Pick<SortItem, 'key'>) {
    this.sortParams = withSortChosen(this.sortParams, key);
  }

  /** Without a range it has the usual days. */
  setOuterInjectDate(range: DateBounds = {}) {
    this.today = DateUtl.currentDate();
    this.hasGivenDays = Object.keys(range).length > 0;
    this.outerInjectDate = this.hasGivenDays ? range : this.usualDays;
  }

  /** Begins as the screen that opened it wishes. */
  openWith({ date, shopId, search, filter, ...opening }: HistoryOpening) {
    this.reset();
    this.onSearchChange({ searchToken: search });
    this.isFromBuyRecords = Boolean(opening.isFromBuyRecords);
    this.passedFilterParam = opening.passedFilterParam ?? {};
    // All that one customer or supplier has to do with stands together.
    const waiting = filter || this.isFromBuyRecords ? undefined : this.waiting;
    // Days that were named for other bills say nothing of what still waits.
    this.setOuterInjectDate(waiting ? undefined : date);
    this.outerInjectShopId = String(shopId ?? '');
    this.firstFilter = filter ?? waiting ?? {};
    this.filterInfo = this.firstFilter;
  }

  /** A new bill is seen, whatever was searched for or left out before. */
  showNewest() {
    const { isFromBuyRecords, passedFilterParam } = this;
    this.openWith({ isFromBuyRecords, passedFilterParam });
    return this.reload();
  }

  /** Forgets rows, search and filters, as for another user. */
  reset() {
    this.rowsByKey.clear();
    this.sumInfo = {};
    this.panel.cleanCache();
    this.onSearchChange({});
    this.firstFilter = this.waiting ?? {};
    this.filterInfo = this.firstFilter;
    this.passedFilterParam = {};
    this.outerInjectShopId = '';
    this.isFromBuyRecords = false;
    this.setOuterInjectDate();
  }
}
