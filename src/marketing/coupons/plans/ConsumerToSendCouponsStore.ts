import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { stores } from '../../../core/stores';
import { CouponPlanApi } from '../CouponPlanApi';
import type { CouponPlan } from './CouponPlan';
import { getAutoCouponsStatusProps } from './getAutoCouponsStatusProps';

const ALL_SHOPS = -1;

/** The rules for sales, as their page lists them. */
const SaleRule = { levels: 1, share: 2 } as const;

/** In force, stopped, or not there yet. */
type PlanState = number | undefined;

/** The states of all rules by which customers get coupons, and the shops of the one that is open. */
export class ConsumerToSendCouponsStore {
  consumerFlag: PlanState = undefined;
  ratioFlag: PlanState = undefined;
  rechargeFlag: PlanState = undefined;
  birthdayFlag: PlanState = undefined;
  memberDayFlag: PlanState = undefined;
  newUserFlag: PlanState = undefined;
  /** Rules in force of which a coupon was stopped, or is over. */
  endedPlans: readonly string[] = [];

  /** The plan that is open; nothing before it was read. */
  data?: CouponPlan = undefined;
  applicableAll = false;

  private readonly loads = new NewestRequest();
  private readonly planReads = new NewestRequest();

  constructor() {
    makeAutoObservable(this, { data: observableRef, endedPlans: observableRef });
  }

  /** Which rules there are, and which act. */
  async fetchGiveCoupsPlan() {
    await this.loads.apply(CouponPlanApi.fetchGiveCoupsPlan(), ({ data }) => {
      this.consumerFlag = data?.billedCoupsPlan?.flag;
      this.ratioFlag = data?.billRatioCoupPlan?.flag;
      this.rechargeFlag = data?.rechargeCoupsPlan?.flag;
      this.birthdayFlag = data?.birthdayCoupPlan?.flag;
      this.memberDayFlag = data?.memberDayCoupPlan?.flag;
      this.newUserFlag = data?.newUserCoupPlan?.flag;
      this.endedPlans = Object.entries(data ?? {}).flatMap(([plan, state]) =>
        state?.endedFlag ? [plan] : [],
      );
    });
  }

  /** After a change that succeeded, whatever becomes of this: the tags follow, and so does the till. */
  async planChanged() {
    stores.commonStore.renewCouponPlans();
    await this.fetchGiveCoupsPlan().catch(() => undefined);
  }

  ruleStatus(type: number) {
    const flag = type === SaleRule.levels ? this.consumerFlag : this.ratioFlag;
    return getAutoCouponsStatusProps(flag).text;
  }

  /** Of the rules for sales one acts at most. */
  get saleFlag(): PlanState {
    const states = [this.consumerFlag, this.ratioFlag];
    return states.find((flag) => flag === 1) ?? states.find((flag) => flag !== undefined);
  }

  // --- The plan that is open

  /** Nothing of the plan that was open before can be saved with the next one, however late it comes. */
  async openPlan(read: () => Promise<{ data?: CouponPlan }>, takeOver: (plan: CouponPlan) => void) {
    this.data = undefined;
    this.applicableAll = false;
    await this.planReads.apply(read(), ({ data }) => {
      const plan = data ?? {};
      this.data = plan;
      this.applicableAll = Boolean(plan.shopIds?.map(Number).includes(ALL_SHOPS));
      takeOver(plan);
    });
  }

  /** Only what was read can be changed, and other shops' plans are theirs. */
  get applicableEditable(): boolean {
    const { data } = this;
    return Boolean(data) && (!data?.shopId || Number(data.shopId) === stores.commonStore.shopId);
  }

  updateApplicableAll(value: boolean) {
    this.applicableAll = value;
  }
}
