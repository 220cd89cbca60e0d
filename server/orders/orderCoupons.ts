import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { annotate } from '../core/records/record';
import { bringCoupons, planFor } from '../marketing/couponPlans';
import { hasGivenCoupons } from '../marketing/promotions';
import { customerAccount } from '../standing/standingOf';
import { deliveriesOf, depositLeft } from './orderDeliveries';

const PLAN = 'billedCoupsPlan';

/**
 * An order brings the coupons for what is paid of its goods: in advance, and once they came, as long as their customer
 * has them.
 */
export function settleOrderCoupons(order: Bill, session: Session) {
  const sales = deliveriesOf(order.id);
  const standings = sales.length ? customerAccount(order.compId).bills : undefined;
  const paid = sales.map(({ id }) => standings?.get(id)?.paid.money ?? 0);
  const isOpen = order.flag === 1 && !((order.doneFlag ?? 0) >= 2);
  const money = Math.min(order.due, sum([isOpen ? depositLeft(order) : 0, ...paid]));
  bringCoupons(order, { money, owed: 0 }, PLAN, session, order.terms?.coupons?.plan);
}

/** Where enough was paid for them, an order brings its coupons at once, and otherwise with its goods. */
export function giveForOrder(order: Bill, session: Session) {
  const { id, due, payMoney, compId, form } = order;
  const plan = planFor(PLAN, session);
  if (!plan || Number(form.giveCoupons) !== 1 || !compId) return;
  const money = Math.min(due, payMoney);
  bringCoupons(order, { money, owed: sum([due, -money]) }, PLAN, session, plan);
  if (hasGivenCoupons(id)) annotate('order', id, { terms: { coupons: { plan } } }, session);
}
