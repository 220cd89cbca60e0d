import { operation, type Rows } from '../../net/operation';
import type { SmartTagRule } from './smartTagRule';

const readRule = operation<SmartTagRule>('vx-rofa-getSmartTagRule');

export const SmartTagSvc = {
  /** All goods of a tag. */
  goods: operation<Rows<unknown>>('vx-rofa-fetchSmartTagGoods'),

  async rule(): Promise<SmartTagRule> {
    const { data } = await readRule({});
    return data;
  },
  saveRule: operation('vx-rofa-saveSmartTagRule'),
};
