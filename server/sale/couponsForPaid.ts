import { sum } from '../core/amounts';
import type { Bill } from '../core/billKinds';
import { annotate } from '../core/record';
import type { Session } from '../core/session';
import { giveCoupons, planFor, plannedCoupons } from '../marketing/couponPlans';
import { voidGivenCoupons } from '../marketing/promotions';
import { owedOf, ownPrice, salesRepaidBy } from './cashForPaid';
import { returnedOf } from './goodsLeft';

/** The plan of a sale's day, and for how much money it has brought coupons so far. */
interface CouponTerms {
  plan: NonNullable<ReturnType<typeof planFor>>;
  paid: number;
}

const paidOf = (sale: Bill, session: Session) => sum([ownPrice(sale), -owedOf(sale, session)]);

const namesOf = ({ plan, paid }: CouponTerms, session: Session) =>
  JSON.stringify(
    plannedCoupons(plan, paid, session).map(({ coupon, num }) => [coupon.id, coupon.title, num]),
  );

function noteTerms(paid: number, sale: Bill, plan: ReturnType<typeof planFor>, session: Session) {
  const couponTerms = plan && paid < ownPrice(sale) ? { plan, paid } : undefined;
  if (couponTerms || sale.couponTerms) annotate('sale', sale.id, { couponTerms }, session);
}

/** Coupons for what is paid of a new sale. */
export function giveSaleCoupons(sale: Bill, session: Session) {
  const plan = planFor('billedCoupsPlan', session);
  const paid = paidOf(sale, session);
  giveCoupons(sale, paid, 'billedCoupsPlan', session, plan);
  noteTerms(paid, sale, plan, session);
}

/** A debt was paid: what the whole sale brings takes the place of what its part has brought. */
export function followPaidCoupons(bill: Bill, given: Session) {
  for (const sale of salesRepaidBy(bill, 'couponTerms', given)) {
    const session = { ...given, shopId: sale.shopId };
    const { plan, paid }: CouponTerms = sale.couponTerms;
    const now = paidOf(sale, session);
    // With goods that came back the coupons have found their end already.
    if (now <= paid || returnedOf(sale.id).size) continue;
    if (namesOf({ plan, paid }, session) !== namesOf({ plan, paid: now }, session)) {
      voidGivenCoupons(sale.id, session);
      giveCoupons(sale, now, 'billedCoupsPlan', session, plan);
    }
    noteTerms(now, sale, plan, session);
  }
}
