import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import type { Json } from '../../../core/Json';
import { SaveKey } from '../../../core/SaveKey';
import { stores } from '../../../core/stores';
import { CouponPlanApi } from '../CouponPlanApi';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { CouponPlan } from './CouponPlan';

const {
  fetchBilledCoupsPlan,
  fetchRatioCoupPlan,
  fetchRechargeCoupsPlan,
  saveBilledCoupsPlan,
  saveRatioCoupPlan,
  saveRehargeCoupsPlan,
} = CouponPlanApi;

/** The server's operations on each rule for sales and recharges. */
const PLANS = {
  levels: {
    read: fetchBilledCoupsPlan,
    flag: 'consumerFlag',
    save: (jsonParam: Json) => saveBilledCoupsPlan({ jsonParam }),
    enable: CouponPlanApi.enableBilledCoupsPlan,
    disable: CouponPlanApi.disableBilledCoupsPlan,
  },
  recharge: {
    read: fetchRechargeCoupsPlan,
    flag: 'rechargeFlag',
    save: (jsonParam: Json) => saveRehargeCoupsPlan({ jsonParam }),
    enable: CouponPlanApi.enableRechargeCoupsPlan,
    disable: CouponPlanApi.disableRechargeCoupsPlan,
  },
  share: {
    read: fetchRatioCoupPlan,
    flag: 'ratioFlag',
    save: saveRatioCoupPlan,
    enable: CouponPlanApi.enableRatioCoupPlan,
    disable: CouponPlanApi.disableRatioCoupPlan,
  },
} as const;

export type CouponRuleKind = keyof typeof PLANS;

/** A rule that gives coupons for sales or recharges, while it is being changed. */
export abstract class CouponRuleStore {
  dataHasEdit = false;
  private readonly saveKey = new SaveKey(() => (this.id ? undefined : `${this.kind} plan`));

  constructor(
    readonly kind: CouponRuleKind,
    /** Knows the states of all rules, and the plan that was read. */
    readonly plans: ConsumerToSendCouponsStore,
  ) {
    makeObservable(this, {
      dataHasEdit: observable,
      isLoaded: computed,
      id: computed,
      flag: computed,
      chooseShops: action,
    });
  }

  get isLoaded() {
    return Boolean(this.plans.data);
  }

  /** None before the first save. */
  get id(): number | undefined {
    return this.plans.data?.id;
  }

  get flag(): number | undefined {
    return this.plans.data?.id && this.plans.data.flag;
  }

  load() {
    return this.plans.openPlan(PLANS[this.kind].read, (plan) => {
      this.takeOver(plan);
      this.dataHasEdit = false;
    });
  }

  /** What was read goes into the form. */
  protected abstract takeOver(plan: CouponPlan): void;

  /** What the form says, beside shops and id. */
  protected abstract formData(): Json;

  /** Why it can't be saved. */
  abstract findFault(): string | undefined;

  chooseShops(isForAll: boolean) {
    this.plans.updateApplicableAll(isForAll);
    this.dataHasEdit = true;
  }

  async save() {
    const { id, plans } = this;
    const own = id ? { id, ver: plans.data?.ver } : {};
    await this.saveKey.save((hashKey, savedId) =>
      PLANS[this.kind].save({
        // An earlier form may have arrived: this one goes over it, whatever version that made.
        ...(savedId ? { id: savedId } : own),
        shopId: stores.commonStore.shopId,
        ...(plans.applicableAll && { shopIds: [-1] }),
        ...this.formData(),
        hashKey,
      }),
    );
    runInAction(() => {
      this.dataHasEdit = false;
    });
    await plans.planChanged();
  }

  /** Stops it when it is in force, otherwise puts it there; says which. */
  async toggle(): Promise<boolean> {
    const isStarted = this.flag !== 1;
    const { enable, disable, flag } = PLANS[this.kind];
    await (isStarted ? enable : disable)({ id: this.id });
    runInAction(() => {
      this.plans[flag] = Number(isStarted);
    });
    await this.plans.planChanged();
    return isStarted;
  }
}
