import { operation, type Rows } from '../../net/operation';
import type { OrderMode } from './LabelMode';
import type { SmartTagRule } from './smartTagRule';

const readRule = operation<SmartTagRule>('vx-rofa-getSmartTagRule');

/** Goods that sell. What somebody may not see, and what can't be worked out, isn't there. */
export interface TaggedGoods extends Record<OrderMode, number> {
  tenantSpuId: number;
  name: string;
  code: string;
  docId?: string;
  stockNum: number;
  unitPrice?: number;
  /** Parts of 1. */
  totalDiscount?: number;
  sellThroughRate?: number;
  turnoverDays: number;
  purCount?: number;
  lastPurDate?: string;
}

export const SmartTagSvc = {
  /** All goods of a tag. */
  goods: operation<Rows<TaggedGoods>>('vx-rofa-fetchSmartTagGoods'),

  async rule(): Promise<SmartTagRule> {
    const { data } = await readRule({});
    return data;
  },
  saveRule: operation('vx-rofa-saveSmartTagRule'),
};
