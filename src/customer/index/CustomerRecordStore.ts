import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { stopping } from '../../bill/refund/withConsent';
import type { FilterBarModel, FilterOption } from '../../components/filter/FilterBarModel';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { wordsIn } from '../../core/texts/searchable';
import { asyncTaskNotifier } from '../../message/asyncTaskNotifier';
import { arrearsTitle } from '../arrearsTitle';
import { type Customer, CustomerApiSvc } from '../CustomerApiSvc';
import { seesPartyMoney } from '../seesPartyMoney';
import { TargetType } from '../TargetType';
import {
  barItem,
  type PartyStart,
  rankItem,
  rankOptions,
  selectedOption,
  smartItem,
} from './partyFilterBar';
import { conditionsOf, customerFilterItems } from './partyFilterPanel';

const ALL = '-1';
/** Changes a property of many. */
export const PROPERTIES = 'CustomerBatchEditPropsScreen';
const JOBS = ['batchEnableCust', 'batchDisableCust', 'batchUpdateCustProp'];

type Query = Record<string, unknown>;

/** The customers as their page lists them, and those who are ticked for a change of many. */
export class CustomerRecordStore extends ListBaseStore<Customer> {
  searchToken = '';
  slideFilterParam: Query = {};
  isBatchEditing = false;
  readonly ticked = new Ticked<Customer>(({ id }) => id);
  bar: FilterBarModel[];
  /** The panel beside the list; it outlives a look at the suppliers, as its conditions do. */
  readonly panel = new SlideFilterStore();
  readonly panelItems = customerFilterItems();

  constructor(
    private readonly injectCustRank: string | number = ALL,
    private readonly start?: PartyStart,
  ) {
    super();
    makeObservable(this, {
      searchToken: observable,
      slideFilterParam: observableRef,
      isBatchEditing: observable,
      bar: observableRef,
      sumBarItems: computed,
      updateSearchToken: action,
      updateSlideFilter: action,
      setBatchEditing: action,
      takeRanks: action,
    });
    this.bar = this.firstBar();
  }

  // --- What is asked ----------------------------------------------------------------------------

  /** The choices above the list; ranks come from the device's own tables. */
  async loadBar() {
    this.takeRanks(await rankOptions());
  }

  /** Whatever was chosen meanwhile stays. */
  takeRanks(options: FilterOption[]) {
    const { currentSelectedKey } = this.bar.find(({ key }) => key === 'rank') as FilterBarModel;
    const rank = rankItem(options, currentSelectedKey);
    this.bar = this.bar.map((item) => (item.key === 'rank' ? rank : item));
  }

  private firstBar() {
    const { clientSearchDiffbyShop, shops } = stores.commonStore;
    const all = (displayName: string) => ({ key: ALL, displayName });
    const rank = rankItem([], this.injectCustRank);
    const shopOptions = (shops ?? []).map(({ id, name }) => ({ key: id, displayName: name }));
    const shop = barItem('shopId', t('allShops'), [all(t('allShops')), ...shopOptions]);
    return [smartItem('smart', true, this.start), rank, ...(clientSearchDiffbyShop ? [] : [shop])];
  }

  updateSearchToken(text: string) {
    this.searchToken = text;
  }

  updateSlideFilter(values: Query) {
    this.slideFilterParam = conditionsOf(values);
  }

  /** Later ones win over earlier ones. */
  override formData(): ListParams {
    const chosen = (key: string) => {
      const item = this.bar.find((one) => one.key === key);
      const value = item?.currentSelectedKey ?? ALL;
      return String(value) === ALL ? undefined : value;
    };
    const smart = this.bar.find(({ key }) => key === 'smart');
    const rank = chosen('rank');
    const { clientSearchDiffbyShop, shopId } = stores.commonStore;
    const searchToken = wordsIn(this.searchToken).join(' ');
    const asked = clientSearchDiffbyShop ? shopId : chosen('shopId');
    return {
      jsonParam: {
        flag: 1,
        ...this.slideFilterParam,
        ...(smart && selectedOption(smart)?.rule),
        ...(asked && { shopId: asked }),
        // The first level is 0.
        ...(rank !== undefined && { rank }),
        ...(searchToken && { searchToken }),
      },
    };
  }

  /** Whoever looks for birthdays reads when they are. */
  get showsBirthdays() {
    const { nextBirthdayGte, nextBirthdayLte } = this.formData().jsonParam ?? {};
    return Boolean(nextBirthdayGte || nextBirthdayLte);
  }

  private get shownQuery(): Query {
    return this.shownConditions.jsonParam ?? {};
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.fetchCustomerList(params);
  }

  /** Follows what happens elsewhere; gives what ends it. */
  addObs() {
    const reload = () => {
      this.reloadShown().catch(() => undefined);
    };
    const events = [EventTypes.SYNC_CUSTOMER, EventTypes.CHANGE_VIP_BIND];
    for (const event of events) EventBus.on(event, reload);
    const stop = [
      onMoneyMoved(reload),
      ...JOBS.map((jobType) => asyncTaskNotifier.on(jobType, reload)),
    ];
    return () => {
      for (const event of events) EventBus.off(event, reload);
      for (const end of stop) end();
    };
  }

  // --- Many at once -----------------------------------------------------------------------------

  /** How many a batch changes: those who are ticked, or else everybody whom the list found. */
  get batchCount() {
    return this.ticked.size || this.total;
  }

  /** What can be done to those on the screen. */
  get batchItems(): { key: string; title: TextKey }[] {
    if (this.shownQuery.flag === 0) return [{ key: 'enableCust', title: 'enableCust' }];
    return [
      { key: 'batchEditProps', title: 'batchChangeProps' },
      { key: 'disableCust', title: 'disableCust' },
    ];
  }

  setBatchEditing(isOn: boolean) {
    this.isBatchEditing = isOn;
    if (!isOn) this.ticked.clear();
  }

  /** Whom a batch is about, as the server is told. */
  get batchTarget() {
    if (!this.ticked.size) return { queryParam: this.shownQuery };
    return { ids: this.ticked.keys.join() };
  }

  async batchChangeCustEnableState(enable: boolean) {
    const change = enable
      ? CustomerApiSvc.enableCustomers
      : stopping(CustomerApiSvc.disableCustomers);
    // Done twice, it comes to the same; under the key of a lost answer its opposite would do nothing.
    await change({ ...this.batchTarget, hashKey: newHashKey() });
    this.ticked.clear();
  }

  changeCustEnableState({ id, flag }: Customer) {
    const change =
      flag === 1 ? stopping(CustomerApiSvc.disableCustomer) : CustomerApiSvc.enableCustomer;
    return change({ id });
  }

  // --- Sums -------------------------------------------------------------------------------------

  get sumBarItems() {
    const { count = 0, balance = 0, arrears = 0, score = 0 } = this.sumInfo;
    const { useScore, useChainScore } = stores.commonStore;
    const maySum = PermissionSvc.hasPermission(Features.customer.balanceSum);
    const seesMoney = seesPartyMoney(TargetType.customer);
    const shown = (isVisible: boolean, value: number | string) => (isVisible ? value : HIDDEN);
    return [
      { key: 'count', title: t('customerCount'), value: shown(maySum, count) },
      { key: 'balance', title: t('balance'), value: shown(seesMoney, moneyText(balance)) },
      {
        key: 'arrears',
        title: arrearsTitle(this.sumInfo),
        value: shown(seesMoney, moneyText(arrears)),
      },
      ...(useScore && !useChainScore
        ? [{ key: 'score', title: t('score'), value: shown(maySum, score) }]
        : []),
    ];
  }
}
