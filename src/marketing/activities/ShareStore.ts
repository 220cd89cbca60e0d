import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import type { ShopRecord } from '../../staff/shops/ShopRecord';
import { shopApi } from '../../staff/shops/shopApi';
import type { ActivityRecord } from './ActivityApi';
import { activityKinds } from './activityKinds';
import { readRule } from './activityRule';
import { stepText } from './stepText';

export type ModelTypes = 'Pink' | 'Blue' | 'Green';

/** The poster of one activity. */
export class ShareStore {
  model: ModelTypes = 'Pink';
  enableShowShopInfo = true;
  actionData?: ActivityRecord = undefined;
  shopInfo: ShopRecord = {};

  constructor(readonly actionID: number) {
    makeAutoObservable(this, {
      actionID: false,
      actionData: observableRef,
      shopInfo: observableRef,
    });
  }

  useModel(model: ModelTypes) {
    this.model = model;
  }

  setShowShopInfo(isShown: boolean) {
    this.enableShowShopInfo = isShown;
  }

  get actionTitle() {
    return this.actionData?.actName ?? '';
  }

  get period() {
    const { startDate, endDate } = this.actionData ?? {};
    if (!startDate || !endDate) return '';
    return `${DateUtl.monthAndDayStr(startDate)} ~ ${DateUtl.monthAndDayStr(endDate)}`;
  }

  /** Every step in words, also of a rule that repeats. */
  get ruleDataSource(): string[] {
    if (!this.actionData) return [];
    const { type } = activityKinds.fullReduction;
    const rule = readRule(type, this.actionData);
    return rule.steps.map((step) => stepText(type, rule, step));
  }

  get shopLogo(): string {
    return this.shopInfo[128]?.vxCaption?.logoFileId ?? '';
  }

  get shopName(): string {
    return this.shopInfo.org?.name ?? '';
  }

  get shopAddress(): string {
    return this.shopInfo.org?.vxCaption?.addrId ?? '';
  }

  async load() {
    await Promise.all([this.loadActionDetails(), this.loadShopInfo()]);
  }

  async loadActionDetails() {
    const data = await activityKinds.fullReduction.load(this.actionID);
    runInAction(() => {
      this.actionData = data;
    });
  }

  async loadShopInfo() {
    const { data } = await shopApi.loadShop(stores.commonStore.shopId);
    runInAction(() => {
      this.shopInfo = data ?? {};
    });
  }
}
