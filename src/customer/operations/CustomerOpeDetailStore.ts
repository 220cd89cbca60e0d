import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { CouponPlanApi } from '../../marketing/coupons/CouponPlanApi';
import { fileAddress } from '../../net/fileAddress';
import { operation, type Rows } from '../../net/operation';
import { type Customer, CustomerApiSvc } from '../CustomerApiSvc';
import { conditionsOf, customerFilterItems } from '../index/partyFilterPanel';
import { type CrowdItem, CustomerType, crowdMethods } from './crowdKinds';
import { type CrowdRule, type RulePiece, rulePieces } from './rulePieces';

const FILTERS = ['staffIds', 'unConsumeDaysGte', 'nonFollowUpDays', 'customerLabel'];

/** The customers of one crowd, and what is done for them. */
export class CustomerOpeDetailStore extends ListBaseStore<Customer> {
  customerNumber = 0;
  customerRecentConvertNum = 0;
  hasMobileNum = 0;
  ruleLines: RulePiece[][] = [];
  searchToken = '';
  /** Whether customers get coupons for their birthdays by themselves. */
  birCouponsStateOpen = false;
  /** Whether customers are greeted on their birthdays. */
  birCatStateOpen = false;
  /** Whether customers hear of coupons that end soon. */
  couponsRemindStateOpen = false;
  readonly filterDataSource = customerFilterItems().filter(({ key }) => FILTERS.includes(key));
  slideFilterParam: Record<string, unknown> = {};

  constructor(public customerItem: CrowdItem) {
    super();
    makeObservable(this, {
      customerItem: observableRef,
      ruleLines: observableRef,
      slideFilterParam: observableRef,
      customerNumber: observable,
      customerRecentConvertNum: observable,
      hasMobileNum: observable,
      searchToken: observable,
      birCatStateOpen: observable,
      couponsRemindStateOpen: observable,
      birCouponsStateOpen: observable,
      updateSlideFilter: action,
      setSearchToken: action,
      rename: action,
    });
  }

  get customerType() {
    return this.customerItem.type;
  }

  get isCustom() {
    return this.customerType === CustomerType.CustomerTypeForCus;
  }

  /** What narrows the crowd: the same for its list, an export and whoever gets coupons. */
  get conditions(): Record<string, unknown> {
    const { searchToken, slideFilterParam } = this;
    return { ...slideFilterParam, ...(searchToken && { searchToken }) };
  }

  override formData() {
    const { customerType, customerItem, slideFilterParam, searchToken } = this;
    return {
      apiKey: crowdMethods[customerType],
      ...(this.isCustom && { id: customerItem.id }),
      ...slideFilterParam,
      jsonParam: searchToken ? { searchToken } : {},
    };
  }

  executeRequest({ apiKey, ...params }: ListParams) {
    return operation<Rows<Customer>>(apiKey)(params);
  }

  /** All whom the list finds, shown or not. */
  async everybody() {
    const { data } = await this.executeRequest({ ...this.formData(), pageNo: 1, pageSize: 0 });
    return data.rows ?? [];
  }

  override dealResponse(response: ListResponse<Customer>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    const { rule = [] } = (response.data ?? {}) as { rule?: CrowdRule[] };
    this.ruleLines = rule.map(rulePieces);
    if (!isRefresh) return;
    this.customerNumber = this.total;
    this.customerRecentConvertNum = this.sumInfo.recentConvertNum ?? 0;
    this.hasMobileNum = this.sumInfo.hasMobileNum ?? 0;
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  updateSlideFilter(values: Record<string, unknown>) {
    this.slideFilterParam = conditionsOf(values);
  }

  rename(title: string) {
    this.customerItem = { ...this.customerItem, title };
  }

  /** Gives the address of a file with everybody in the list. */
  async exportCustomers(): Promise<string> {
    const { apiKey, ...conditions } = this.formData();
    const exportFile = operation<{ val?: string }>(apiKey);
    const { data } = await exportFile({ ...conditions, wrapper: true, expKind: 'expExcel' });
    return fileAddress(data);
  }

  fetchGiveCoupsPlanStatus = async () => {
    const { data } = await CouponPlanApi.fetchGiveCoupsPlan();
    runInAction(() => {
      this.birCouponsStateOpen = data?.birthdayCoupPlan?.flag === 1;
    });
  };

  getBirthdayCatSetting = async () => {
    const isOpen = await AppMarketConfig.ifOpenBirthMsg();
    runInAction(() => {
      this.birCatStateOpen = isOpen;
    });
  };

  getCouponsRemindSetting = async () => {
    const { data } = await CustomerApiSvc.getCouponsRemindSetting();
    runInAction(() => {
      this.couponsRemindStateOpen = data.flag === 1;
    });
  };

  async hasSmsSign() {
    const { data } = await CustomerApiSvc.checkSmsSetting();
    return Boolean(data?.smsSign);
  }

  async switchCouponsRemind() {
    const flag = this.couponsRemindStateOpen ? 0 : 1;
    await CustomerApiSvc.saveCouponsRemindSetting({ jsonParam: { flag } });
    runInAction(() => {
      this.couponsRemindStateOpen = flag === 1;
    });
  }
}
