import { discountFrom } from '../../src/core/numbers/discount';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import {
  type Condition,
  dateText,
  find,
  get,
  type Rec,
  records,
  settingOf,
} from '../core/records/record';
import { say } from '../core/texts/say';
import { spuListOf } from '../goods/goodsRange';

/** States of a kind of coupon. Only that it was stopped is stored: the others follow from its days. */
export const COUPON_KIND_STATE = { inForce: 0, coming: 1, stopped: 2, over: 3 } as const;

/** How long a received coupon is valid. */
export const COUPON_VALIDITY = { fixedDays: 0, fromReceipt: 1, birthday: 3 } as const;

export const COUPON_EFFECT = { discount: 1, moneyOff: 5 } as const;

/** What a coupon promises: most are of a kind of the shop's, some were made for one sale. */
export type CouponTerms = Partial<Rec<'coupon'>>;

/** So many coupons of a kind. */
export interface CouponCount {
  couponId: number;
  num: number;
}

const dayOf = (date: unknown) => String(date ?? '').slice(0, 10);

export function couponState(coupon: CouponTerms) {
  if (coupon.flag === COUPON_KIND_STATE.stopped) return COUPON_KIND_STATE.stopped;
  if (Number(coupon.effectPeriodType ?? 1) !== COUPON_VALIDITY.fixedDays) {
    return COUPON_KIND_STATE.inForce;
  }
  const today = dateText();
  if (coupon.expiresDate && dayOf(coupon.expiresDate) < today) return COUPON_KIND_STATE.over;
  return dayOf(coupon.effectiveDate) > today ? COUPON_KIND_STATE.coming : COUPON_KIND_STATE.inForce;
}

const field = (name: string) => `json_extract(data, '$.${name}')`;

/** The kinds that are in one of these states, for a list. */
export function isInState(flags: unknown): Condition {
  const today = dateText();
  return [
    `CASE WHEN flag = ${COUPON_KIND_STATE.stopped} THEN ${COUPON_KIND_STATE.stopped}
      WHEN ifnull(${field('effectPeriodType')}, 1) <> ${COUPON_VALIDITY.fixedDays}
        THEN ${COUPON_KIND_STATE.inForce}
      WHEN substr(${field('expiresDate')}, 1, 10) < ? THEN ${COUPON_KIND_STATE.over}
      WHEN substr(${field('effectiveDate')}, 1, 10) > ? THEN ${COUPON_KIND_STATE.coming}
      ELSE ${COUPON_KIND_STATE.inForce} END IN (SELECT value FROM json_each(?))`,
    today,
    today,
    JSON.stringify(String(flags).split(',').map(Number)),
  ];
}

export const canBeGiven = (coupon: CouponTerms) =>
  ([COUPON_KIND_STATE.inForce, COUPON_KIND_STATE.coming] as number[]).includes(couponState(coupon));

/** A kind that can still be put into customers' hands; nobody gets one that was stopped or is over. */
export function givenKind(id: unknown, session: Session) {
  const coupon = get('coupon', id, session);
  if (!canBeGiven(coupon)) refuse(`优惠券“${coupon.title}”已停用或已过期，不能发放`);
  return coupon;
}

/** Coupons that a paid rank brings with it. */
const paidRankCoupons = (session: Session) =>
  new Set(
    rows<{ id: number }>(
      `SELECT json_extract(item.value, '$.couponId') id
       FROM rec, json_each(rec.data, '$.benefits.coupons') item
       WHERE kind = 'svip' AND unitId = ? AND flag = 1`,
      session.unitId,
    ).map(({ id }) => Number(id)),
  );

/** Coupons that a rule in force gives by itself, also to whoever brings friends. */
function plannedCoupons(session: Session) {
  const planned = rows<{ id: number }>(
    `SELECT DISTINCT item.value id FROM rec, json_tree(rec.data) item
     WHERE kind = 'couponPlan' AND unitId = ? AND rec.flag = 1
     AND item.key = 'id' AND (item.path LIKE '$.rules%' OR item.path LIKE '$.execs%')`,
    session.unitId,
  );
  const { rewards = [] } = settingOf('referralRewards', session);
  const rewarding = rewards
    .filter(({ flag, couponFlag }) => flag && couponFlag)
    .flatMap(({ coupon }) => coupon as CouponCount[]);
  return new Set(
    [...planned.map(({ id }) => id), ...rewarding.map((one) => one.couponId)].map(Number),
  );
}

/** Shows kinds as the application reads them: with their state and the names of their shops. */
export function couponReader(session: Session) {
  const shops = new Map(records('shop', {}, session).map(({ id, name }) => [id, name]));
  const ofPaidRanks = paidRankCoupons(session);
  const ofPlans = plannedCoupons(session);
  return <Kind extends CouponTerms>(coupon: Kind) => {
    const shopIds: number[] = (coupon.shopIds ?? [-1]).map(Number);
    const known = shopIds.filter((id) => shops.has(id));
    return {
      ...coupon,
      flag: couponState(coupon) as number,
      svipFlag: ofPaidRanks.has(Number(coupon.id)) ? 1 : 0,
      planFlag: ofPlans.has(Number(coupon.id)) ? 1 : 0,
      chainOrgs: {
        orgs: known.map((value) => ({ value })),
        ...(known.length && { orgsName: known.map((id) => shops.get(id)) }),
      },
    };
  };
}

export const shownCoupons = <Kind extends CouponTerms>(coupons: Kind[], session: Session) =>
  coupons.map(couponReader(session));

/** A kind for those who don't ask for its goods, which can be thousands. */
export const withoutGoods = ({ spuList: _goods, ...coupon }: CouponTerms) => coupon;

/** What a coupon without a name is called: what it takes off, and from which amount on. */
export function couponTitle({ groupValueLimit, execDto }: CouponTerms) {
  const { execType, execNum } = execDto;
  const limit = Number(groupValueLimit) ? `满${groupValueLimit}` : '无门槛';
  const isDiscount = Number(execType) === COUPON_EFFECT.discount;
  return say(limit + (isDiscount ? `打${execNum}折` : `减${execNum}`));
}

const isDay = (text: unknown) => /^\d{4}-\d\d-\d\d/.test(String(text)) && Date.parse(dayOf(text));

const isWithin = (given: unknown, least: number, most: number) =>
  Number.isInteger(Number(given)) && Number(given) >= least && Number(given) <= most;

const MOST_DAYS = 2000;
const BIRTHDAY_UNITS = [1, 2, 4];
const DAYS = 2;
/** From years to hours. */
const LONGEST_UNIT = 3;

function validityOf(form: CouponForm) {
  const type = Number(form.effectPeriodType);
  const { effectiveDate, expiresDate, receiveEffectPeriod, receiveEffectPeriodUnit } = form;
  if (type === COUPON_VALIDITY.fixedDays) {
    if (!isDay(effectiveDate) || !isDay(expiresDate)) refuse('请选择优惠券的有效日期');
    if (dayOf(effectiveDate) > dayOf(expiresDate)) refuse('开始日期不能晚于结束日期');
    if (dayOf(expiresDate) < dateText()) refuse('结束日期不能早于今天');
    return { effectPeriodType: type, effectiveDate, expiresDate };
  }
  const unit = Number(receiveEffectPeriodUnit ?? DAYS);
  if (type === COUPON_VALIDITY.birthday) {
    if (!BIRTHDAY_UNITS.includes(unit)) refuse('请选择优惠券的有效期');
    return { effectPeriodType: type, receiveEffectPeriodUnit: unit };
  }
  const isPeriod = isWithin(receiveEffectPeriod, 1, MOST_DAYS) && isWithin(unit, 0, LONGEST_UNIT);
  if (type !== COUPON_VALIDITY.fromReceipt || !isPeriod) {
    refuse('请设置优惠券的有效期');
  }
  const period = Number(receiveEffectPeriod);
  return { effectPeriodType: type, receiveEffectPeriod: period, receiveEffectPeriodUnit: unit };
}

function effectOf({ execDto, groupValueLimit }: CouponForm) {
  const execType = Number(execDto?.execType);
  const execNum = Number(execDto?.execNum);
  const limit = Number(groupValueLimit) || 0;
  const isDiscount = execType === COUPON_EFFECT.discount;
  if (!isDiscount && execType !== COUPON_EFFECT.moneyOff) refuse('优惠方式有误');
  if (!(execNum > 0) || limit < 0) refuse('请输入优惠金额');
  if (isDiscount && !(discountFrom('tenths', execNum) < 1)) refuse('折扣须小于10折');
  if (!isDiscount && limit && execNum > limit) refuse('优惠金额不能大于订单金额');
  return {
    execDto: { execType, execNum },
    groupValueLimit: limit,
    cardType: isDiscount ? 0 : 1,
  };
}

function shopsOf({ shopIds }: CouponForm, session: Session): number[] {
  const ids = (Array.isArray(shopIds) ? shopIds : []).map(Number);
  if (!ids.length || ids.includes(-1)) return [-1];
  for (const id of ids) if (!find('shop', id, session)) refuse('门店不存在');
  return ids;
}

const CLAIMED = 2;

function sendingOf(form: CouponForm) {
  const sendType = Number(form.sendType ?? 1);
  if (sendType !== CLAIMED) return { sendType };
  if (!isWithin(form.totalQuantity, 1, 999_999)) refuse('请输入发放总量');
  if (!isWithin(form.getLimit, 1, 10)) refuse('请输入每人限领数量');
  const counts = { totalQuantity: Number(form.totalQuantity), getLimit: Number(form.getLimit) };
  return { sendType, ...counts };
}

const numbers = (form: CouponForm, names: (keyof CouponForm)[]) =>
  Object.fromEntries(names.filter((name) => form[name]).map((name) => [name, Number(form[name])]));

/** What a new kind of coupon is made of. */
export type CouponForm = Fields<
  | 'title'
  | 'rem'
  | 'bizType'
  | 'num'
  | 'grantNum'
  | 'execDto'
  | 'groupValueLimit'
  | 'effectPeriodType'
  | 'effectiveDate'
  | 'expiresDate'
  | 'receiveEffectPeriod'
  | 'receiveEffectPeriodUnit'
  | 'triggerKind'
  | 'triggerTime'
  | 'triggerTimeUnit'
  | 'sendType'
  | 'totalQuantity'
  | 'getLimit'
  | 'shopIds'
  | 'spuRange'
  | 'spuList'
  | 'spuRangeParam'
>;

/** A new kind of coupon out of a form, with the goods for which it holds. */
export function newCoupon(form: CouponForm, session: Session) {
  const bizType = Number(form.bizType) || 0;
  const effect = effectOf(form);
  const title = String(form.title ?? '').trim();
  if (!title && !bizType) refuse('请输入优惠券名称');
  const isPart = Number(form.spuRange) === 3 || form.spuRangeParam;
  const spuRange = isPart ? 3 : Number(form.spuRange) || 1;
  return {
    ...effect,
    ...validityOf(form),
    ...sendingOf(form),
    ...numbers(form, ['triggerTime', 'triggerTimeUnit', 'triggerKind', 'num', 'grantNum']),
    bizType,
    spuRange,
    notice: '',
    rem: String(form.rem ?? ''),
    ...(isPart && { spuInclude: true, spuList: spuListOf(form, session) }),
    title: title || couponTitle(effect),
    shopIds: shopsOf(form, session),
    // A new record would otherwise count as one whose days are still to come.
    flag: COUPON_KIND_STATE.inForce,
  };
}
