import { seenBill } from '../bill/billList';
import { fullBill } from '../bill/saleBill';
import type { Bill } from '../core/billKinds';
import { type Handler, refuse, type Session } from '../core/people/session';
import { get, update } from '../core/records/record';
import { say } from '../core/texts/say';
import { delivered, ORDER, type OrderKind, orderLines } from './deliveries';

const STATES: Record<OrderKind, string[]> = {
  order: ['未发货', '部分发货', '全部发货', '已完成'],
  purchaseOrder: ['未入库', '部分入库', '全部入库', '已完成'],
};

/** An order whole, with what is still to come. */
export function fullOrder(kind: OrderKind, id: unknown, session: Session) {
  const order = seenBill(kind, id, session);
  const lines = new Map(orderLines(order.id).map((line) => [line.id, line]));
  const bill = fullBill(order, session);
  const doneFlag = order.doneFlag ?? ORDER.open;
  return {
    ...bill,
    main: {
      ...bill.main,
      deliverNum: delivered([...lines.values()]),
      doneFlag,
      vxCaption: { ...bill.main.vxCaption, doneFlag: say(STATES[kind][doneFlag]) },
    },
    details: bill.details.map((line) => ({
      ...line,
      deliverNum: lines.get(line.id)?.deliverNum ?? 0,
    })),
  };
}

/** An order of the person's own shop that is in force. */
export function ownOrder(kind: OrderKind, id: unknown, session: Session) {
  const order = get(kind, id, session) as Bill;
  if (order.flag !== 1) refuse('订单已作废');
  if (order.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  return order;
}

/** Nothing more is expected, whatever has come. */
export const closeOrder =
  (kind: OrderKind): Handler =>
  ({ id }, session) => {
    const order = ownOrder(kind, id, session);
    return { val: update(kind, order.id, { doneFlag: ORDER.closed, diffNum: 0 }, session).id };
  };
