import { operation, type Rows } from '../../net/operation';
import type { StoredRebate } from './rebateRule';

/** What rebates gave back to a customer. */
export interface GivenBack {
  id: number;
  /** Missing from some servers, whose `id` is the customer's. */
  compId?: number;
  userName: string;
  matchedTokens?: string[];
  giftsMoney: number;
  couponNum: number;
}

export const RebateApi = {
  load: operation<StoredRebate | undefined>('vx-act-billedCashPlan-get'),
  save: operation<{ val: number; ver?: number }>('vx-act-billedCashPlan-save'),
  enable: operation('vx-act-billedCashPlan-enable'),
  disable: operation('vx-act-billedCashPlan-disable'),
  listGiven: operation<Rows<GivenBack>>('vx-rofa-billedGifts-stat'),
};
