import type { ListParams } from '../components/list/ListBaseStore';
import { operation, type Rows } from '../net/operation';

/** What the orders of a list come to for a style, or for one colour and size of it. */
export interface OrderedGoods {
  tenantSpuId: number;
  colorId?: number;
  sizeId?: number;
  dresName: string;
  dresCode: string;
  orderNum: number;
  undeliverNum: number;
  vxCaption?: { colorId?: string; sizeId?: string };
}

const sumGoods = operation<Rows<OrderedGoods>>('vx-rofa-sales-order-goodsSum');

export const OrderSvc = {
  expectOn: operation('vx-rofa-sales-order-expectDate'),

  /** Of one style by colour and size, otherwise by style. The list may be that of a style itself. */
  async sumGoods(conditions: ListParams, ofStyle?: number): Promise<OrderedGoods[]> {
    return (await sumGoods({ jsonParam: { ...conditions, ofStyle } })).data.rows ?? [];
  },
};
