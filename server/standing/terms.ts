import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { onlyFields } from '../core/records/onlyFields';
import { dateText, find } from '../core/records/record';
import { type CashTerms, cashTerms, coveredOf, ruleInForce } from '../marketing/cashBack';
import { planFor } from '../marketing/couponPlans';
import { mayHaveCoupons } from '../marketing/mayHaveCoupons';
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
function termsOfToday(form: SaleForm, session: Session) {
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

/** Goods that were on a sale before earn by the rule of its day, others by that of today. */
function cashFor({ details = [] }: SaleForm, old: Bill, today?: CashTerms) {
  const rule = old.terms?.cash?.rule as CashTerms | undefined;
  if (!rule) return rule;
  const known = new Set(linesOf(old.id).map((line) => line.tenantSpuId));
  // Older sales don't say which of them earn.
  if (!rule.styles && details.every((line) => known.has(Number(line.tenantSpuId)))) return rule;
  const earns = (style: number) => {
    const { styles } = (known.has(style) ? rule : today) ?? {};
    return !styles || styles.includes(style);
  };
  return { ...rule, ...coveredOf(details, ({ tenantSpuId }) => earns(Number(tenantSpuId))) };
}

/**
 * A sale keeps the terms of its day. A name that comes on that day brings all that it promises, a later one nothing; and
 * who has brought another customer is rewarded by the rule of today.
 */
export function termsOf(
  form: SaleForm,
  old: Bill | undefined,
  isAnew: boolean,
  session: Session,
): SaleTerms | undefined {
  const today = termsOfToday(form, session);
  if (!old || isAnew) return today;
  const terms = old.terms as SaleTerms | undefined;
  const isNameless = !old.compId && !terms;
  if (isNameless && old.createdDate.startsWith(dateText())) {
    const customer = find('sc_user_cust', form.main.compId, session);
    // Pages let no changed sale bring coupons, and this one has brought nobody any.
    const giveCoupons = customer && mayHaveCoupons(customer, session) ? 1 : 0;
    return termsOfToday({ ...form, giveCoupons }, session);
  }
  const wasOthers = !isNameless && old.compId !== Number(form.main.compId);
  const reward = wasOthers ? today?.reward : terms?.reward;
  if (!terms && !reward && !form.couponKeys?.length) return undefined;
  const cash = terms?.cash && { ...terms.cash, rule: cashFor(form, old, today?.cash?.rule) };
  return { ...terms, cash, reward };
}
