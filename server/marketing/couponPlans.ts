import dayjs from 'dayjs';
import { times } from '../../src/core/numbers/DecimalMath';
import { daily } from '../core/background/daily';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { keeperOf } from '../core/people/knownTo';
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { onlyFields } from '../core/records/onlyFields';
import {
  dateText,
  daysAgo,
  find,
  get,
  insert,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { partyIds } from '../customer/parties';
import { HAS_RANK } from '../customer/runningRanks';
import { type Birth, birthdayPeriod, birthsOf } from '../points/birthdays';
import { isDayOfMonth } from '../points/scoreMultiples';
import {
  COUPON_EFFECT,
  COUPON_VALIDITY,
  type CouponTerms,
  canBeGiven,
  couponTitle,
  givenKind,
  shownCoupons,
  withoutGoods,
} from './couponKinds';
import {
  type Grant,
  grantCoupons,
  RECEIVE_CHANNEL,
  validityFrom,
  validityOf,
} from './grantCoupons';
import { COUPON_STATE, givenCoupons, holdCoupon } from './promotions';

/** What brings customers coupons by itself. */
const COUPON_PLANS = [
  'billedCoupsPlan',
  'billRatioCoupPlan',
  'rechargeCoupsPlan',
  'memberDayCoupPlan',
  'birthdayCoupPlan',
  'newUserCoupPlan',
] as const;

export type CouponPlan = (typeof COUPON_PLANS)[number];

const ALL_SHOPS = -1;

/**
 * A shop's own plan; without one, that which another shop has in force for all. One that was stopped
 * there doesn't keep this shop from making its own.
 */
function planOf(planKind: CouponPlan, session: Session): Rec<'couponPlan'> | undefined {
  const plans = records('couponPlan', { planKind }, session);
  return (
    plans.find(({ shopId }) => shopId === session.shopId) ??
    plans.find(({ flag, shopIds }) => flag === 1 && shopIds?.map(Number).includes(ALL_SHOPS))
  );
}

/** Of the two ways to give coupons for a sale only one is in force. */
const RIVALS: Partial<Record<CouponPlan, CouponPlan>> = {
  billedCoupsPlan: 'billRatioCoupPlan',
  billRatioCoupPlan: 'billedCoupsPlan',
};

/** A shop's own way to give coupons for sales takes the place of what another one has made for all. */
export function planInForce(planKind: CouponPlan, session: Session) {
  const plan = planOf(planKind, session);
  if (plan?.flag !== 1) return undefined;
  const rival = RIVALS[planKind];
  const other = rival && plan.shopId !== session.shopId ? planOf(rival, session) : undefined;
  return other?.flag === 1 && other.shopId === session.shopId ? undefined : plan;
}

// --- Reading and saving -----------------------------------------------------------------------

/** A coupon of a plan, and how many of it somebody gets. */
type Entry = Fields<'id' | 'num' | 'caption'>;

/** What so much money brings, or more. */
type MoneyLevel = Fields<'treshold'> & { coupons?: Entry[] };

/** A plan has its coupons by amounts of money, by the levels of members, or in one list. */
interface CouponLists {
  rules?: MoneyLevel[];
  execs?: Entry[] | Record<string, Entry[]>;
}

/** A plan names its coupons and how many of each; readers get all that the kinds say. */
function shownEntries(entries: Entry[] = [], session: Session) {
  const kinds = entries.flatMap(({ id }) => find('coupon', id, session) ?? []);
  const shown = new Map(shownCoupons(kinds, session).map((coupon) => [coupon.id, coupon]));
  return entries.flatMap(({ id, num, caption }) => {
    const coupon = shown.get(Number(id));
    return coupon ? { ...withoutGoods(coupon), num, ...(caption && { caption }) } : [];
  });
}

/** Does something with each list of coupons that a plan has: by steps, by levels, or just one. */
function withCoupons({ rules, execs }: CouponLists, change: (coupons: Entry[]) => Entry[]) {
  const byLevel = (lists: Record<string, Entry[]>) =>
    Object.fromEntries(Object.entries(lists).map(([level, coupons]) => [level, change(coupons)]));
  return {
    ...(rules && {
      rules: rules.map((rule) => ({ ...rule, coupons: change(rule.coupons ?? []) })),
    }),
    ...(execs && { execs: Array.isArray(execs) ? change(execs) : byLevel(execs) }),
  };
}

export function readPlan(planKind: CouponPlan, session: Session) {
  const plan = planOf(planKind, session);
  if (!plan) return {};
  return { ...plan, ...withCoupons(plan, (coupons) => shownEntries(coupons, session)) };
}

const MOST_EACH = 99;

function checkedEntries(coupons: Entry[], session: Session) {
  return coupons.map(({ id, num, caption }) => {
    const count = Number(num ?? 1);
    if (!Number.isInteger(count) || count < 1 || count > MOST_EACH) refuse('赠送数量须为1到99');
    const kind = givenKind(id, session);
    return { id: kind.id, num: count, ...(caption && { caption: String(caption) }) };
  });
}

const TIMING = [
  'ratio',
  'roundMode',
  'includeSpecial',
  'triggerTime',
  'triggerTimeUnit',
  'triggerKind',
  'eventPeriodUnit',
] as const;

/** A plan as the application sends it. */
export type PlanForm = Fields<'id' | 'flag' | 'shopIds' | (typeof TIMING)[number]> & CouponLists;

/** As many as the application lets one type. */
const MOST_DAYS_AHEAD = 99;

/** How an amount becomes whole: to the nearest, up or down. */
const ROUNDINGS: Record<number, (amount: number) => number> = {
  4: Math.round,
  0: Math.ceil,
  1: Math.floor,
};

function checkTiming(planKind: CouponPlan, { triggerTime, ratio, roundMode }: PlanForm) {
  const days = Number(triggerTime);
  const isDay = Number.isInteger(days) && days > 0;
  if (planKind === 'memberDayCoupPlan' && !(isDay && days <= 31)) refuse('请选择会员日');
  if (planKind === 'birthdayCoupPlan' && !(isDay && days <= MOST_DAYS_AHEAD)) {
    refuse('请输入提前发送的天数');
  }
  if (planKind === 'billRatioCoupPlan' && !(Number(ratio) > 0 && Number(ratio) <= 1)) {
    refuse('请输入赠送比例');
  }
  if (planKind === 'billRatioCoupPlan' && !(Number(roundMode) in ROUNDINGS)) {
    refuse('请选择取整方式');
  }
}

const BY_LEVELS: CouponPlan[] = ['billedCoupsPlan', 'rechargeCoupsPlan'];
const MOST_LEVELS = 20;

/** The levels of sales or recharges: each begins above the one before, and gives something. */
function checkLevels({ rules }: CouponLists) {
  if (!Array.isArray(rules) || !rules.length) refuse('请设置赠送规则');
  if (rules.length > MOST_LEVELS) refuse(`最多设置${MOST_LEVELS}个档位`);
  rules.reduce((last, { treshold, coupons = [] }) => {
    const least = treshold === '' || treshold === undefined ? Number.NaN : Number(treshold);
    if (!(least >= 0)) refuse('请输入赠送金额');
    if (least <= last) refuse('每档金额须大于上一档');
    if (!coupons.length) refuse('请选择赠送的优惠券');
    return least;
  }, -1);
}

function stopRival(planKind: CouponPlan, session: Session) {
  const rival = RIVALS[planKind];
  const plan = rival && planInForce(rival, session);
  if (plan && plan.shopId === session.shopId) update('couponPlan', plan.id, { flag: 0 }, session);
}

/** A shop changes its own plans only. */
function ownPlan(planKind: CouponPlan, id: unknown, session: Session) {
  const plan = get('couponPlan', id, session);
  if (plan.planKind !== planKind) refuse('数据不存在或已被删除');
  if (plan.shopId !== session.shopId) refuse('此规则由其他门店设置，不能修改');
  return plan;
}

/** These come into force with each save; the others keep their state, and new ones are in force. */
const STARTED_BY_SAVING: CouponPlan[] = ['birthdayCoupPlan', 'newUserCoupPlan'];

export function savePlan(planKind: CouponPlan, form: PlanForm, session: Session) {
  checkTiming(planKind, form);
  if (BY_LEVELS.includes(planKind)) checkLevels(form);
  const given = {
    ...onlyFields(form, 'execs'),
    ...(form.rules && {
      rules: form.rules.map((rule) => onlyFields(rule, 'treshold coupons')),
    }),
  };
  const lists = withCoupons(given, (coupons) => checkedEntries(coupons, session));
  const own = records('couponPlan', { planKind }, session).find(
    ({ shopId }) => shopId === session.shopId,
  );
  const known = Number(form.id) > 0 ? ownPlan(planKind, form.id, session) : own;
  const isForAll = form.shopIds?.map(Number).includes(ALL_SHOPS);
  const flag = STARTED_BY_SAVING.includes(planKind) ? 1 : (known?.flag ?? Number(form.flag ?? 1));
  const fields = {
    ...Object.fromEntries(TIMING.flatMap((name) => (name in form ? [[name, form[name]]] : []))),
    ...lists,
    shopIds: isForAll ? [ALL_SHOPS] : [session.shopId],
    flag,
  };
  if (flag === 1) stopRival(planKind, session);
  const { id } = known
    ? update('couponPlan', known.id, fields, session)
    : insert('couponPlan', { planKind, ...fields }, session);
  if (flag === 1) giveFor(planKind, dateText(), session);
  return { val: id };
}

export function switchPlan(planKind: CouponPlan, id: unknown, flag: 0 | 1, session: Session) {
  const plan = ownPlan(planKind, id, session);
  if (flag) stopRival(planKind, session);
  update('couponPlan', plan.id, { flag }, session);
  if (flag) giveFor(planKind, dateText(), session);
  return { val: plan.id };
}

/** Which plans there are, which of them act in this shop, and which have coupons that nobody gets any more. */
export const planStates = (session: Session) =>
  Object.fromEntries(
    COUPON_PLANS.map((planKind) => {
      const plan = planOf(planKind, session);
      const flag = plan && Number(Boolean(planInForce(planKind, session)));
      const planned: Entry[] = [];
      withCoupons(plan ?? {}, (coupons) => {
        planned.push(...coupons);
        return coupons;
      });
      const isWhole = planned.every(({ id }) => canBeGiven(find('coupon', id, session) ?? {}));
      return [planKind, { id: plan?.id, flag, ...(flag && !isWhole && { endedFlag: 1 }) }];
    }),
  );

// --- Giving -----------------------------------------------------------------------------------

interface Planned {
  coupon: CouponTerms;
  num: number;
}

/** What can still be given of a plan's coupons. */
const givenOf = (entries: Entry[] = [], session: Session): Planned[] =>
  entries.flatMap(({ id, num }) => {
    const coupon = find('coupon', id, session);
    return coupon && canBeGiven(coupon) ? [{ coupon, num: Number(num) }] : [];
  });

function giveAll(planned: Planned[], grant: Omit<Grant, 'coupon' | 'num'>, session: Session) {
  for (const { coupon, num } of planned) grantCoupons({ ...grant, coupon, num }, session);
}

/** A share of a sale comes back as one coupon, made for this sale alone. */
function shareOf({ ratio, roundMode }: Rec<'couponPlan'>, money: number): Planned[] {
  const execNum = ROUNDINGS[Number(roundMode)](times(money, Number(ratio)));
  if (!(execNum > 0)) return [];
  const effect = { execDto: { execType: COUPON_EFFECT.moneyOff, execNum }, groupValueLimit: 0 };
  const coupon = {
    ...effect,
    title: couponTitle(effect),
    spuRange: 1,
    shopIds: [ALL_SHOPS],
    effectPeriodType: COUPON_VALIDITY.fromReceipt,
    receiveEffectPeriod: 30,
    receiveEffectPeriodUnit: 2,
  };
  return [{ coupon, num: 1 }];
}

type Planning = 'billedCoupsPlan' | 'rechargeCoupsPlan';

/** The plan for such bills; sales may have one that gives a share of them instead. */
export const planFor = (planKind: Planning, session: Session) =>
  planInForce(planKind, session) ??
  (planKind === 'billedCoupsPlan' ? planInForce('billRatioCoupPlan', session) : undefined);

/** The coupons of a plan for so much money: by levels those of the highest one reached. */
function couponsFor(plan: ReturnType<typeof planFor>, money: number, session: Session): Planned[] {
  if (plan?.planKind === 'billRatioCoupPlan') return shareOf(plan, money);
  const level = ((plan?.rules ?? []) as MoneyLevel[])
    .filter(({ treshold }) => Number(treshold) <= money)
    .sort((a, b) => a.treshold - b.treshold)
    .at(-1);
  return (level?.coupons ?? []).flatMap(({ id, num }) => {
    const coupon = find('coupon', id, session);
    return coupon ? { coupon, num: Number(num) } : [];
  });
}

const canStillBeGiven = ({ coupon }: Planned) => !coupon.id || canBeGiven(coupon);

/** What a plan gives for so much money. */
export const plannedCoupons = (plan: ReturnType<typeof planFor>, money: number, session: Session) =>
  couponsFor(plan, money, session).filter(canStillBeGiven);

/** Whether so much money brings the same coupons as all of it would. */
export const bringsSame = (
  plan: ReturnType<typeof planFor>,
  money: number,
  whole: number,
  session: Session,
) => {
  const [some, all] = [money, whole].map((paid) => JSON.stringify(couponsFor(plan, paid, session)));
  return some === all;
};

/** The coupons of a plan for what somebody has paid, once what he still owes would bring no others. */
export function dueCoupons(
  plan: ReturnType<typeof planFor>,
  { money, owed }: { money: number; owed: number },
  session: Session,
) {
  return bringsSame(plan, money, money + owed, session) ? couponsFor(plan, money, session) : [];
}

/**
 * A bill brings its customer the coupons that are due by a plan; an older one may not know its plan, and brings what it
 * gave. What is missing he gets, and the rest is taken back. What somebody has spent nobody gets again, nor another one
 * for it.
 */
export function bringCoupons(
  { id: givenBillId, compId }: Bill,
  paid: { money: number; owed: number },
  planKind: Planning,
  session: Session,
  plan: ReturnType<typeof planFor>,
) {
  const planned = dueCoupons(plan, paid, session);
  for (const own of givenCoupons(givenBillId, session)) {
    const isSpent = own.flag === COUPON_STATE.used;
    const due = planned.find(({ coupon, num }) => {
      const isSame = coupon.id ? coupon.id === own.coupId : coupon.title === own.title;
      return num > 0 && isSame;
    });
    const isHis = isSpent || own.custId === compId;
    const isDue = isHis && (plan ? due !== undefined : paid.money > 0);
    const instead = isDue ? due : isSpent && planned.find(({ num }) => num > 0);
    if (instead) instead.num -= 1;
    holdCoupon(own, isDue, session);
  }
  const channel = planKind === 'billedCoupsPlan' ? RECEIVE_CHANNEL.sale : RECEIVE_CHANNEL.recharge;
  const missing = planned.filter((one) => one.num > 0 && canStillBeGiven(one));
  giveAll(missing, { custIds: [compId], channel, givenBillId }, session);
}

/** Gives the coupons that a plan promises for so much money on a saved bill, when the cashier chose to. */
export function giveCoupons(bill: Bill, money: number, planKind: Planning, session: Session) {
  if (Number(bill.form.giveCoupons) !== 1 || !bill.compId) return;
  const plan = planFor(planKind, session);
  if (plan) bringCoupons(bill, { money, owed: 0 }, planKind, session, plan);
}

/** From when on a new customer can use his coupons: not for the sale during which somebody adds him. */
const welcomeDay = () => daysAgo(-1);

/** Who leaves his number gets, once, what the plan of the shop has for new customers. Without one he may be nobody. */
export function welcomeCustomer(
  known: Rec<'sc_user_cust'> | undefined,
  { id: custId, mobile }: Rec<'sc_user_cust'>,
  session: Session,
) {
  const plan = mobile && !known?.mobile && planInForce('newUserCoupPlan', session);
  if (!plan) return;
  const channel = RECEIVE_CHANNEL.newCustomer;
  const former = { custId, receiveChannel: channel, flag: Object.values(COUPON_STATE).join() };
  if (records('custCoupon', former, session).length) return;
  const grant = { custIds: [custId], channel, from: welcomeDay() };
  giveAll(givenOf(plan.execs, session), grant, session);
}

interface Member {
  id: number;
  level: number;
}

const NOT_MEMBER = -1;
const COMMON = -2;

/** Levels stand at other places now, and their coupons go along. */
export function moveLevelCoupons(places: Map<number, number>, session: Session) {
  if ([...places].every(([old, place]) => old === place)) return;
  for (const { id, execs = {} } of records(
    'couponPlan',
    { planKind: 'memberDayCoupPlan' },
    session,
  )) {
    const lists = Object.entries(execs as Record<string, Entry[]>).flatMap(([level, coupons]) => {
      const place = Number(level) < 0 ? Number(level) : places.get(Number(level));
      return place === undefined ? [] : [[place, coupons]];
    });
    update('couponPlan', id, { execs: Object.fromEntries(lists) }, session);
  }
}

/** The customers of a shop who got nothing on this occasion since a day, each with his level. */
function waiting(occasion: string, since: string, session: Session, only?: number) {
  const served = new Set(
    rows<{ id: number }>(
      `SELECT DISTINCT json_extract(data, '$.custId') id FROM rec
       WHERE kind = 'custCoupon' AND unitId = ? AND instr(json_extract(data, '$.occasion'), ?) = 1
       AND json_extract(data, '$.createdDate') >= ?`,
      session.unitId,
      occasion,
      since,
    ).map(({ id }) => id),
  );
  const ids = partyIds('sc_user_cust', { flag: 1, ids: only }, session).filter(
    (id) => !served.has(id),
  );
  const customers = rows<Member & Parameters<typeof keeperOf>[0]>(
    `SELECT id, shopId, json_extract(data, '$.joinedShops') joinedShops,
       json_extract(data, '$.stoppedShops') stoppedShops, CASE WHEN ifnull(json_extract(data, '$.vipFlag'), 0) = 0 AND id NOT IN (${HAS_RANK}) THEN ${NOT_MEMBER}
       ELSE ifnull(json_extract(data, '$.rank'), 0) END level
     FROM rec WHERE (shopId = ? OR json_extract(data, '$.stoppedShops') <> '')
     AND id IN (SELECT value FROM json_each(?))`,
    session.unitId,
    dateText(),
    session.shopId,
    JSON.stringify(ids),
  );
  return customers.filter((customer) => keeperOf(customer) === session.shopId);
}

const idsOf = (members: Member[]) => members.map(({ id }) => id);

function giveOnMemberDay(plan: Rec<'couponPlan'>, day: string, session: Session) {
  if (!isDayOfMonth(plan.triggerTime, day)) return;
  const occasion = `memberDay ${day.slice(0, 7)}`;
  const customers = waiting(occasion, '', session);
  const lists = Object.entries((plan.execs ?? {}) as Record<string, Entry[]>);
  for (const [level, coupons] of lists) {
    const wanted = customers.filter((one) =>
      Number(level) === COMMON ? one.level !== NOT_MEMBER : one.level === Number(level),
    );
    const grant = { custIds: idsOf(wanted), channel: RECEIVE_CHANNEL.memberDay, occasion };
    giveAll(givenOf(coupons, session), grant, session);
  }
}

/** With which day somebody's birthday period began, or begins by the time for which a plan gives on a day. */
function periodBegin({ eventPeriodUnit, triggerTime }: PlanForm, birth: Birth, day: string) {
  const [first] = birthdayPeriod(eventPeriodUnit, birth, day) ?? [];
  const last = dayjs(day).add(Number(triggerTime), 'day').format('YYYY-MM-DD');
  return first && first <= last ? first : undefined;
}

const BIRTHDAY = 'birthday';
const ANY_STATE = Object.values(COUPON_STATE).join();

const halfAYearBefore = (day: string) => dayjs(day).subtract(6, 'month').format('YYYY-MM-DD');

/**
 * From so many days before the month, week or day of somebody's birthday until that ends: he may tell it late.
 * A lunar birthday comes twice in some years, and a week may begin in the year before; but never are two of
 * them within half a year.
 */
function giveForBirthdays(plan: Rec<'couponPlan'>, day: string, session: Session, only?: number) {
  const births = birthsOf(idsOf(waiting(BIRTHDAY, halfAYearBefore(day), session, only)));
  const planned = givenOf(plan.execs, session);
  const channel = RECEIVE_CHANNEL.birthday;
  for (const [custId, birth] of births) {
    const first = periodBegin(plan, birth, day);
    const grant = { custIds: [custId], occasion: BIRTHDAY, channel, day: first };
    if (first) giveAll(planned, grant, session);
  }
}

/** On which day of the year somebody celebrates. */
function celebrated({ birthday, birthMd, birthLunarFlag = 1 }: Partial<Rec<'sc_user_cust'>>) {
  const isLunar = Boolean(birthMd) && Number(birthLunarFlag) === 1;
  return `${isLunar ? 'lunar' : ''}${String((isLunar ? birthMd : birthday) ?? '').replace(/^\d+/, '')}`;
}

/** The coupons for a day that was none go with it, unless one of them is spent: then they were for his birthday. */
function takeBackBirthday(custId: number, session: Session) {
  const given = { custId, occasion: BIRTHDAY, createdDateGte: halfAYearBefore(dateText()) };
  const coupons = records('custCoupon', { ...given, flag: ANY_STATE }, session);
  if (coupons.some(({ flag }) => flag === COUPON_STATE.used)) return;
  for (const { id } of coupons)
    update('custCoupon', id, { flag: COUPON_STATE.void, occasion: '' }, session);
}

/** Who tells his birthday has what he gets for it at once. */
export function celebrateCustomer(
  known: Rec<'sc_user_cust'> | undefined,
  customer: Rec<'sc_user_cust'>,
  session: Session,
) {
  if (celebrated(customer) === celebrated(known ?? {})) return;
  const { id } = customer;
  if (known?.birthday) takeBackBirthday(id, session);
  const own = { ...session, shopId: keeperOf(customer) ?? customer.shopId };
  const plan = planInForce('birthdayCoupPlan', own);
  if (plan) giveForBirthdays(plan, dateText(), own, id);
}

const ON_DAYS: Partial<Record<CouponPlan, typeof giveForBirthdays>> = {
  memberDayCoupPlan: giveOnMemberDay,
  birthdayCoupPlan: giveForBirthdays,
};

/**
 * Gives what the plans of this kind have for a day, in all shops. It is done as each day begins, and for a
 * day that has begun when a plan comes into force: whoever had his coupons gets no more.
 */
function giveFor(planKind: CouponPlan, day: string, session: Session) {
  const give = ON_DAYS[planKind];
  if (!give) return;
  for (const { id: shopId } of records('shop', { flag: 1 }, session)) {
    const own = { ...session, shopId };
    const plan = planInForce(planKind, own);
    if (plan) give(plan, day, own);
  }
}

daily({
  name: 'coupons',
  hour: 0,
  isForCustomers: true,
  work(session, day) {
    for (const planKind of COUPON_PLANS) giveFor(planKind, day, session);
  },
});

// --- Trying out -------------------------------------------------------------------------------

const shownGrants = (
  planned: Planned[],
  validityFor: (coupon: CouponTerms) => ReturnType<typeof validityOf>,
) =>
  planned.flatMap(({ coupon, num }) => {
    const validity = validityFor(coupon);
    const { execDto, groupValueLimit, title } = coupon;
    return validity
      ? {
          caption: title,
          num,
          execDto,
          groupValueLimit,
          beginDate: validity.effectiveDate,
          endDate: validity.expiresDate,
        }
      : [];
  });

/** A plan that isn't saved yet, with its coupons in one list. */
type TriedPlan = Omit<PlanForm, 'execs'> & { execs?: Entry[] };

const plannedBy = ({ execs = [] }: TriedPlan, session: Session) =>
  givenOf(checkedEntries(execs, session), session);

/** What somebody would get who joined now, by a plan that isn't saved yet. */
export const tryWelcome = (form: TriedPlan, session: Session) =>
  shownGrants(plannedBy(form, session), (coupon) => validityFrom(welcomeDay(), coupon));

/** What somebody would get today whose birthday is as many days away as the plan says. */
export function tryBirthday(form: TriedPlan, session: Session) {
  checkTiming('birthdayCoupPlan', form);
  const birthday = daysAgo(-Number(form.triggerTime));
  const birth = { id: 0, flag: 1, birthday, birthMd: null };
  return shownGrants(plannedBy(form, session), (coupon) => validityOf(coupon, birth));
}
