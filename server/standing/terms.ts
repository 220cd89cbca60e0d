import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import type { Session } from '../core/people/session';
import { type CashTerms, cashTerms, ruleInForce } from '../marketing/cashBack';
import { planFor, plannedCoupons } from '../marketing/couponPlans';
import { rewardTerms } from '../marketing/referralRewards';

/** What a sale promises, by the rules of its day, and what has become of it. */
export interface SaleTerms {
  cash?: {
    rule?: CashTerms;
    /** What it has brought beyond the rule: the shop corrects that by hand. Beside `aside` it is all that he keeps. */
    more?: number;
    /** Where its customer was changed: who has its cash. */
    heldBy?: number;
    /** What it promises him once he is on it again. */
    aside?: { rule?: CashTerms; more?: number };
  };
  coupons?: {
    plan?: NonNullable<ReturnType<typeof planFor>>;
    isGiven?: boolean;
    /** Those that the customer had to give back. */
    taken?: number[];
  };
  reward?: ReturnType<typeof rewardTerms>;
  /** The coupons that paid it and are free again, since its goods came back. */
  couponsBack?: number[];
}

/** Of a plan only what decides about the coupons of this sale. */
function couponTerms(price: number, session: Session) {
  const plan = planFor('billedCoupsPlan', session);
  if (!plan || !plannedCoupons(plan, price, session).length) return undefined;
  const { planKind, ratio, roundMode, rules = [] } = plan;
  const reached = (rules as { treshold: unknown }[]).filter(
    ({ treshold }) => Number(treshold) <= price,
  );
  return { plan: { planKind, ratio, roundMode, rules: reached } as unknown as typeof plan };
}

/** The terms of a sale of today; none where it promises nothing. */
export function termsOfToday(form: SaleForm, price: number, session: Session) {
  const { main, details = [], giveBilledCash, giveCoupons, couponKeys = [] } = form;
  const compId = Number(main.compId);
  const { CollectionBill, SaleReturnBill } = BillRecordType;
  const isSale = ![CollectionBill, SaleReturnBill].some((type) => type === Number(main.srcType));
  if (!(compId > 0) || !isSale) return undefined;
  const rule = Number(giveBilledCash) === 1 ? ruleInForce(session) : undefined;
  const terms: SaleTerms = {
    cash: rule && { rule: cashTerms(rule, details, session) },
    coupons: Number(giveCoupons) === 1 ? couponTerms(price, session) : undefined,
    reward: rewardTerms(compId, session),
  };
  const isAny = Object.values(terms).some(Boolean) || couponKeys.length > 0;
  return isAny ? terms : undefined;
}
