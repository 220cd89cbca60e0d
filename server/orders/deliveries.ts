import { doneNum, linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { run } from '../core/records/db';
import { annotate, get } from '../core/records/record';

export type OrderKind = 'order' | 'purchaseOrder';

/** How much of an order has come, or that somebody has closed it as it is. */
export const ORDER = { open: 0, begun: 1, complete: 2, closed: 3 } as const;

const MOVES: Record<OrderKind, string> = { order: '发货', purchaseOrder: '入库' };

/** Goods move for an order only while somebody waits for them. */
export function checkAwaited(kind: OrderKind, { flag, doneFlag }: Bill) {
  if (flag !== 1) refuse(`订单已作废，不能${MOVES[kind]}`);
  if (doneFlag === ORDER.closed) refuse(`订单已完成，不能${MOVES[kind]}`);
}

/** The lines of an order, each with the pieces that have come. */
export const orderLines = (id: number) =>
  linesOf(id).map((line) => ({ ...line, deliverNum: doneNum(line.id) }));

export const delivered = (lines: { deliverNum: number }[]) =>
  sum(lines.map(({ deliverNum }) => deliverNum));

/** Brings an order up to date with its deliveries. They don't change the order itself. */
export function noteDelivery(kind: OrderKind, id: number, session: Session) {
  const { flag, doneFlag: former } = get(kind, id, session) as Bill;
  const lines = orderLines(id);
  const deliverNum = delivered(lines);
  const isComplete = lines.every((line) => line.deliverNum >= line.num);
  const state = isComplete ? ORDER.complete : deliverNum ? ORDER.begun : ORDER.open;
  const isClosed = former === ORDER.closed;
  const doneFlag = isClosed ? former : state;
  // A supplier can send more than was ordered.
  const missing = lines.map((line) => Math.max(0, sum([line.num, -line.deliverNum])));
  // Nobody waits for the rest of an order that has ended.
  const diffNum = isClosed || flag !== 1 ? 0 : sum(missing);
  annotate(kind, id, { deliverNum, diffNum, doneFlag }, session);
}

/** Cancelled orders went on waiting for their goods. */
export const endFormerOrders = () =>
  run(`UPDATE rec SET data = json_set(data, '$.diffNum', 0)
    WHERE kind IN ('order', 'purchaseOrder') AND flag = -1`);
