import { operation, type Rows } from '../../net/operation';

/** A level of membership as the server tells it. */
export interface VipLevel {
  id?: number;
  ver?: number;
  /** Its place, from 0. Customers hold this number. */
  custRank: number;
  custRankName: string;
  /** The points that a customer needs for it. */
  scoreValueClause: string;
  /** The part of the price that its members pay. */
  discount: number;
  custNum?: number;
  color?: string;
  darkColor?: string;
}

const load = operation<Rows<VipLevel>>('vx-mdm-cust-rule-get');

export const VipRuleApi = {
  getVipRules: (includeCustNum?: boolean, flag?: number) =>
    load({ onlyExists: 0, includeCustNum, flag }),
  saveVipRules: operation('vx-mdm-cust-rule-save'),
};

export default VipRuleApi;
