import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import type { RechargeTier } from './RechargeV2Store';

/** What a shop adds to recharges, by the amount that is reached. */
export interface RechargeRule {
  id: number;
  roundMode?: string;
  execVal?: { execType?: number; execOther?: RechargeTier[] };
}

const active = operation<RechargeRule | undefined>('vx-act-recharge-getActive');

export const RechargeActApi = {
  /** The rule of the current shop, if it has one. */
  async getRechargeList() {
    return (await active({ shopId: stores.commonStore.shopId })).data;
  },
};
