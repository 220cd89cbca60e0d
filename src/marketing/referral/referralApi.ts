import { operation, type Rows } from '../../net/operation';
import type { RewardSettingItem } from './RewardSettingsStore';

/** For what a referrer is rewarded: a customer names him, buys, or recharges. */
export const REWARD_TYPE = {
  referral: 'referral',
  consume: 'consume',
  recharge: 'recharge',
} as const;
export type RewardType = keyof typeof REWARD_TYPE;

/** What a reward is made of: each names the field that holds it, and with "Flag" the one that switches it on. */
export const GIFT_TYPE = { coupon: 'coupon', score: 'score', giftMoney: 'giftMoney' } as const;
export type GiftType = keyof typeof GIFT_TYPE;

export interface RewardRecord {
  id: number;
  billNo?: string;
  billId?: number;
  referrerName: string;
  custName: string;
  key: RewardType;
  giftMoney: number;
  score: number;
  couponNum: number;
  /** 0 waiting, 1 issued, -1 cancelled. */
  flag: number;
  issueDate: string;
}

export interface Referrer {
  id: number;
  name: string;
  referralsNum: number;
  giftMoney: number;
  score: number;
  couponNum: number;
}

interface RewardConfig {
  id?: number;
  ver?: number;
  roundMode?: string;
  rewards?: RewardSettingItem[];
}

const save = operation<{ val: number }>('vx-rofa-referral-rewardConfig-save');

/** The server computes, schedules and issues the rewards. */
export const referralApi = {
  getReferralStat: operation<Record<string, number>>('vx-rofa-referral-stat'),
  referralRewardConfigGet: operation<RewardConfig | undefined>('vx-rofa-referral-rewardConfig-get'),
  referralRewardConfigSave: (settings: object) => save({ jsonParam: settings }),
  getReferralListRewards: operation<Rows<RewardRecord>>('vx-rofa-referral-listRewards'),
  getListReferrer: operation<Rows<Referrer>>('vx-rofa-referral-listReferrer'),
};
