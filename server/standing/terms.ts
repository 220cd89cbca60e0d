import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import type { Session } from '../core/people/session';
import { onlyFields } from '../core/records/onlyFields';
import { type CashTerms, cashTerms, ruleInForce } from '../marketing/cashBack';
import { planFor } from '../marketing/couponPlans';
import { hasGivenCoupons } from '../marketing/promotions';
import { rewardTerms } from '../marketing/referralRewards';

/** What a sale promises, by the rules of its day, and what has become of it. */
export interface SaleTerms {
  cash?: {
    rule?: CashTerms;
    /** What an older sale has brought besides, once all of it was paid. */
    more?: number;
  };
  /** The coupons of a delivery are those of its order, if that has brought any. */
  coupons?: { plan?: ReturnType<typeof planFor>; orderId?: number };
  reward?: ReturnType<typeof rewardTerms>;
  /** The coupons that paid it and are free again, since its goods came back. */
  couponsBack?: number[];
  /** The bill with which the vouchers that paid it came back. */
  vouchersBackOn?: number;
}

/** Of a plan only what decides about coupons. */
function couponTerms(session: Session) {
  const plan = planFor('billedCoupsPlan', session);
  return plan && { plan: onlyFields(plan, 'planKind ratio roundMode rules') as typeof plan };
}

/** The terms of a sale of today; none where it promises nothing. */
export function termsOfToday(form: SaleForm, session: Session) {
  const { main, details = [], giveBilledCash, giveCoupons, couponKeys = [] } = form;
  const compId = Number(main.compId);
  const { CollectionBill, OrderBill, SaleReturnBill } = BillRecordType;
  const isSale = ![CollectionBill, SaleReturnBill].some((type) => type === Number(main.srcType));
  if (!(compId > 0) || !isSale) return undefined;
  const orderId = Number(main.srcType) === OrderBill ? Number(main.relBillId) : 0;
  const rule = Number(giveBilledCash) === 1 ? ruleInForce(session) : undefined;
  const terms: SaleTerms = {
    cash: rule && { rule: cashTerms(rule, details, session) },
    coupons:
      orderId > 0 && hasGivenCoupons(orderId)
        ? { orderId }
        : Number(giveCoupons) === 1
          ? couponTerms(session)
          : undefined,
    reward: rewardTerms(compId, session),
  };
  const isAny = Object.values(terms).some(Boolean) || couponKeys.length > 0;
  return isAny ? terms : undefined;
}
