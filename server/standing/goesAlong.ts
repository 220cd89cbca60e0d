import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { dueCoupons } from '../marketing/couponPlans';
import { factsFor } from './facts';
import { cashBackBill } from './givenCash';
import { cashDue, couponsPaidFor, promisingSale } from './settle';
import { type BillFacts, NOTHING_PAID, type Returned, standingsOf } from './standing';

/** No bill has it yet. */
const NEXT_BILL = Number.MAX_SAFE_INTEGER;

/**
 * What goes along if these pieces of a sale come back: how much cash of this one and of others whose goods were exchanged
 * for them, and whether the sale keeps no coupon.
 */
export function goesAlong(sale: Bill, returned: Returned[], session: Session) {
  const facts = factsFor(sale.compId, [sale.id]);
  const owed = standingsOf(facts).get(sale.id)?.owed ?? 0;
  const refund: BillFacts = {
    id: NEXT_BILL,
    price: 0,
    money: Math.min(owed, sum(returned.map(({ money }) => money))),
    gift: 0,
    letOff: 0,
    settledBy: 0,
    settledAs: null,
    isRefund: false,
    returned,
    unknownGoods: 0,
  };
  const standings = standingsOf([...facts, refund]);
  const cash = facts.flatMap(({ id, settledAs }) => {
    const standing = standings.get(id);
    const given = settledAs !== null && standing && cashBackBill(id)?.giftsMoney;
    return given ? sum([given, -cashDue(promisingSale(standing, session))]) : [];
  });
  const own = standings.get(sale.id);
  const promising = own && promisingSale(own, session);
  const paid = promising ? couponsPaidFor(promising) : NOTHING_PAID;
  const plan = promising?.terms.coupons?.plan;
  // Older sales may not know for how much they gave theirs.
  const keeps = plan ? dueCoupons(plan, paid, session).length > 0 : paid.money > 0;
  return { cash: Math.max(0, sum(cash)), coupons: !keeps };
}
