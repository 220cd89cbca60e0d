import { cashBackBill } from '../bill/cashBackBill';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { dueCoupons } from '../marketing/couponPlans';
import { accountOf } from './account';
import { entriesOf } from './entries';
import { NEXT, type Returned } from './entry';
import { cashDue, changedSales, couponsPaidFor } from './settle';
import { NOTHING_PAID } from './standing';

/**
 * What goes along if these pieces of a sale come back: how much cash of this one and of others whose goods were exchanged
 * for them, and whether the sale keeps no coupon.
 */
export function goesAlong(sale: Bill, returned: Returned[], session: Session) {
  const entries = entriesOf(sale.compId, [sale.id]);
  const owed = accountOf(entries).bills.get(sale.id)?.owed ?? 0;
  const money = Math.min(owed, sum(returned.map((one) => one.money)));
  const { bills } = accountOf([...entries, { id: NEXT, money, returned }]);
  const changed = changedSales(entries, bills, session);
  const given = changed.map((one) => cashBackBill(one.sale.id)?.giftsMoney ?? 0);
  const cash = sum([...given, ...changed.map((one) => -cashDue(one))]);
  const own = changed.find((one) => one.sale.id === sale.id);
  const paid = own ? couponsPaidFor(own) : NOTHING_PAID;
  const plan = own?.terms.coupons?.plan;
  // Older sales may not know for how much they gave theirs.
  const keeps = plan ? dueCoupons(plan, paid, session).length > 0 : paid.money > 0;
  return { cash: Math.max(0, cash), coupons: !keeps };
}
