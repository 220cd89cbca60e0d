import { isOnline } from '../../src/bill/payment/onlineWays';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { noteEdit } from '../bill/billChanges';
import { keptParts } from '../bill/billForm';
import { linesOf } from '../bill/billLines';
import { seenBill } from '../bill/billList';
import { isStored } from '../bill/billMoney';
import { withChannel } from '../bill/onlineMoney';
import { checkPayments } from '../bill/payments';
import { postBill } from '../bill/postBill';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { type Handler, refuse } from '../core/people/session';
import { amount, moneyOf, sum } from '../core/records/amounts';
import { dateText, find, update } from '../core/records/record';
import { settle } from '../standing/settle';
import { checkAwaited } from './deliveries';
import { unpaidOf } from './orderDeliveries';
import { ownOrder } from './orders';

/** An account stands on a bill once, whenever its money came. */
function added(known: SaleFormPayWay[], payways: SaleFormPayWay[]) {
  const sums = known.map((way) => {
    const more = payways.filter((one) => isSamePlace(one, way));
    return more.length ? { ...way, money: sum([amount(way.money), moneyOf(more)]) } : way;
  });
  return [...sums, ...payways.filter((way) => !known.some((one) => isSamePlace(way, one)))];
}

const isSamePlace = (way: SaleFormPayWay, other: SaleFormPayWay) =>
  Number(way.accountId) === Number(other.accountId) &&
  Number(way.typeId) === Number(other.typeId) &&
  Number(other.payFlag) === 1;

/** What he has with the shop is there already, and what comes online comes with the order itself. */
const isAtHand = (way: SaleFormPayWay) => amount(way.money) > 0 && !isStored(way) && !isOnline(way);

/** A customer pays more of his order while he waits for the goods: today's money, which pays for them alone. */
export const payOrder: Handler<Fields<'id'> & { payways?: SaleFormPayWay[] }> = (
  { id, payways: given = [] },
  session,
) => {
  const payways = given.map((way) => withChannel(way, session));
  const order = ownOrder('order', seenBill('order', id, session).id, session);
  checkAwaited('order', order);
  if (!payways.length || !payways.every(isAtHand)) refuse('支付方式有误');
  checkPayments('order', payways, undefined, session);
  for (const { accountId } of payways) {
    if (find('account', accountId, session)?.shopId !== order.shopId) refuse('资金账户不存在');
  }
  const money = moneyOf(payways);
  const unpaid = unpaidOf(order, session);
  if (money > unpaid) refuse(`订单只差${unpaid}元，不能多收`);
  const day = dateText();
  const today = payways.map((way) => ({
    accountId: Number(way.accountId),
    money: amount(way.money),
    day,
  }));
  const paid = {
    payMoney: sum([order.payMoney, money]),
    form: keptParts({ ...order.form, payways: added(order.form.payways, payways) }),
    ...(order.proDate < day && { laterMoney: [...(order.laterMoney ?? []), ...today] }),
  };
  const saved = update('order', order.id, paid, session) as Bill;
  const lines = linesOf(order.id);
  noteEdit('order', { bill: order, lines }, { bill: saved, lines }, session);
  postBill(saved, session);
  if (saved.compId) settle(saved, session);
  const { billNo, ver, createdDate } = saved;
  return { val: saved.id, billNo, ver, createdDate };
};
