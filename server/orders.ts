import type { Bill } from './billKinds';
import { doneNum, linesOf } from './billLines';
import { annotate, get, update } from './record';
import { fullBill } from './saleBill';
import { type Form, type Handler, refuse, type Session } from './session';

export type OrderKind = 'order' | 'purchaseOrder';

/** How much of an order has come, or that somebody has closed it as it is. */
export const ORDER = { open: 0, begun: 1, complete: 2, closed: 3 } as const;

/** The lines of an order, each with the pieces that have come. */
export const orderLines = (id: number) =>
  linesOf(id).map((line) => ({ ...line, deliverNum: doneNum(line.id) }));

const delivered = (lines: { deliverNum: number }[]) =>
  lines.reduce((sum, { deliverNum }) => sum + deliverNum, 0);

/** An order whole, with what is still to come. */
export function fullOrder(kind: OrderKind, id: unknown, session: Session): Form {
  const order = get(kind, id, session) as Bill;
  const lines = new Map(orderLines(order.id).map((line) => [line.id, line]));
  const bill = fullBill(order, session);
  return {
    ...bill,
    main: {
      ...bill.main,
      deliverNum: delivered([...lines.values()]),
      doneFlag: order.doneFlag ?? ORDER.open,
    },
    details: bill.details.map((line: Form) => ({
      ...line,
      deliverNum: lines.get(line.id)?.deliverNum ?? 0,
    })),
  };
}

/** Brings an order up to date with its deliveries. They don't change the order itself. */
export function noteDelivery(kind: OrderKind, id: number, session: Session) {
  const { totalNum, doneFlag: former } = get(kind, id, session) as Bill;
  const lines = orderLines(id);
  const deliverNum = delivered(lines);
  const isComplete = lines.every((line) => line.deliverNum >= line.num);
  const state = isComplete ? ORDER.complete : deliverNum ? ORDER.begun : ORDER.open;
  const doneFlag = former === ORDER.closed ? former : state;
  annotate(kind, id, { deliverNum, diffNum: totalNum - deliverNum, doneFlag }, session);
}

/** Nothing more is expected, whatever has come. */
export const closeOrder =
  (kind: OrderKind): Handler =>
  ({ id }, session) => {
    const order = get(kind, id, session);
    if (order.flag !== 1) refuse('订单已作废');
    if (order.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
    return { val: update(kind, order.id, { doneFlag: ORDER.closed }, session).id };
  };
