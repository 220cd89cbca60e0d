/*
 * Answers the requests about paid customer ranks: creating, showing and disabling a rank, and
 * selling, listing and cancelling the bills for it. A submitted rank passes through `newRank`,
 * which refuses bad input and returns the cleaned fields to be stored. On the way out `shownRank`
 * adds coupon titles, both for ranks and for the benefits kept on a bill. The table at the end
 * ties each request name to its handler and, where one is set there, to the right it needs.
 */
import { Features } from '../../../src/core/rights/Features';
import { billList, seenBill } from '../../bill/billList';
import { checkPay, launchPay } from '../../bill/onlinePay';
import { allowBill } from '../../bill/readBill';
import { fullBill } from '../../bill/saleBill';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, everybody, may } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { caption } from '../../core/records/captions';
import { once } from '../../core/records/once';
import {
  dateText,
  find,
  get,
  list,
  listRecords,
  type Rec,
  save,
  update,
} from '../../core/records/record';
import { type CouponCount, givenKind } from '../../marketing/couponKinds';
import { sellInAdvance } from '../paidInAdvance';
import { cancelRank } from '../paidRanks';
import type { Benefits } from '../runningRanks';

const { vip, customer } = Features;

const MOST_MONTHS = 1200;

type Rank = Partial<Rec<'svip'>>;

/** A new rank; one that is sold stays as it is. */
function newRank(form: Rank, session: Session) {
  const { benefits = {} } = form;
  const name = String(form.name ?? '');
  const price = amount(form.price);
  const effectiveMonths = Number(form.effectiveMonths);
  // A missing, empty or zero `id` becomes NaN or 0 and counts as a new rank; any other is refused.
  if (Number(form.id)) refuse('付费会员等级不能修改');
  if (!name.trim()) refuse('请输入名称');
  if (!Number.isInteger(effectiveMonths) || effectiveMonths < 1 || effectiveMonths > MOST_MONTHS) {
    refuse('有效期至少1个月');
  }
  const { discount, score = 0, giftMoney = 0, coupons = [] } = benefits;
  // Blank means no discount. The blanks have to be sorted out first, because `Number(null)` and
  // `Number('')` are 0, which the next check refuses.
  const hasDiscount = discount !== undefined && discount !== null && discount !== '';
  // The discount is a factor: 0.9 and 1 pass, 0 and 1.2 don't. The negated form also catches NaN
  // from text that is no number.
  if (hasDiscount && !(Number(discount) > 0 && Number(discount) <= 1))
    refuse('折扣须大于0且不超过10折');
  if ([price, amount(score), amount(giftMoney)].some((number) => !(number >= 0))) {
    refuse('金额和积分不能小于0');
  }
  // Keeps the id that `givenKind` returns and turns the count into a number, so "2" is stored as
  // 2; 0 and 1.5 are refused.
  const given = (coupons as CouponCount[]).map(({ couponId, num }) => {
    if (!Number.isInteger(Number(num)) || Number(num) < 1) refuse('请输入优惠券数量');
    return { couponId: givenKind(couponId, session).id, num: Number(num) };
  });
  // Benefits that are zero or empty are left out. A discount of "0.9" with score 0 and no coupons
  // is stored as just `{ discount: 0.9 }`.
  const promised: Benefits = {
    ...(hasDiscount && { discount: Number(discount) }),
    ...(amount(score) && { score: amount(score) }),
    ...(amount(giftMoney) && { giftMoney: amount(giftMoney) }),
    ...(given.length && { coupons: given }),
  };
  return { name, price, effectiveMonths, benefits: promised, rem: String(form.rem ?? '') };
}

/** Coupons with the names by which people know them. */
function shownRank(rank: Rank, session: Session) {
  const coupons = (rank.benefits?.coupons as CouponCount[] | undefined)?.map((entry) => ({
    ...entry,
    title: find('coupon', entry.couponId, session)?.title ?? '',
  }));
  return { ...rank, benefits: { ...rank.benefits, ...(coupons && { coupons }) } };
}

/** Who has a rank by now, the first to lose it at the top. */
const holders: Handler<Fields<'svipId' | 'searchToken'> & Paged> = (
  { svipId, ...form },
  session,
) => {
  const mayCall = may(customer.checkPhone, session);
  const days = { svipFromLte: dateText(), svipToGte: dateText(), flag: 1 };
  // The days come after the form, so a request can't replace them. An empty or zero `svipId` is
  // dropped, which asks for the holders of all ranks.
  const asked = { ...form, ...days, ...(Number(svipId) > 0 && { svipId }) };
  return listRecords('svipBill', asked, session, {
    orderBy: 'svipTo',
    search: ['compId', 'svipName'],
    optional: ['svipFromLte', 'svipToGte', 'svipId'],
    each({ id, compId, svipName, svipFrom, svipTo }) {
      const known = find('sc_user_cust', compId, session);
      const { mobile = '', avatar = '' } = known ?? {};
      const compName = caption('compId', compId, session);
      // Without the right to see numbers, `mobile` is missing from the row altogether instead of
      // being blank.
      const who = { compId, compName, avatar, ...(mayCall && { mobile }) };
      return { id, ...who, svipName, svipFrom, svipTo };
    },
  });
};

const rankBill: Handler<Fields<'id'>> = ({ id }, session) => {
  const bill = seenBill('svipBill', id, session);
  const full = fullBill(bill, session);
  // Shows the benefits stored on the bill, not those of the rank. The object passed in has only
  // `benefits`, so nothing else in `main` is overwritten.
  return { ...full, main: { ...full.main, ...shownRank({ benefits: bill.benefits }, session) } };
};

/**
 * Disabling a rank sets its `flag` to 0 and keeps the record. Starting an online payment needs
 * `chargeAdd`, while checking on it is open to everybody.
 */
export default {
  'vx-rofa-svip-save': allow(
    vip.edit,
    save('svip', 'name price effectiveMonths benefits rem', newRank),
  ),
  'vx-rofa-svip-getFull': ({ id }, session) => shownRank(get('svip', id, session), session),
  'vx-rofa-svip-list': list('svip', { ignore: ['pageNum'], each: shownRank }),
  'vx-rofa-svip-disable': allow(
    vip.edit,
    once(({ id }, session) => ({ val: update('svip', Number(id), { flag: 0 }, session).id })),
  ),
  'vx-rofa-svip-custList': allow(customer.query, holders),
  'vx-rofa-svipBill-saveBill': allowBill('svipBill', customer.chargeAdd, sellInAdvance('svipBill')),
  'vx-rofa-svipBill-list': allow(customer.chargeCheck, billList('svipBill')),
  'vx-rofa-svipBill-getFull': rankBill,
  'vx-rofa-svipBill-cancel': allow(vip.svip_record_disable, once(cancelRank)),
  'vx-rofa-svipBill-launchMisOnlinePay': allow(customer.chargeAdd, launchPay('svipBill')),
  'vx-rofa-svipBill-checkMisPayFlag': allow(everybody, checkPay('svipBill')),
} satisfies Handlers;
