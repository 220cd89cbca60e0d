import { operation, type Rows } from '../../net/operation';
import type { PlatformList } from '../supplierPlatform';
import type { OwedDetail, OwedStyle, SentStyle } from './owedGoods';

/** What suppliers still have to send, and what they have sent. */
export const OwedGoodsSvc = {
  owed: operation<PlatformList<OwedStyle>>('vx-config-loadCheckGoodsForOwe'),
  owedDetails: operation<Rows<OwedDetail>>('vx-config-loadCheckGoodsForOweDetail'),
  sent: operation<PlatformList<SentStyle>>('vx-config-loadCheckGoodsForRecord'),
};
