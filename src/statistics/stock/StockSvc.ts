import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';

interface Flow extends Rows<unknown> {
  sum?: Json;
  sumByDay?: Json[];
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
