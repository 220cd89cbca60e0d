import { Features } from '../../src/core/rights/Features';
import { laterMoneyOf } from '../bill/accountMoney';
import { seenBill } from '../bill/billList';
import { checkOnlineAccounts } from '../bill/onlineMoney';
import { postBill } from '../bill/postBill';
import { fullBill } from '../bill/saleBill';
import type { Bill } from '../core/billKinds';
import { may } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { get, update } from '../core/records/record';
import { refuseOutdated } from '../core/records/seen';
import { say } from '../core/texts/say';
import { delivered, ORDER, type OrderKind, orderLines } from './deliveries';
import { depositLeft, unpaidOf } from './orderDeliveries';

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
      prepaid: depositLeft(order),
      ...(kind === 'order' && { unpaid: unpaidOf(order, session) }),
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

/** What is left of a deposit that nobody known has paid, or got, goes back as it came: there is no credit to add it to. */
function withoutDeposit(order: Bill) {
  const deposit = order.compId ? 0 : depositLeft(order);
  // The change that he got at once stands among his payments, too.
  let left = deposit && sum([deposit, Math.max(0, sum([order.payMoney, -order.due]))]);
  const back = order.form.payways.toReversed().flatMap((way) => {
    const money = Number(way.payFlag) === 1 ? Math.min(left, amount(way.money)) : 0;
    left = sum([left, -money]);
    return money > 0 ? [{ ...way, money: -money }] : [];
  });
  if (!back.length) return order;
  const payMoney = sum([order.payMoney, ...back.map(({ money }) => money)]);
  const form = { ...order.form, payways: [...order.form.payways, ...back] };
  const paidBack = { ...order, payMoney, form };
  return { ...paidBack, laterMoney: laterMoneyOf(order, paidBack, 'today') };
}

/** Nothing more is expected, whatever has come. */
export const closeOrder =
  (kind: OrderKind): Handler =>
  ({ id, seen }, session) => {
    const order = ownOrder(kind, id, session);
    // A delivery leaves the order's version as it was.
    if (![undefined, delivered(orderLines(order.id))].includes(seen?.deliverNum)) refuseOutdated();
    const { payMoney, form, laterMoney } = withoutDeposit(order);
    const state = { doneFlag: ORDER.closed, diffNum: 0 };
    const closed = update(
      kind,
      order.id,
      { payMoney, form, laterMoney, ...state },
      session,
    ) as Bill;
    if (payMoney !== order.payMoney) {
      const mayPayBack = [Features.sale.refund, Features.saleOrder.invalidate];
      if (kind === 'order' && !mayPayBack.some((right) => may(right, session))) {
        refuse('退款需要有“退款”权限的同事办理');
      }
      postBill(closed, session);
      checkOnlineAccounts(kind, closed);
    }
    return { val: closed.id };
  };
