import type { StoredPayRule } from '../../bill/StoredPayRules';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import type { RechargeTier } from '../pay/RechargeStore';

/** What a shop adds to recharges, by the amount that is reached. */
export interface RechargeRule {
  id: number;
  ver?: number;
  /** A value of `RoundType`. */
  roundMode?: string;
  execVal?: { execType?: number; execOther?: RechargeTier[] };
}

const active = operation<RechargeRule | undefined>('vx-act-recharge-getActive');
const payMode = operation<StoredPayRule>('vx-fin-acct-finAcctComp-getRechargePayMode');

export const RechargeActApi = {
  /** The rule of the current shop, if it has one. */
  async getRechargeList() {
    return (await active({ shopId: stores.commonStore.shopId })).data ?? undefined;
  },
  addNewRule: operation<{ val: number; ver?: number }>('vx-act-recharge-addAndStopOther'),

  /** How a customer's stored money pays for sales. */
  getRechargePayMode: async () => (await payMode()).data,
  saveRechargePayMode: operation('vx-fin-acct-finAcctComp-saveRechargePayMode'),
};
