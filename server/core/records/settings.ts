import type { StoredPayRule } from '../../../src/bill/StoredPayRules';
import type { EPayBankType } from '../../../src/core/onlinePay/ePayStates';
import type { RuleItem } from '../../../src/settings/goods/barcodeRule';
import type { SmartTagRule } from '../../../src/statistics/tags/smartTagRule';
import type { Fields } from '../forms/form';

/** What a referrer gets for an event, in the words of its page. */
export type RewardRule = Fields<
  | 'key'
  | 'flag'
  | 'couponFlag'
  | 'scoreFlag'
  | 'giftMoneyFlag'
  | 'coupon'
  | 'score'
  | 'giftMoney'
  | 'delayDays'
  | 'threshold'
>;

/** What each group of settings holds that a business has once. */
export interface Settings {
  aiShopSelf: object;
  autoStop: { flag: number; marketDay: number; stockZeroDay: number };
  barcodeRule: { items: RuleItem[] };
  barcodeSwitch: { styleUseBarcode: number };
  /** The businesses with which this one exchanges goods. */
  chain: { units: number[] };
  chainAskRule: { planDays: number };
  chainMarketing: { isControlled: boolean };
  chainSettlement: { mode: number };
  customerView: { tds: string; options: { name: string; caption: string; unit: string }[] };
  operationDays: { salesWarningDays: number; actPreSetDays: number };
  payChannel: { type: (typeof EPayBankType)[keyof typeof EPayBankType] | '' };
  payNotice: {
    notifyFlag: number;
    payFlowQry: number;
    payFlowQryPreMinutes: number;
    staffIds: string;
  };
  rechargePayMode: StoredPayRule;
  referralRewards: { rewards: RewardRule[]; roundMode: number };
  smartTagRule: SmartTagRule;
}
