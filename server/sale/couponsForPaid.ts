import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { annotate } from '../core/records/record';
import { giveCoupons, planFor, plannedCoupons } from '../marketing/couponPlans';
import { owedOf, ownPrice, salesRepaidBy } from './cashForPaid';
import { returnedOf } from './goodsLeft';

type Plan = ReturnType<typeof planFor>;

const give = (sale: Bill, plan: Plan, session: Session) =>
  giveCoupons(sale, ownPrice(sale), 'billedCoupsPlan', session, plan);

/** What is paid of a sale is worth the same coupons as all of it. */
function isEarned(sale: Bill, plan: Plan, session: Session) {
  const price = ownPrice(sale);
  const [paid, whole] = [sum([price, -owedOf(sale, session)]), price].map((money) =>
    JSON.stringify(
      plannedCoupons(plan, money, session).map(({ coupon, num }) => [coupon.id, coupon.title, num]),
    ),
  );
  return paid === whole;
}

/** Coupons for a new sale. On credit they wait until they are paid for, by the plan of its day. */
export function giveSaleCoupons(sale: Bill, session: Session) {
  const plan = planFor('billedCoupsPlan', session);
  const isWanted = Number(sale.form.giveCoupons) === 1;
  const couponTerms = isWanted && !isEarned(sale, plan, session) ? plan : undefined;
  if (!couponTerms) give(sale, plan, session);
  if (couponTerms || sale.couponTerms) annotate('sale', sale.id, { couponTerms }, session);
}

/** A debt was paid, and with it perhaps the coupons of the sale that it came from. */
export function followPaidCoupons(bill: Bill, given: Session) {
  for (const sale of salesRepaidBy(bill, 'couponTerms', given)) {
    const session = { ...given, shopId: sale.shopId };
    const plan: Plan = sale.couponTerms;
    if (sale.id === bill.id || returnedOf(sale.id).size || !isEarned(sale, plan, session)) continue;
    // A later change of the sale says nothing of them.
    give({ ...sale, form: { ...sale.form, giveCoupons: 1 } }, plan, session);
    annotate('sale', sale.id, { couponTerms: undefined }, session);
  }
}
