import { AccountsTypes } from '../../../src/bill/AccountsTypes';
import { Features } from '../../../src/core/rights/Features';
import { cancelBill, saveBill } from '../../bill/bill';
import { accountSums, billIds, billList } from '../../bill/billList';
import { keepingPurse, noteSpentMoney } from '../../bill/paidOut';
import { allowBill } from '../../bill/readBill';
import { tellOfEndedOrder } from '../../chain/tellOfOrder';
import type { Bill } from '../../core/billKinds';
import type { Fields } from '../../core/forms/form';
import type { Forms } from '../../core/forms/forms';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { isChosen } from '../../core/forms/isChosen';
import { addOrEdit, allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { askFirst } from '../../core/records/consent';
import { rows, value } from '../../core/records/db';
import { once } from '../../core/records/once';
import { annotate, get, roundMoney } from '../../core/records/record';
import { followRecharges } from '../../customer/rechargeSteps';
import { specOrder } from '../../goods/specOrder';
import { styleOf } from '../../goods/styles';
import { returnUsedCoupons, voidGivenCoupons, warnOfSpentGifts } from '../../marketing/promotions';
import { withinTerms } from '../../sale/termRights';
import { settle } from '../../standing/settle';
import { checkAwaited, ORDER } from '../deliveries';
import { settleOrderCoupons } from '../orderCoupons';
import { restOfOrder, unpaidOf } from '../orderDeliveries';
import { closeOrder, fullOrder, ownOrder } from '../orders';
import { payOrder } from '../payOrder';

const { saleOrder } = Features;

/** What of an order is still to come, as the form of its delivery. */
const undelivered: HandlerOf<'vx-rofa-loadUnDeliveryData', 'id'> = (form, session) => {
  const id = form.id ?? form.orderId;
  const { main, details, payways, fin } = fullOrder('order', id, session);
  const { id: relBillId, ver: relBillVer, billNo: relBillNo } = main;
  // A delivery begins with it, so whatever else became of the order stays out.
  const { compId, ownerId, ownerIds, shopId, rem, vxCaption } = main;
  const head = { compId, ownerId, ownerIds, shopId, rem, vxCaption };
  const lines = details.map((line) => {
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
  const open = lines.filter(({ unDeliveryNum }) => unDeliveryNum > 0);
  const order = get('order', relBillId, session) as Bill;
  checkAwaited('order', order);
  const rest = restOfOrder(order, session);
  // Books that nobody keeps have more pieces sold than there ever were.
  const pieces = value('SELECT sum(num) FROM styleStock WHERE shopId = ?', shopId);
  const keepsStock = Number(pieces) > 0;
  return {
    main: { ...head, ...rest, keepsStock, srcType: 2, relBillId, relBillVer, relBillNo },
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

const listOrders: HandlerOf<'vx-rofa-sales-order-list'> = (form, session) => {
  const found = billList('order', { sum: ['totalMoney', 'totalNum', 'payMoney', 'diffNum'] })(
    form,
    session,
  ) as { rows: Bill[]; sum: Record<string, number> };
  const { totalNum = 0, diffNum = 0, ...sums } = found.sum;
  const paid: Record<string, number> = {};
  for (const { chanId, money } of accountSums('order', form, session)) {
    const name = PAID[chanId];
    if (name) paid[name] = roundMoney((paid[name] ?? 0) + money);
  }
  // Nobody waits for the rest of an order that was finished early: only what is awaited hasn't gone out.
  const deliverNum = roundMoney(totalNum - diffNum);
  const shown = found.rows.map((order) => ({
    ...order,
    unpaid: unpaidOf(get('order', order.id, session) as Bill, session),
  }));
  return { ...found, rows: shown, sum: { ...sums, totalNum, deliverNum, ...paid } };
};

/** What becomes of a cancelled order's coupons. */
function endCoupons(
  id: number,
  form: Fields<'returnUsedCoupons' | 'deleteGrantCoupons'>,
  session: Session,
) {
  if (isChosen(form.returnUsedCoupons)) returnUsedCoupons(id, session);
  if (isChosen(form.deleteGrantCoupons)) voidGivenCoupons(id, session);
}

const finish: HandlerOf<'vx-rofa-orderDone'> = (form, session) => {
  const reply = closeOrder('order')(form, session) as { val: number };
  const order = get('order', reply.val, session) as Bill;
  // What is left of its deposit pays his debts.
  if (order.compId) settle(order, session);
  followRecharges(order.compId, session);
  if (order.terms) settleOrderCoupons(order, session);
  tellOfEndedOrder(order, session);
  return reply;
};

const cancelOrder: HandlerOf<'vx-rofa-orderCancellation'> = (form, session) => {
  const order = ownOrder('order', form.id, session) as Bill;
  if (order.doneFlag) refuse('订单已发货或已完成，不能作废');
  const gifts = warnOfSpentGifts(order.id, session);
  const spent = noteSpentMoney(order, session);
  const cancelled = keepingPurse(order, session, () =>
    cancelBill('order', order.id, session, form.moneyDay),
  );
  askFirst([...spent(), ...gifts], form);
  endCoupons(cancelled.id, form, session);
  tellOfEndedOrder(cancelled, session);
  return { val: cancelled.id };
};

/** When the customer can count on the rest of his goods. */
const expectOn: Handler = ({ id, expectDate }, session) => {
  const order = ownOrder('order', id, session);
  if (order.doneFlag >= ORDER.complete) refuse('订单已全部发货或已完成');
  if (!/^\d{4}-\d\d-\d\d$/.test(String(expectDate))) refuse('日期不正确');
  // Whoever has the order open may go on with it.
  return { val: annotate('order', order.id, { expectDate }, session).id };
};

interface GoodsSum {
  tenantSpuId: number;
  colorId?: number;
  sizeId?: number;
  orderNum: number;
  undeliverNum: number;
}

/**
 * What the orders of a list come to by style, or by the colours and sizes of one style. Nobody waits
 * for the rest of an order that was cancelled or finished early.
 */
const sumGoods: Handler<Forms['vx-rofa-sales-order-list'] & Fields<'ofStyle'>> = (
  { ofStyle, ...form },
  session,
) => {
  const group = ofStyle ? 'tenantSpuId, colorId, sizeId' : 'tenantSpuId';
  const found = rows<GoodsSum>(
    `SELECT ${group}, sum(num) orderNum, sum(isAwaited * max(0, num - done)) undeliverNum FROM (
       SELECT line.tenantSpuId, line.colorId, line.sizeId, line.num,
         rec.flag = 1 AND ifnull(json_extract(rec.data, '$.doneFlag'), 0) < ${ORDER.closed} isAwaited,
         ifnull((SELECT sum(num) FROM line own
           WHERE own.relId > 0 AND own.relId = line.id AND own.flag = 1), 0) done
       FROM line JOIN rec ON rec.id = line.bill
       WHERE line.bill IN (SELECT value FROM json_each(?))
         AND (? = 0 OR line.tenantSpuId = ?))
     GROUP BY ${group} ORDER BY undeliverNum DESC, orderNum DESC, tenantSpuId`,
    JSON.stringify(billIds('order', form, session)),
    Number(ofStyle) || 0,
    Number(ofStyle) || 0,
  );
  if (ofStyle) found.sort(specOrder(session));
  const named = found.map((row) => {
    const style = styleOf(row.tenantSpuId, session);
    return { ...row, dresName: style?.name ?? '', dresCode: style?.code ?? '' };
  });
  return { rows: withCaptions(named, session) };
};

export default {
  'vx-rofa-saveSaleOrder': allowBill(
    'order',
    addOrEdit(Features.sale.add, saleOrder.edit),
    withinTerms('order', saveBill('order')),
  ),
  'vx-rofa-sales-order-list': listOrders,
  'vx-rofa-sales-order-goodsSum': sumGoods,
  'vx-rofa-sales-order-expectDate': allow(saleOrder.delivery, expectOn),
  'vx-rofa-loadOrderDetails': (form, session) => fullOrder('order', form.id, session),
  'vx-rofa-loadUnDeliveryData': undelivered,
  'vx-rofa-sales-order-pay': allow(Features.sale.add, once(payOrder)),
  'vx-rofa-orderDone': allow(saleOrder.done, once(finish)),
  'vx-rofa-orderCancellation': allow(saleOrder.invalidate, once(cancelOrder)),
} satisfies Handlers;
