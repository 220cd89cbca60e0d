import { compareShallow, makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { Toast } from '../../../components/popup/Toast';
import { userAlert } from '../../../components/popup/userAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { SharedRecord } from '../../../core/saving/SharedRecord';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { saidOf } from '../../../core/texts/punctuation';
import { VipRuleApi } from '../../../customer/levels/VipRuleApi';
import { CouponKind, PeriodUnit, USABLE } from '../Coupon';
import { CouponApi } from '../CouponApi';
import { couponName } from '../couponName';
import { shopNames } from '../shopNames';
import type { MemberPlan, PlannedCoupon } from './CouponPlan';
import { planText } from './planText';

/** The plans whose coupons are of a kind of their own. */
export const CouponsType = {
  Birthday: CouponKind.birthday,
  NewUser: CouponKind.newCustomer,
} as const;

/** Around a birthday coupons are given for its month, its week or the day itself. */
export const EventPeriodUnit = {
  Month: PeriodUnit.month,
  Day: PeriodUnit.day,
  Week: PeriodUnit.week,
} as const;

/** What the members of a level get. */
export interface LevelCoupons {
  rankId: number;
  rankName: string;
  coupons: PlannedCoupon[];
}

const ALL_SHOPS = -1;
const DAYS_AHEAD = '5';

type PlanForm = MemberPlan<unknown>;

/** How each of the plans is read and saved. */
const KINDS = {
  memberDay: {
    load: (store: VipMemberToSendCouponsStore) => store.getMemberDayCouponPlan(),
    form: (store: VipMemberToSendCouponsStore): PlanForm => store.getMemberDayFormData().jsonParam,
    save: CouponApi.saveMemberDayCouponPlan,
  },
  birthday: {
    load: (store: VipMemberToSendCouponsStore) => store.getBirthdayCouponPlan(),
    form: (store: VipMemberToSendCouponsStore): PlanForm => store.getBirthdayFormData().jsonParam,
    save: CouponApi.saveBirthdayCouponPlan,
  },
  newUser: {
    load: (store: VipMemberToSendCouponsStore) => store.getNewUserCouponPlan(),
    form: (store: VipMemberToSendCouponsStore): PlanForm => store.getNewUserFormData().jsonParam,
    save: CouponApi.saveNewUserCouponPlan,
  },
};

/** One of the plans by which members get coupons, on member days, birthdays or as new ones. */
export class VipMemberToSendCouponsStore {
  readonly commonRuleId = -2;
  readonly notMemberRuleId = -1;
  readonly triggerTimeUnit = PeriodUnit.day;
  readonly triggerKind = 1;

  /** The user has changed something. */
  dataHasEdit = false;
  data: MemberPlan<unknown> = {};
  isLoaded = false;
  /** In force. */
  flag = false;
  /** The day of the month, or how many days before a birthday. */
  triggerTime = '';
  shopId?: number = undefined;
  diffMemberLevels = false;
  /** Replaced as a whole, which is how a change is noticed. */
  vipRuleList: LevelCoupons[] = [];
  applicableAll = false;
  eventPeriodUnit: number = EventPeriodUnit.Month;
  couponsType: number = CouponsType.Birthday;

  private readonly loads = new NewestRequest();
  private kind: keyof typeof KINDS = 'memberDay';
  private readonly record = new SharedRecord<
    PlanForm,
    Awaited<ReturnType<typeof CouponApi.saveNewUserCouponPlan>>
  >({
    send: (jsonParam, hashKey) => KINDS[this.kind].save({ jsonParam, hashKey }),
    readAnew: async () => {
      const now = new VipMemberToSendCouponsStore();
      await KINDS[this.kind].load(now);
      now.removeObserver();
      return now.form;
    },
    textOf: planText,
  });
  private stopWatching?: () => void = undefined;

  constructor() {
    makeAutoObservable<VipMemberToSendCouponsStore, 'record' | 'stopWatching'>(this, {
      dataHasEdit: false,
      data: observableRef,
      vipRuleList: observableRef,
      record: false,
      stopWatching: false,
    });
  }

  get commonRuleCoupons(): PlannedCoupon[] {
    return [
      ...(this.vipRuleList.find(({ rankId }) => rankId === this.commonRuleId)?.coupons ?? []),
    ];
  }

  get vipRules(): LevelCoupons[] {
    return this.vipRuleList.filter(({ rankId }) => rankId !== this.commonRuleId);
  }

  /** A plan that wasn't read could only be overwritten, and other shops' plans are theirs. */
  get editable(): boolean {
    return this.isLoaded && (!this.shopId || this.shopId === stores.commonStore.shopId);
  }

  // --- Loading

  getMemberDayCouponPlan() {
    const request = Promise.all([VipRuleApi.getVipRules(), CouponApi.getMemberDayCouponPlan()]);
    return this.loads.apply(request, ([{ data }, { data: plan = {} }]) => {
      const execs = plan.execs ?? {};
      const levels = [
        { rankId: this.commonRuleId, rankName: '' },
        { rankId: this.notMemberRuleId, rankName: t('notVip') },
        ...(data.rows ?? []).map(({ custRank, custRankName }) => ({
          rankId: custRank,
          rankName: custRankName,
        })),
      ];
      this.vipRuleList = levels.map((level) => ({ ...level, coupons: execs[level.rankId] ?? [] }));
      this.diffMemberLevels = Object.keys(execs).some((id) => Number(id) !== this.commonRuleId);
      this.triggerTime = String(plan.triggerTime || '');
      this.takeOver(plan);
      this.begin('memberDay');
    });
  }

  getBirthdayCouponPlan() {
    return this.loads.apply(CouponApi.getBirthdayCouponPlan(), ({ data: plan = {} }) => {
      this.takeOverList(CouponsType.Birthday, plan);
      this.triggerTime = String(plan.triggerTime || DAYS_AHEAD);
      this.eventPeriodUnit = plan.eventPeriodUnit ?? EventPeriodUnit.Month;
      this.begin('birthday');
    });
  }

  getNewUserCouponPlan() {
    return this.loads.apply(CouponApi.getNewUserCouponPlan(), ({ data: plan = {} }) => {
      this.takeOverList(CouponsType.NewUser, plan);
      this.begin('newUser');
    });
  }

  private takeOverList(couponsType: number, plan: MemberPlan<PlannedCoupon[]>) {
    const coupons = (plan.execs ?? []).map((coupon) => ({
      ...coupon,
      shopNameTrans: shopNames(coupon.chainOrgs),
    }));
    this.couponsType = couponsType;
    this.vipRuleList = [{ rankId: this.commonRuleId, rankName: '', coupons }];
    this.takeOver(plan);
  }

  private takeOver(plan: MemberPlan<unknown>) {
    this.data = plan;
    this.flag = plan.flag === 1;
    this.shopId = plan.shopId;
    this.applicableAll = !!plan.shopIds?.includes(ALL_SHOPS);
    this.isLoaded = true;
  }

  /** From here on changes are the user's. */
  private begin(kind: keyof typeof KINDS) {
    this.kind = kind;
    this.record.opened(this.data.id ? this.form : undefined);
    this.addObserver();
  }

  private get form(): PlanForm {
    return { ...KINDS[this.kind].form(this), ver: this.data.ver };
  }

  // --- Changing

  updateApplicableAll(value: boolean) {
    this.applicableAll = value;
  }

  setTriggerTime(days: number) {
    this.triggerTime = String(days);
  }

  setEventPeriodUnit(unit: number) {
    this.eventPeriodUnit = unit;
  }

  /** What the members of a level get from now on. */
  setCoupons(rankId: number, coupons: PlannedCoupon[]) {
    this.vipRuleList = this.vipRuleList.map((level) =>
      level.rankId === rankId ? { ...level, coupons } : level,
    );
  }

  /** What the plan as it stands gives. */
  get plannedCoupons(): PlannedCoupon[] {
    return this.vipRuleList
      .filter(({ rankId }) => (rankId !== this.commonRuleId) === this.diffMemberLevels)
      .flatMap(({ coupons }) => coupons);
  }

  updateDiffMemberLevels(value: boolean) {
    this.diffMemberLevels = value;
  }

  setDataHasEdit(value: boolean) {
    this.dataHasEdit = value;
  }

  /** Notices the first change from now on. */
  addObserver() {
    this.removeObserver();
    this.stopWatching = reaction(
      () => [
        this.applicableAll,
        this.triggerTime,
        this.eventPeriodUnit,
        this.vipRuleList,
        this.diffMemberLevels,
      ],
      () => {
        this.dataHasEdit = true;
        this.removeObserver();
      },
      { equals: compareShallow },
    );
  }

  removeObserver() {
    this.stopWatching?.();
    this.stopWatching = undefined;
  }

  /** Takes out what nobody can get any more, and tells whether there was nothing of the kind. */
  async checkCoupon(): Promise<boolean> {
    const chosen = this.vipRuleList.flatMap(({ coupons }) => coupons);
    const { data } = await CouponApi.checkCoupons(chosen.map(({ id }) => id).join());
    const ended = (data.rows ?? []).filter(({ flag }) => !USABLE.includes(flag));
    if (!ended.length) return true;
    const names = ended.map(({ id }) => {
      const coupon = chosen.find((one) => one.id === id);
      return coupon && this.getCouponName(coupon);
    });
    await asyncConfirmAlert({
      message: saidOf(names, t('disabledOrExpiredPleaseReselect')),
    });
    const endedIds = new Set(ended.map(({ id }) => id));
    runInAction(() => {
      this.vipRuleList = this.vipRuleList.map((level) => ({
        ...level,
        coupons: level.coupons.filter(({ id }) => !endedIds.has(id)),
      }));
    });
    return false;
  }

  getCouponName(coupon: PlannedCoupon) {
    return couponName(coupon);
  }

  // --- Saving

  private get shops() {
    const { shopId } = stores.commonStore;
    return { shopId, shopIds: this.applicableAll ? [ALL_SHOPS] : [shopId] };
  }

  getNewUserFormData() {
    const { id } = this.data;
    const execs = this.vipRuleList.flatMap(({ coupons }) =>
      coupons.map((coupon) => ({
        num: coupon.num,
        id: coupon.id,
        caption: this.getCouponName(coupon),
      })),
    );
    return { jsonParam: { ...(id && { id }), ...this.shops, execs } };
  }

  getBirthdayFormData() {
    const { triggerTime, triggerTimeUnit, triggerKind, eventPeriodUnit } = this;
    const timing = { triggerTime, triggerTimeUnit, triggerKind, eventPeriodUnit };
    return { jsonParam: { ...this.getNewUserFormData().jsonParam, ...timing } };
  }

  saveBirthdayCouponPlan() {
    return this.save();
  }

  saveNewUserCouponPlan() {
    return this.save();
  }

  getMemberDayFormData() {
    const { id } = this.data;
    const inPlay = this.vipRuleList.filter(
      ({ rankId, coupons }) =>
        coupons.length > 0 && (rankId !== this.commonRuleId) === this.diffMemberLevels,
    );
    const execs = Object.fromEntries(inPlay.map(({ rankId, coupons }) => [rankId, coupons]));
    const { triggerTime, shops } = this;
    return { jsonParam: { ...(id && { id }), triggerTime, ...shops, execs } };
  }

  /** `extra`: the `id` and `flag` of the member-day plan. */
  saveRule(extra: { id?: number; flag?: number }) {
    return this.save(extra);
  }

  /** Saving leaves a stopped member-day plan stopped, so it is started afterwards. */
  async saveAndStart() {
    const { id } = this.data;
    await this.saveRule({ id, flag: 0 });
    await CouponApi.enableMemberDayCouponPlan({ id });
    runInAction(() => {
      this.flag = true;
    });
  }

  private async save(extra: PlanForm = {}) {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const reply = await this.record.save({ ...this.form, ...extra });
    this.setDataHasEdit(false);
    return reply;
  }

  // --- Switching

  /** Switches the member-day plan on or off. */
  async useRule() {
    if (!this.editable) return;
    const { flag, data } = this;
    const { enableMemberDayCouponPlan, disableMemberDayCouponPlan } = CouponApi;
    await (flag ? disableMemberDayCouponPlan : enableMemberDayCouponPlan)({ id: data.id });
    runInAction(() => {
      this.flag = !flag;
    });
  }

  disableBirthdayRule() {
    return this.disable(CouponApi.disableBirthdayCouponPlan, '停用生日券规则失败：');
  }

  disableNewUserRule() {
    return this.disable(CouponApi.disableNewUserCouponPlan, '');
  }

  /** False when the user thought better of it; nothing when it isn't to be done or failed. */
  private async disable(send: typeof CouponApi.disableNewUserCouponPlan, logPrefix: string) {
    const { id } = this.data;
    if (!this.editable || !id) return;
    const question = { message: t('confirmDisableRule'), confirmBtnTxt: t('confirm') };
    const isSure = await userAlert(question).then(
      () => true,
      () => false,
    );
    if (!isSure) return false;
    try {
      await withLoading(() => send({ id }));
    } catch (error) {
      const { message } = error as Error;
      AppAlert.alert(message);
      kzlog(logPrefix + message);
      return;
    }
    runInAction(() => {
      this.flag = false;
    });
    Toast.success(t('stopSuccess'));
    return true;
  }
}
