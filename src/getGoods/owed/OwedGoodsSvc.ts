import type { Json } from '../../core/Json';
import { operation } from '../../net/operation';

/** What suppliers still have to send, and what they have sent. */
export const OwedGoodsSvc = {
  owed: operation<Json>('vx-config-loadCheckGoodsForOwe'),
  owedDetails: operation<Json>('vx-config-loadCheckGoodsForOweDetail'),
  sent: operation<Json>('vx-config-loadCheckGoodsForRecord'),
};
