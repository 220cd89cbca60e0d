import type { SaleForm } from '../../../src/bill/saleForm';
import { plus } from '../../../src/core/numbers/DecimalMath';
import { splitStored } from '../../bill/billMoney';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import type { Handler, Session } from '../../core/people/session';
import { dateText, type Rec, records } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { cashBackOf } from '../cashBack';
import { shownCoupons, withoutGoods } from '../couponKinds';
import { type CouponPlan, planFor, planInForce, plannedCoupons } from '../couponPlans';
import { actReductions, dueForCoupons, isCouponValid, ownCouponOff, termsOf } from '../promotions';

const usableCoupons: Handler<SaleForm> = (form, session) => {
  const custId = Number(form.main?.compId) || 0;
  const reduced = actReductions(form, session);
  const due = dueForCoupons(form, session);
  const proDate = String(form.main?.proDate ?? dateText()).slice(0, 10);
  const own = records('custCoupon', { custId }, session).filter((mine) =>
    isCouponValid(mine, proDate, Number(form.main?.id)),
  );
  const coupons = own.map((mine) => {
    const money = Math.min(due, ownCouponOff(mine, form, reduced, session).money);
    return { ...couponOf(mine, session), usableFlag: money > 0 ? 1 : 0, money };
  });
  const most = Math.max(...coupons.map(({ money }) => money));
  const best = coupons.filter(({ money }) => money > 0 && money === most);
  return { usableCoups: coupons, optiCoup: best.slice(0, 1) };
};

/** A customer's coupon with what its kind says. */
function couponOf(mine: Rec<'custCoupon'>, session: Session) {
  const coupon = termsOf(mine, session) ?? {};
  const { execType, execNum } = coupon.execDto ?? {};
  const limit = Number(coupon.groupValueLimit ?? 0);
  const effect = Number(execType) === 1 ? `${execNum}折` : `减${execNum}元`;
  return {
    ...coupon,
    ...mine,
    mineId: mine.id,
    cardType: Number(execType) === 1 ? 0 : 1,
    subTitle: say(limit ? `满${limit}元${effect}` : effect),
  };
}

/** The coupons that a bill of this amount would bring its customer. */
const promised =
  (plan: 'billedCoupsPlan' | 'rechargeCoupsPlan'): Handler<Fields<'details' | 'money'>> =>
  ({ details = [], money }, session) => {
    const amount = details.reduce(
      (sum: number, { price, buyNum }: Fields<'price' | 'buyNum'>) =>
        sum + Number(price) * Number(buyNum),
      Number(money) || 0,
    );
    const planned = plannedCoupons(planFor(plan, session), amount, session);
    const coupons = planned.map(({ coupon, num }) => ({ ...withoutGoods(coupon), num }));
    return { rows: shownCoupons(coupons, session) };
  };

/** Without a rule there is no cash back, and an empty answer says so. */
const cashBackTrial: HandlerOf<'vx-act-billedCashPlan-apply'> = (given, session) => {
  const { main, details = [], payways = [], fin } = given as Partial<SaleForm>;
  if (!main) return undefined;
  const { giftPaid } = splitStored(payways, Number(main.compId), session);
  const { verifyMoney = 0, balance = 0 } = fin ?? {};
  // What the customer will owe brings its cash when he pays it.
  const due = plus(main.totalMoney, verifyMoney, Math.min(0, balance));
  const trial = cashBackOf({ details, due, giftPaid }, session);
  return trial && { billedCashAmount: trial.money, calcProcessDigest: trial.steps };
};

export default {
  'vx-rofa-salesbill-usableCoups': usableCoupons,
  'vx-rofa-billedCoupsPlan-apply': promised('billedCoupsPlan'),
  'vx-rofa-rechargeCoupsPlan-apply': promised('rechargeCoupsPlan'),
  'vx-act-billedCashPlan-apply': cashBackTrial,
  'vx-rofa-findActOpenRecords': (_form, session) => {
    const isOpen = (planKind: CouponPlan) => Boolean(planInForce(planKind, session));
    return {
      billedCoupsPlan: isOpen('billedCoupsPlan'),
      billRatioCoupPlan: isOpen('billRatioCoupPlan'),
      rechargeCoupsPlan: isOpen('rechargeCoupsPlan'),
    };
  },
} satisfies Handlers;
