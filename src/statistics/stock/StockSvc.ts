import { operation, type Rows } from '../../net/operation';

/** Pieces that came in and went out, and what they changed. */
export interface MovedSum {
  inNum: number;
  outNum: number;
  num: number;
}

interface Flow extends Rows<unknown> {
  sum?: MovedSum;
  sumByDay?: (MovedSum & { bizDate: string })[];
}

const rows = operation<Rows<unknown>>;

/** What the shops have, where it came from and where it went. */
export const StockSvc = {
  ofStyles: rows('vx-inv-stat-spuInvNumList'),
  ofSkus: rows('vx-inv-stat-skuInvNumList'),
  warnings: rows('vx-inv-stat-warnList'),
  byProperty: rows('vx-inv-stat-propList'),
  byPropertyInShops: rows('vx-inv-stat-propShops'),
  flow: operation<Flow>('vx-inv-stat-flowList'),
};
