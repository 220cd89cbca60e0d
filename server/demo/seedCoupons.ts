/*
 * Creates the demonstration shop's coupon kinds and puts some of them into customers' hands. `add`
 * makes each kind, and `issueCoupons` then hands a few out by position in the customer list. How
 * far it gets depends on how many customers exist: with none at position 160 or beyond, it returns
 * before the last two kinds, the purse and the stopped plans. `fillPurse` also needs a customer
 * coupon that is already in the used state, so bills that use coupons have to exist by then for it
 * to add anything.
 */
import type { Session } from '../core/people/session';
import { annotate, dateText, insert, type Rec, records } from '../core/records/record';
import { COUPON_KIND_STATE, newCoupon } from '../marketing/couponKinds';
import { savePlan } from '../marketing/couponPlans';
import { grantCoupons, issueCoupons, RECEIVE_CHANNEL } from '../marketing/grantCoupons';
import { voidHeld } from '../marketing/heldCoupons';
import { COUPON_STATE } from '../marketing/promotions';

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * A negative number gives a past day: `inDays(-40)` is the date forty days ago.
 */
const inDays = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

/**
 * The amount comes first, then the bill value it needs: `off(40, 300)` is 40 off from 300.
 */
const off = (money: number, from: number) => ({
  execDto: { execType: 5, execNum: money },
  groupValueLimit: from,
});
const afterReceipt = (days: number) => ({
  effectPeriodType: 1,
  receiveEffectPeriod: days,
  receiveEffectPeriodUnit: 2,
});
/**
 * Whole days at both ends: `between(0, 1)` runs from the start of today to the last second of
 * tomorrow.
 */
const between = (from: number, to: number) => ({
  effectPeriodType: 0,
  effectiveDate: `${inDays(from)} 00:00:00`,
  expiresDate: `${inDays(to)} 23:59:59`,
});

/** Customers whom no bill of the demonstration shop needs without coupons. */
const HOLDERS = { from: 150, to: 158 };
/**
 * The upper bound is left out by `slice`, so these are positions 160 to 219, and none of them is
 * also in `HOLDERS`.
 */
const MANY_HOLDERS = { from: 160, to: 220 };
const CHOSEN_GOODS = 8;

/** A coupon of each kind and state, some of them in customers' hands, and what new customers get. */
export function seedCoupons(session: Session) {
  // `state` is spread over the result of `newCoupon`, so it wins over whatever that derived from
  // the form.
  const add = (form: object, state: object = {}): Rec<'coupon'> =>
    insert('coupon', { ...newCoupon({ bizType: 0, ...form }, session), ...state }, session);

  const classic = add({ title: '满300减40', ...off(40, 300), ...afterReceipt(30) });
  // The chosen goods all share the class of the first ordinary style. Without such a style, taking
  // `classId` throws, so the goods must be seeded before.
  const [first] = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session);
  const { classId } = first;
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0, classId }, session);
  const discount = add({
    title: '指定款85折',
    execDto: { execType: 1, execNum: 8.5 },
    groupValueLimit: 0,
    spuRange: 3,
    spuList: goods.slice(0, CHOSEN_GOODS).map(({ id }) => ({ spuId: id })),
    ...between(0, 60),
  });
  const claimed = { sendType: 2, totalQuantity: 200, getLimit: 1 };
  add({ title: '扫码领20元', ...off(20, 199), ...afterReceipt(7), ...claimed });
  add(
    { title: '开业满100减10', ...off(10, 100), ...afterReceipt(30) },
    { flag: COUPON_KIND_STATE.stopped },
  );
  // `newCoupon` is given a window of today and tomorrow; the past one, from 40 to 10 days ago,
  // replaces it only afterwards.
  const over = add(
    { title: '上月满500减80', ...off(80, 500), ...between(0, 1) },
    between(-40, -10),
  );

  const customers = records('sc_user_cust', { flag: 1 }, session).map(({ id }) => id);
  const custIds = customers.slice(HOLDERS.from, HOLDERS.to);
  if (custIds.length) {
    const given = [classic, discount].map(({ id }) => ({ couponId: id, custIds }));
    issueCoupons(given, session);
  }

  const welcome = add({ title: '新客满500减50', bizType: 2, ...off(50, 500), ...afterReceipt(30) });
  const execs = [{ id: welcome.id, num: 1 }];
  savePlan('newUserCoupPlan', { shopIds: [-1], execs }, session);

  const many = customers.slice(MANY_HOLDERS.from, MANY_HOLDERS.to);
  // The purse and the stopped plans need `large`, which is only made when somebody can hold it.
  if (!many.length) return;
  const large = add({ title: '会员满1000减100', ...off(100, 1000), ...afterReceipt(60) });
  issueCoupons([{ couponId: large.id, custIds: many }], session);
  const inBirthMonth = { effectPeriodType: 3, receiveEffectPeriodUnit: 1 };
  const birthday = add({ title: '生日月减50', bizType: 1, ...off(50, 1000), ...inBirthMonth });
  fillPurse({ large, over, welcome, birthday }, session);
  addStoppedRules({ large, classic, birthday }, session);
}

/** Whoever used a coupon once has others in every state, each from another occasion. */
function fillPurse(
  { large, over, welcome, birthday }: Record<string, Rec<'coupon'>>,
  session: Session,
) {
  const [used] = records('custCoupon', { flag: COUPON_STATE.used }, session);
  if (!used) return;
  const { custId } = used;
  const give = (coupon: Rec<'coupon'>, channel: number, daysAgo: number) => {
    grantCoupons({ coupon, custIds: [custId], channel }, session);
    // The customer may hold this coupon from an earlier issue, so the last record is taken as the
    // one just granted. That relies on records coming in the order of their insertion.
    const { id } = records('custCoupon', { custId, coupId: coupon.id }, session).at(
      -1,
    ) as Rec<'custCoupon'>;
    annotate('custCoupon', id, { createdDate: `${inDays(-daysAgo)} 10:20:00` }, session);
    return id;
  };
  // Each call uses another channel and another age, and the last one is voided at once through the
  // id that `give` returns.
  give(large, RECEIVE_CHANNEL.byHand, 2);
  give(birthday, RECEIVE_CHANNEL.birthday, 5);
  give(over, RECEIVE_CHANNEL.recharge, 35);
  voidHeld([give(welcome, RECEIVE_CHANNEL.newCustomer, 12)], session);
}

/** One of each kind that isn't there yet. In force they would add to every sale. */
function addStoppedRules(
  { large, classic, birthday }: Record<string, Rec<'coupon'>>,
  session: Session,
) {
  const some = ({ id }: Rec<'coupon'>, num = 1) => ({ id, num });
  const plans = {
    billedCoupsPlan: {
      includeSpecial: true,
      rules: [
        { treshold: '200', coupons: [some(classic, 2)] },
        { treshold: '500', coupons: [some(classic, 3), some(large, 2)] },
      ],
    },
    billRatioCoupPlan: { ratio: 0.05, roundMode: 1 },
    memberDayCoupPlan: { triggerTime: 8, execs: { '-2': [some(classic)] } },
    birthdayCoupPlan: { triggerTime: 5, eventPeriodUnit: 1, execs: [some(birthday)] },
  };
  for (const [planKind, rule] of Object.entries(plans)) {
    // `flag: 0` stands after the spread rule, so no entry of `plans` can put itself in force.
    insert('couponPlan', { planKind, shopIds: [-1], ...rule, flag: 0 }, session);
  }
}
