import dayjs from 'dayjs';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { askFirst } from '../core/records/consent';
import { rows } from '../core/records/db';
import { dateText, insert, timeText } from '../core/records/record';
import type { CustomerQuery } from '../customer/customerConditions';
import { partyIds } from '../customer/parties';
import { type Birth, birthdayPeriod, birthsOf } from '../points/birthdays';
import { COUPON_VALIDITY, type CouponCount, type CouponTerms, givenKind } from './couponKinds';
import { COUPON_STATE } from './promotions';

/** How a coupon came into a customer's hands. */
export const RECEIVE_CHANNEL = {
  byHand: 1,
  shared: 2,
  newCustomer: 3,
  birthday: 4,
  sale: 5,
  memberDay: 6,
  recharge: 7,
  paidRank: 8,
  referral: 9,
  points: 10,
} as const;

const UNITS = { 0: 'year', 1: 'month', 2: 'day', 3: 'hour', 4: 'week' } as const;

type Unit = keyof typeof UNITS;

const TIME = 'YYYY-MM-DD HH:mm:ss';

/** From when to when a coupon is valid that somebody receives. */
export function validityOf(coupon: CouponTerms, birth?: Birth, received = timeText()) {
  const { receiveEffectPeriod = 0, receiveEffectPeriodUnit = 2 } = coupon;
  const type = Number(coupon.effectPeriodType ?? COUPON_VALIDITY.fromReceipt);
  if (type === COUPON_VALIDITY.fixedDays) {
    const { effectiveDate = '', expiresDate = '' } = coupon;
    return { effectiveDate, expiresDate };
  }
  const now = dayjs(received);
  if (type === COUPON_VALIDITY.birthday) {
    const period = birthdayPeriod(receiveEffectPeriodUnit, birth, now.format('YYYY-MM-DD'));
    return period && { effectiveDate: period[0], expiresDate: `${period[1]} 23:59:59` };
  }
  const unit = UNITS[Number(receiveEffectPeriodUnit) as Unit] ?? 'day';
  return {
    effectiveDate: now.format(TIME),
    expiresDate: now.add(Number(receiveEffectPeriod), unit).format(TIME),
  };
}

/** The same for what can be used only from a later day on; nothing where it would be over by then. */
export function validityFrom(day: string, coupon: CouponTerms, birth?: Birth) {
  const validity = validityOf(coupon, birth, day);
  if (!validity || validity.expiresDate < day) return undefined;
  const { effectiveDate } = validity;
  return { ...validity, effectiveDate: effectiveDate > day ? effectiveDate : day };
}

export interface Grant {
  /** A kind of the shop's, or one without `id` that exists only in his hands. */
  coupon: CouponTerms;
  custIds: number[];
  num?: number;
  channel: number;
  /** The bill that gave it, if one did. */
  givenBillId?: number;
  /** What it was given for, where that happens only once. */
  occasion?: string;
  /** The day on which it was due, if that isn't today: the server may have been off. */
  day?: string;
  /** The first day on which it can be used, if that is a later one. */
  from?: string;
}

/** Puts coupons into customers' hands; says how many of these got theirs. */
export function grantCoupons(grant: Grant, session: Session) {
  const { coupon, custIds, num = 1, channel, givenBillId = 0, occasion, day, from } = grant;
  const isForBirthdays = Number(coupon.effectPeriodType) === COUPON_VALIDITY.birthday;
  const births = isForBirthdays ? birthsOf(custIds) : undefined;
  const received = births ? day : undefined;
  const validityFor = (birth?: Birth) =>
    from ? validityFrom(from, coupon, birth) : validityOf(coupon, birth, received);
  const common = births ? undefined : validityFor();
  let given = 0;
  for (const custId of custIds) {
    // Without a birthday there is no time in which it would be valid, and after it there is none left.
    const validity = births ? validityFor(births.get(custId)) : common;
    if (!validity || (births && validity.expiresDate < dateText())) continue;
    given += 1;
    const { id: coupId, title } = coupon;
    const own = { ...(coupId ? { coupId } : coupon), custId, title, ...validity };
    const origin = { givenBillId, receiveChannel: channel, ...(occasion && { occasion }) };
    for (let index = 0; index < num; index += 1) {
      insert('custCoupon', { ...own, ...origin, flag: COUPON_STATE.usable }, session);
    }
  }
  return given;
}

const MOST_EACH = 99;

interface Selection {
  selectParam?: { jsonParam?: CustomerQuery | string };
  excludeIds?: string;
}

const idsIn = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter(Boolean);

/** Everybody whom the list of a coupon's customers finds, less those who were taken out again. */
export function selectedCustomers({ selectParam, excludeIds }: Selection, session: Session) {
  const sent = selectParam?.jsonParam;
  const query: CustomerQuery | undefined = typeof sent === 'string' ? JSON.parse(sent) : sent;
  // Conditions that got lost would mean all customers.
  if (!query || !('couponId' in query)) refuse('请选择客户');
  const excluded = new Set(idsIn(excludeIds));
  return couponCustomers(query, session).filter((id) => !excluded.has(id));
}

/** Whom the list of a coupon's customers shows: only customers who still are some. */
export const couponCustomers = (form: CustomerQuery, session: Session) =>
  partyIds('sc_user_cust', { ...form, flag: 1 }, session);

/** Who of these customers was given one of these coupons by hand today, from whatever page or device. */
export function servedToday(couponIds: unknown[], custIds: number[], { unitId }: Session) {
  return rows<{ id: number }>(
    `SELECT DISTINCT json_extract(data, '$.custId') id FROM rec
     WHERE json_extract(data, '$.coupId') IN (SELECT value FROM json_each(?))
     AND json_extract(data, '$.custId') IN (SELECT value FROM json_each(?))
     AND flag > 0 AND unitId = ? AND json_extract(data, '$.receiveChannel') = ?
     AND json_extract(data, '$.createdDate') >= ?`,
    JSON.stringify(couponIds.map(Number)),
    JSON.stringify(custIds),
    unitId,
    RECEIVE_CHANNEL.byHand,
    dateText(),
  ).map(({ id }) => id);
}

/** So many of a coupon for each of these customers. */
type Handout = Fields<'couponId' | 'num'> & { custIds: number[] };

/**
 * Who got a coupon today may get it again only since an answer was lost, or a colleague was faster. Whoever
 * gives it says whether he means it.
 */
export function askToGiveAgain(entries: Handout[], form: Fields<'consent'>, session: Session) {
  const served = entries.flatMap(({ couponId, custIds }) =>
    servedToday([couponId], custIds, session),
  );
  const count = new Set(served).size;
  askFirst(count ? [`${count}位客户今天已收到所选的优惠券`] : [], form);
}

/** The same with one entry for all who get as many of a coupon. */
export function groupedByCoupon(entries: Handout[]) {
  const groups = new Map<string, CouponCount & { custIds: Set<number> }>();
  for (const { couponId, num = 1, custIds } of entries) {
    const key = `${couponId} ${num}`;
    const empty = { couponId: Number(couponId), num: Number(num), custIds: new Set<number>() };
    const group = groups.get(key) ?? empty;
    for (const id of custIds) group.custIds.add(Number(id));
    groups.set(key, group);
  }
  return [...groups.values()].map(({ custIds, ...group }) => ({ ...group, custIds: [...custIds] }));
}

/** Gives coupons out by hand: to each customer his, or nobody gets any. */
export function issueCoupons(entries: Handout[], session: Session) {
  let given = 0;
  for (const { couponId, num, custIds } of groupedByCoupon(entries)) {
    if (!Number.isInteger(num) || num < 1 || num > MOST_EACH) refuse('每人发放数量须为1到99');
    if (!custIds.length) refuse('请选择客户');
    const known = new Set(couponCustomers({ ids: custIds.join() }, session));
    if (!custIds.every((id) => known.has(id))) refuse('客户不存在或已停用');
    const coupon = givenKind(couponId, session);
    given += grantCoupons({ coupon, custIds, num, channel: RECEIVE_CHANNEL.byHand }, session);
  }
  if (!given) refuse('所选客户没有登记生日，不能发放此优惠券');
  return given;
}
