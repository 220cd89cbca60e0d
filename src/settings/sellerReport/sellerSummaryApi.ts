import { operation } from '../../net/operation';

export interface SellerSummary {
  proDate: string;
  userName: string;
  shopName: string;
  performance: number;
  totalNum: number;
  billNum: number;
  avgMoney: number;
  /** Where somebody has a goal for the month, in percent. */
  monthlyGoalAchieveRate?: number;
  goods: { id: number; name: string; num: number }[];
}

/** What somebody sold on a day. */
export const loadSellerSummary = operation<SellerSummary>('vx-rofa-sellerAchieve-get');
