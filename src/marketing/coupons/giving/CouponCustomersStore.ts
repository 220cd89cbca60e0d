import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { SlideFilterStore } from '../../../components/filter/SlideFilterStore';
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { isListReadSkipped } from '../../../components/list/listRead';
import { SearchedListStore } from '../../../components/list/SearchedListStore';
import { Ticked } from '../../../components/list/Ticked';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { conditionsOf } from '../../../customer/index/partyFilterPanel';
import { ALREADY_SAVED } from '../../../net/alreadySaved';
import type { KZError } from '../../../net/KZError';
import { CouponApi } from '../CouponApi';
import type { CouponReceivers } from '../CouponsStore';
import { tellCouponsChanged } from '../tellCouponsChanged';
import { couponCustomerFilters } from './couponCustomerFilters';

export interface CouponCustomer {
  id: number;
  name: string;
  /** Missing for who may not see it. */
  mobile?: string;
  vipId?: number;
  omcFlag?: number;
  /** How many of the coupon he got so far. */
  couponNum: number;
}

const CUSTOMERS = 'vx-mdm-listCustForCouponV2';

/** Who can get a coupon or has had it, and who of them is ticked. */
export class CouponCustomersStore extends SearchedListStore<CouponCustomer> {
  /** 0: those who didn't have it yet, 1: those who had. */
  tabIndex = 0;
  slideFilterParams: ListParams = {};
  notCusNum = 0;
  hasCusNum = 0;
  /** How many each of them gets. */
  grantNum = 1;
  readonly ticked = new Ticked<CouponCustomer>(({ id }) => id);

  /** Coupons are a matter of members with a card. */
  readonly couponsNeedVip = stores.commonStore.businessParams.rofa_coupon_owner_mode !== '1';
  readonly panel = new SlideFilterStore();
  readonly slideFilterDataSource = couponCustomerFilters(this.couponsNeedVip);
  private readonly counts = new NewestRequest();
  private readonly saveKey = new SaveKey(() => `coupon ${this.couponId}`, tellCouponsChanged);

  /** `couponId` is 0 for a coupon that isn't saved yet. */
  constructor(readonly couponId: number) {
    super();
    makeObservable(this, {
      tabIndex: observable,
      slideFilterParams: observableRef,
      notCusNum: observable,
      hasCusNum: observable,
      grantNum: observable,
      selectedCusNum: computed,
      setGrantNum: action,
      takeUp: action,
      slideFilterChanged: action,
      changeTab: action,
    });
  }

  // --- The list

  private query(haveCoupon: number) {
    const searchToken = this.searchToken.trim();
    const cards = this.couponsNeedVip && { haveCard: 1 };
    return { couponId: this.couponId, haveCoupon, searchToken, ...cards };
  }

  override formData(): ListParams {
    const { tabIndex, pageNo, pageSize, slideFilterParams } = this;
    const jsonParam = { ...this.query(tabIndex), pageNo, pageSize, ...slideFilterParams };
    return { jsonParam: { flag: 1, ...jsonParam } };
  }

  executeRequest({ jsonParam }: ListParams) {
    return CouponApi.fetchCustomersForCoupon({ jsonParam });
  }

  override dealResponse(response: ListResponse<CouponCustomer>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    if (this.tabIndex) this.hasCusNum = this.total;
    else this.notCusNum = this.total;
  }

  /** For the title of the other tab, before it is opened. */
  getFirstInHasCusNum() {
    const jsonParam = { flag: 1, ...this.query(1), pageNo: 1, pageSize: 1 };
    return this.counts.apply(CouponApi.fetchCustomersForCoupon({ jsonParam }), ({ data }) => {
      this.hasCusNum = data.total ?? 0;
    });
  }

  slideFilterChanged(values: Record<string, unknown>) {
    this.slideFilterParams = conditionsOf(values);
  }

  changeTab(index: number) {
    this.tabIndex = index;
    this.slideFilterParams = {};
    this.panel.cleanCache();
    this.counts.drop();
    this.ticked.clear();
    this.rowsByKey.clear();
  }

  // --- The choice

  /** As it was made before the application ended. */
  takeUp({ customers, selectAll }: CouponReceivers, grantNum: number) {
    this.grantNum = grantNum;
    for (const customer of customers) this.ticked.toggle(customer as CouponCustomer);
    if (!selectAll) return;
    const { haveCoupon, searchToken, ...query } = selectAll.selectParam?.jsonParam ?? {};
    const { couponId, flag, pageNo, pageSize, ...filters } = query;
    this.tabIndex = haveCoupon;
    this.searchToken = searchToken;
    this.slideFilterParams = filters;
    this.ticked.setAllMatching(true);
    for (const id of String(selectAll.excludeIds || '').split(',')) {
      if (id) this.ticked.toggle({ id: Number(id) } as CouponCustomer);
    }
  }

  setGrantNum(count: number) {
    this.grantNum = count;
  }

  get selectedCusNum() {
    return this.ticked.count(this.dataSource, this.total);
  }

  /** From which the server finds out who is meant. */
  getSelectedAllParams() {
    return {
      selectParam: { apiKey: CUSTOMERS, ...this.formData() },
      selectPath: 'id',
      excludeIds: this.ticked.takenOut.join(),
    };
  }

  /** The choice, for a coupon that is yet to be saved. */
  get receivers(): CouponReceivers {
    return {
      customers: this.ticked.rows,
      count: this.selectedCusNum,
      chooser: this,
      ...(this.ticked.isAllMatching && { selectAll: this.getSelectedAllParams() }),
    };
  }

  /** The choice as it is then: whom the query finds that was typed last may not be counted yet. */
  async countReceivers(): Promise<CouponReceivers> {
    while (this.ticked.isAllMatching && isListReadSkipped(await this.reload()));
    return this.receivers;
  }

  async grantCoupons({ customers, selectAll } = this.receivers, consent?: string) {
    const entry = { couponId: this.couponId, num: this.grantNum };
    const jsonParam = selectAll ? [entry] : customers.map(({ id }) => ({ custId: id, ...entry }));
    try {
      await this.saveKey.save((hashKey) =>
        CouponApi.grantCoupons({
          jsonParam,
          ...(selectAll && { selectAll }),
          hashKey,
          consent,
        }),
      );
    } catch (error) {
      if ((error as KZError).errorCode !== ALREADY_SAVED) throw error;
      // An earlier choice has arrived. Whoever is ticked still would get his coupons twice.
      this.ticked.clear();
      await this.reload();
      throw new Error(t('couponsGivenBefore'));
    }
    this.ticked.clear();
  }
}
