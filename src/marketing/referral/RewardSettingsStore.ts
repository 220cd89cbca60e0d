import { makeAutoObservable, observable, runInAction, toJS } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { CouponApi } from '../coupons/CouponApi';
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
  key,
  flag: false,
  couponFlag: false,
  scoreFlag: false,
  giftMoneyFlag: false,
  coupon: [],
  score: 0,
  giftMoney: 0,
  delayDays: 0,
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
function rewardFault(item: RewardSettingItem): TextKey | undefined {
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

type SettingsForm = { id?: number; ver?: number; roundMode?: string } & Record<
  RewardType,
  RewardSettingItem
>;

/** What referrers get, while it is being changed. */
export class RewardSettingsStore {
  rewardSettingsData = KEYS.map(newItem);
  roundMode?: string = undefined;
  isLoaded = false;
  /** The states of the saved coupons: some may have ended since. */
  couponFlags: ReadonlyMap<number, number> = new Map();
  private id?: number = undefined;
  private ver?: number = undefined;
  private opened = '';
  private readonly loads = new NewestRequest();
  private readonly record = new SharedRecord<SettingsForm, unknown>({
    what: 'referral rewards',
    send({ id, ver, roundMode, ...items }, hashKey) {
      const rewards = KEYS.map((key) => items[key]);
      return referralApi.referralRewardConfigSave({ id, ver, roundMode, rewards, hashKey });
    },
    readAnew: async () => {
      const now = new RewardSettingsStore();
      await now.load();
      return now.form;
    },
    textOf: fieldTexts(
      {},
      {
        referral: 'referralGift',
        consume: 'consumptionReward',
        recharge: 'rechargeReward',
        roundMode: 'rewardRoundRuleTitle',
      },
    ),
  });

  constructor() {
    makeAutoObservable<RewardSettingsStore, 'loads' | 'record'>(this, {
      rewardSettingsData: observable,
      loads: false,
      record: false,
    });
  }

  private get form(): SettingsForm {
    const [referral, consume, recharge] = this.rewardSettingsData.map((item) => toJS(item));
    const { id, ver, roundMode } = this;
    return { id, ver, roundMode, referral, consume, recharge };
  }

  get dataHasEdit() {
    return this.isLoaded && JSON.stringify(this.form) !== this.opened;
  }

  async load() {
    await this.loads.apply(referralApi.referralRewardConfigGet(), ({ data }) => {
      const known: RewardSettingItem[] = data?.rewards ?? [];
      this.rewardSettingsData = KEYS.map((key) => ({
        ...newItem(key),
        ...known.find((item) => item.key === key),
      }));
      this.roundMode = data?.roundMode ?? REWARD_PRECISION_MODE.Round;
      this.id = data?.id;
      this.ver = data?.ver;
      this.opened = JSON.stringify(this.form);
      this.record.opened(data?.id ? this.form : undefined);
      this.isLoaded = true;
    });
    loadInBackground(() => this.loadCouponFlags());
  }

  async loadCouponFlags() {
    const ids = this.rewardSettingsData.flatMap((item) => item.coupon.map((one) => one.couponId));
    if (!ids.length) return;
    const { data } = await CouponApi.checkCoupons(ids.join());
    runInAction(() => {
      this.couponFlags = new Map(data.rows?.map(({ id, flag }) => [id, flag]));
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
      couponId: coupons.id,
      subTitle: couponName(coupons),
      num,
      execDto: coupons.execDto,
      groupValueLimit: coupons.groupValueLimit,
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
    await this.record.save(this.form);
    runInAction(() => {
      this.opened = saved;
    });
  }
}
