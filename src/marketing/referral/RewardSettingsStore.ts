import { makeAutoObservable, observable, runInAction } from 'mobx';
import { type TextKey, t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { NewestRequest } from '../../core/NewestRequest';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import type { CouponChoice } from '../coupons/choosing/CommonSelectCouponsStore';
import { couponName } from '../coupons/couponName';
import { GIFT_TYPE, type GiftType, REWARD_TYPE, type RewardType, referralApi } from './referralApi';
import { REWARD_PRECISION_MODE } from './rewardOptions';

export interface RewardCoupon extends Pick<CouponChoice['coupons'], 'execDto' | 'groupValueLimit'> {
  couponId: number;
  subTitle: string;
  num: number;
}

/** What is given for one event. Of a purchase or a recharge, points and money are percentages. */
export interface RewardSettingItem {
  key: RewardType;
  flag: boolean;
  couponFlag: boolean;
  scoreFlag: boolean;
  giftMoneyFlag: boolean;
  coupon: RewardCoupon[];
  score: number;
  giftMoney: number;
  delayDays: number;
  threshold?: string;
}

const newItem = (key: RewardType): RewardSettingItem => ({
  ...{ key, flag: false, couponFlag: false, scoreFlag: false, giftMoneyFlag: false },
  ...{ coupon: [], score: 0, giftMoney: 0, delayDays: 0 },
  ...(key !== REWARD_TYPE.referral && { delayDays: 7, threshold: '' }),
});

const KEYS = Object.values(REWARD_TYPE);

export const rewardTexts: Record<RewardType, { title: TextKey; subTitle: TextKey }> = {
  referral: { title: 'referralGift', subTitle: 'fillReferrerGetReward' },
  consume: { title: 'consumptionReward', subTitle: 'referredPurchaseReward' },
  recharge: { title: 'rechargeReward', subTitle: 'referredRechargeReward' },
};

const HIGHEST_THRESHOLD = 99_999_999;
const HIGHEST_PERCENT = 100;

/** Why an amount can't be the threshold. */
export function thresholdFault(text: string): TextKey | undefined {
  if (text === '') return undefined;
  if (!/^\d+$/.test(text)) return 'enterPositiveInteger';
  return Number(text) > HIGHEST_THRESHOLD ? 'enterNumberWithin8Digits' : undefined;
}

const isGiven = (item: RewardSettingItem, gift: GiftType) => {
  const amount = item[gift];
  return Array.isArray(amount) ? amount.length > 0 : amount > 0;
};

/** What keeps an event's reward from being saved. */
export function rewardFault(item: RewardSettingItem): TextKey | undefined {
  if (!item.flag) return undefined;
  const chosen = Object.values(GIFT_TYPE).filter(
    (gift) => item[`${gift}Flag`] && (gift !== 'score' || stores.commonStore.useScore),
  );
  if (!chosen.length) return 'chooseRewardGift';
  const isShare = item.key !== REWARD_TYPE.referral;
  if (item.giftMoneyFlag && isShare && item.giftMoney > HIGHEST_PERCENT)
    return 'rewardPercentLimit';
  return chosen.every((gift) => isGiven(item, gift)) ? undefined : 'enterRewardGift';
}

/** What referrers get, while it is being changed. */
export class RewardSettingsStore {
  rewardSettingsData = KEYS.map(newItem);
  roundMode?: string = undefined;
  isLoaded = false;
  private opened = '';
  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey('referral rewards');

  constructor() {
    makeAutoObservable<RewardSettingsStore, 'loads' | 'saveKey'>(this, {
      ...{ rewardSettingsData: observable, loads: false, saveKey: false },
    });
  }

  private get form(): Json {
    return { rewards: this.rewardSettingsData, roundMode: this.roundMode };
  }

  get dataHasEdit() {
    return this.isLoaded && JSON.stringify(this.form) !== this.opened;
  }

  load() {
    return this.loads.apply(referralApi.referralRewardConfigGet(), ({ data }) => {
      const known: RewardSettingItem[] = data?.rewards ?? [];
      this.rewardSettingsData = KEYS.map((key) => ({
        ...newItem(key),
        ...known.find((item) => item.key === key),
      }));
      this.roundMode = data?.roundMode ?? REWARD_PRECISION_MODE.Round;
      this.opened = JSON.stringify(this.form);
      this.isLoaded = true;
    });
  }

  change(item: RewardSettingItem, fields: Partial<RewardSettingItem>) {
    Object.assign(item, fields);
  }

  setRoundMode(mode: string) {
    this.roundMode = mode;
  }

  chooseCoupons(item: RewardSettingItem, choice: readonly CouponChoice[]) {
    item.coupon = choice.map(({ coupons, num }) => ({
      ...{ couponId: coupons.id, subTitle: couponName(coupons), num },
      ...{ execDto: coupons.execDto, groupValueLimit: coupons.groupValueLimit },
    }));
  }

  /** None takes the coupon out. */
  onCouponNumChange(item: RewardSettingItem, coupon: RewardCoupon, num: number) {
    coupon.num = num;
    item.coupon = item.coupon.filter((row) => row.num !== 0);
  }

  async save() {
    const fault = this.rewardSettingsData.map(rewardFault).find(Boolean);
    if (fault) throw new Error(t(fault));
    const saved = JSON.stringify(this.form);
    const form = JSON.parse(saved);
    await this.saveKey.save((hashKey) =>
      referralApi.referralRewardConfigSave({ ...form, hashKey }),
    );
    runInAction(() => {
      this.opened = saved;
    });
  }
}
