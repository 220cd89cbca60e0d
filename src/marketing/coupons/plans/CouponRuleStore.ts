import { action, computed, makeObservable, observable, runInAction } from 'mobx';
import { SharedRecord } from '../../../core/saving/SharedRecord';
import { stores } from '../../../core/stores';
import { CouponPlanApi } from '../CouponPlanApi';
import { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { CouponPlan } from './CouponPlan';
import { planText } from './planText';

const {
  fetchBilledCoupsPlan,
  fetchRatioCoupPlan,
  fetchRechargeCoupsPlan,
  saveBilledCoupsPlan,
  saveRatioCoupPlan,
  saveRechargeCoupsPlan,
} = CouponPlanApi;

/** The server's operations on each rule for sales and recharges. */
const PLANS = {
  levels: {
    read: fetchBilledCoupsPlan,
    flag: 'consumerFlag',
    save: (jsonParam: object) => saveBilledCoupsPlan({ jsonParam }),
    enable: CouponPlanApi.enableBilledCoupsPlan,
    disable: CouponPlanApi.disableBilledCoupsPlan,
  },
  recharge: {
    read: fetchRechargeCoupsPlan,
    flag: 'rechargeFlag',
    save: (jsonParam: object) => saveRechargeCoupsPlan({ jsonParam }),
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

/** Of a plan that there is, with what it gives. */
interface PlanForm {
  id?: number;
  ver?: number;
  [field: string]: unknown;
}

export type CouponRuleKind = keyof typeof PLANS;

/** A rule that gives coupons for sales or recharges, while it is being changed. */
export abstract class CouponRuleStore {
  dataHasEdit = false;
  private readonly record: SharedRecord<PlanForm, unknown>;

  constructor(
    readonly kind: CouponRuleKind,
    /** Knows the states of all rules, and the plan that was read. */
    readonly plans: ConsumerToSendCouponsStore,
  ) {
    this.record = new SharedRecord<PlanForm, unknown>({
      what: `${kind} plan`,
      send: (form, hashKey) => PLANS[kind].save({ ...form, hashKey }),
      readAnew: async () => {
        const now = this.openAnew(new ConsumerToSendCouponsStore());
        await now.load();
        return now.form;
      },
      textOf: planText,
    });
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
      this.record.opened(this.id ? this.form : undefined);
    });
  }

  /** The same rule on another page. */
  protected abstract openAnew(plans: ConsumerToSendCouponsStore): CouponRuleStore;

  private get form(): PlanForm {
    const { id, plans } = this;
    return {
      ...(id && { id, ver: plans.data?.ver }),
      shopId: stores.commonStore.shopId,
      ...(plans.applicableAll && { shopIds: [-1] }),
      ...this.formData(),
    };
  }

  /** What was read goes into the form. */
  protected abstract takeOver(plan: CouponPlan): void;

  /** What the form says, beside shops and id. */
  protected abstract formData(): object;

  /** Why it can't be saved. */
  abstract findFault(): string | undefined;

  chooseShops(isForAll: boolean) {
    this.plans.updateApplicableAll(isForAll);
    this.dataHasEdit = true;
  }

  async save() {
    const { form } = this;
    await this.record.save(form);
    // Who goes on with it changes his own, and nobody else's.
    if (this.id) this.record.opened(form);
    runInAction(() => {
      this.dataHasEdit = false;
    });
    await this.plans.planChanged();
  }

  /** Stops it when it is in force, otherwise puts it there; says which. */
  async toggle(): Promise<boolean> {
    const isStarted = this.flag !== 1;
    const { enable, disable, flag } = PLANS[this.kind];
    await (isStarted ? enable : disable)({ id: this.id });
    runInAction(() => {
      this.plans[flag] = Number(isStarted);
      this.plans.data = { ...this.plans.data, flag: Number(isStarted) };
    });
    await this.plans.planChanged();
    return isStarted;
  }
}
