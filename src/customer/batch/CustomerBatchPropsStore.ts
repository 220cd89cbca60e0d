import { makeAutoObservable, observable, runInAction } from 'mobx';
import { round } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { discountFault } from '../discountFault';
import { isDiscountGoverned } from '../isDiscountGoverned';

export interface BatchTarget {
  /** Those who were ticked, joined by ","; otherwise all whom the list shows are meant. */
  ids?: string;
  queryParam?: object;
  totalCustNum: number;
}

export type BatchProp = 'rank' | 'discount' | 'priceType' | 'staffIds';

interface Entry {
  showVal: string;
  value: number | string;
}

/** Properties that many customers get at once. */
export class CustomerBatchPropsStore {
  readonly serPropsData = observable.map<BatchProp, Entry>({}, { deep: false });

  constructor(readonly target: BatchTarget) {
    makeAutoObservable(this, { serPropsData: false, target: false });
  }

  get enableEditDiscount() {
    return !isDiscountGoverned();
  }

  get enableEditRank() {
    const isFree = String(stores.commonStore.discountMode) === '0';
    return isFree && PermissionSvc.hasPermission(Features.customer.editCustomerRank);
  }

  /** How many customers change. */
  get count() {
    const { ids, totalCustNum } = this.target;
    return ids ? ids.split(',').length : totalCustNum;
  }

  set(key: BatchProp, showVal: string, value: number | string) {
    this.serPropsData.set(key, { showVal, value });
  }

  /** Why a discount can't be taken. */
  discountFault(text: string) {
    return NumberUtl.isNumber(text) ? discountFault(text) : undefined;
  }

  /** Percent on the screen, a fraction for the server. */
  setDiscount(text: string) {
    if (NumberUtl.isNumber(text)) this.set('discount', text, round(Number(text) / 100, 4));
    else this.serPropsData.delete('discount');
  }

  async save() {
    if (!this.serPropsData.size) throw new Error(t('chooseWhatToChange'));
    const entries = [...this.serPropsData].map(([key, { value }]) => [key, value]);
    const { ids, queryParam } = this.target;
    const jsonParam = { ...(ids ? { ids } : { queryParam }), props: Object.fromEntries(entries) };
    // Done twice, it comes to the same.
    await CustomerApiSvc.changeCustomers({ jsonParam: { ...jsonParam, hashKey: newHashKey() } });
    runInAction(() => this.serPropsData.clear());
  }
}
