import { goodsKeyOf } from '../bill/editor/styleMap';
import { GoodsApi } from '../goods/GoodsApi';
import type { OrderLine, OrderMain, OrderRecord } from './delivery/OrderDetailsStore';

/** A line of an order as its delivery gets it: it has other names for what was ordered and has gone out. */
interface UndeliveredLine extends Omit<OrderLine, 'deliverNum'> {
  orderNum: number;
  orderDeliverNum: number;
}

export interface UndeliveredOrder {
  main: OrderMain;
  details?: UndeliveredLine[];
}

/** The same with the names of every order, and with the shop's stock where no line tells it. */
export async function asOrder({ main, details = [] }: UndeliveredOrder): Promise<OrderRecord> {
  const unknown = details.filter(({ invNum }) => invNum === undefined);
  const styles = [...new Set(unknown.map(({ tenantSpuId }) => tenantSpuId))];
  const stock = styles.length ? await GoodsApi.fetchGoodsInventory(styles) : {};
  return {
    main,
    details: details.map((line) => ({
      ...line,
      num: line.orderNum,
      deliverNum: line.orderDeliverNum,
      invNum: line.invNum ?? stock[goodsKeyOf(line)]?.stockNum,
    })),
  };
}
