/*
 * Answers the requests about sale orders: saving, listing, loading, delivering, closing and
 * cancelling them. The exported table maps each method name to a handler; those that change an
 * order are wrapped in a rights check, and the shared bill code serves them all under the kind
 * 'order'. Two answers are put together here: the form for delivering what is still open, and the
 * list with its money split by payment channel.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { Features } from '../../src/core/Features';
import { cancel, saveBill } from '../bill';
import { accountSums, billList } from '../billList';
import { withCaptions } from '../captions';
import { closeOrder, fullOrder } from '../orders';
import { roundMoney } from '../record';
import { addOrEdit, allow } from '../rights';
import type { Form, Handler } from '../session';

const { saleOrder } = Features;

/** What of an order is still to come, as the form of its delivery. */
const undelivered: Handler = ({ id }, session) => {
  const { main, details, payways, fin } = fullOrder('order', id, session);
  // The order's id lives on as relBillId, while its version, number and hash key are dropped, so
  // the form starts a new bill that merely points back to the order.
  const { id: relBillId, ver: _ver, billNo: _no, hashKey: _key, ...head } = main;
  const lines = details.map((line: Form) => {
    // Ordered 10 and delivered 4 leaves 6; delivered 12 leaves 0 instead of -2, and the filter
    // below then drops the line.
    const unDeliveryNum = Math.max(0, line.num - line.deliverNum);
    return {
      ...line,
      id: undefined,
      relBillDetId: line.id,
      orderNum: line.num,
      orderDeliverNum: line.deliverNum,
      currDeliverNum: unDeliveryNum,
      unDeliveryNum,
    };
  });
  const open = lines.filter(({ unDeliveryNum }: Form) => unDeliveryNum > 0);
  return {
    main: { ...head, srcType: 2, relBillId },
    details: withCaptions(open, session),
    payways,
    fin,
  };
};

/** Under which name the orders' list sums up the money of an account, by its channel. */
const PAID: Record<number, string> = {
  [AccountsTypes.CASH]: 'pay1',
  [AccountsTypes.CARD]: 'pay2',
  [AccountsTypes.ALIPAY]: 'pay5',
  [AccountsTypes.WECHAT]: 'pay6',
};

const listOrders: Handler = (form, session) => {
  const found = billList('order', { sum: ['totalMoney', 'totalNum', 'payMoney', 'deliverNum'] })(
    form,
    session,
  ) as { sum: Form };
  const paid: Record<string, number> = {};
  for (const { chanId, money } of accountSums('order', form, session)) {
    const name = PAID[chanId];
    // Accounts of one channel add up: two cash accounts with 30 and 20 give a pay1 of 50. A
    // channel without a name in PAID is left out.
    if (name) paid[name] = roundMoney((paid[name] ?? 0) + money);
  }
  return { ...found, sum: { ...found.sum, ...paid } };
};

export default {
  'vx-rofa-saveSaleOrder': allow(addOrEdit(Features.sale.add, saleOrder.edit), saveBill('order')),
  'vx-rofa-sales-order-list': listOrders,
  'vx-rofa-loadOrderDetails': (form, session) => fullOrder('order', form.id, session),
  'vx-rofa-loadUnDeliveryData': undelivered,
  'vx-rofa-orderDone': allow(saleOrder.done, closeOrder('order')),
  'vx-rofa-orderCancellation': allow(saleOrder.invalidate, cancel('order')),
} satisfies Record<string, Handler>;
