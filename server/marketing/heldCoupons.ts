import type { Bill } from '../core/billKinds';
import type { Fields, Paged } from '../core/forms/form';
import { isApart } from '../core/people/knownTo';
import { refuse, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { row, rows } from '../core/records/db';
import {
  type Condition,
  dateText,
  idsOf,
  listRecords,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { partyOptions } from '../customer/parties';
import { couponTitle } from './couponKinds';
import { COUPON_STATE, termsOf } from './promotions';

/** A coupon that nobody used ends with its last day: no record changes for it. */
const OVER = 0;

/** In this order they are told: usable, used, over, void. */
const STATES = [COUPON_STATE.usable, COUPON_STATE.used, OVER, COUPON_STATE.void];

const field = (name: string) => `json_extract(data, '$.${name}')`;

/** The state as of a day, which is its only value. */
export const HELD_STATE = `CASE WHEN flag = ${COUPON_STATE.usable} AND substr(${field('expiresDate')}, 1, 10) < ?
  THEN ${OVER} ELSE flag END`;

function heldState({ flag, expiresDate }: Rec<'custCoupon'>) {
  const isOver = expiresDate && String(expiresDate).slice(0, 10) < dateText();
  return flag === COUPON_STATE.usable && isOver ? OVER : flag;
}

/** What a customer can still use, also from a later day on. */
export const stillUsable = (custId: number, session: Session) =>
  records('custCoupon', { custId, flag: COUPON_STATE.usable }, session).filter(
    (own) => heldState(own) === COUPON_STATE.usable,
  );

const BILL_TYPES: Record<string, number> = { sale: 1112, order: 1200, recharge: 7100 };

function billOf(id: unknown, { unitId }: Session): Bill | undefined {
  if (!Number(id)) return;
  const found = row<{ kind: string; data: string }>(
    'SELECT kind, data FROM rec WHERE id = ? AND unitId = ?',
    Number(id),
    unitId,
  );
  return found && { ...JSON.parse(found.data), kind: found.kind };
}

/** A customer's coupon as people read it: its terms, where it came from and what became of it. */
function shownCoupon(own: Rec<'custCoupon'>, session: Session) {
  const { execDto, groupValueLimit } = termsOf(own, session) ?? {};
  const giver = billOf(own.givenBillId, session);
  const state = heldState(own);
  const user = state === COUPON_STATE.used ? billOf(own.usedBillId, session) : undefined;
  return {
    id: own.id,
    custId: own.custId,
    couponId: own.coupId,
    flag: state,
    execDto: execDto ?? { execType: 5, execNum: 0 },
    fulfilValue: Number(groupValueLimit) || 0,
    title: own.title || (execDto ? couponTitle({ execDto, groupValueLimit }) : ''),
    beginDate: own.effectiveDate,
    endDate: own.expiresDate,
    receiveDate: own.createdDate,
    updatedDate: own.updatedDate,
    receiveChannel: own.receiveChannel,
    shopName: caption('shopId', own.shopId, session),
    ...(giver && {
      billType: BILL_TYPES[giver.kind],
      billId: giver.id,
      billNo: giver.billNo,
      billFlag: giver.flag === 1 ? 1 : -1,
    }),
    ...(user && {
      usedBillNo: user.billNo,
      usedDate: user.proDate,
      usedShopName: caption('shopId', user.shopId, session),
    }),
  };
}

/** The coupons that a bill brought its customer. */
export const couponsOfBill = (bill: number, session: Session) =>
  rows<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'custCoupon' AND json_extract(data, '$.givenBillId') = ?",
    bill,
  ).map(({ data }) => shownCoupon(JSON.parse(data), session));

const statesIn = (flags: unknown) =>
  JSON.stringify(
    String(flags ?? '')
      .split(',')
      .filter(Boolean)
      .map(Number),
  );

/** The customers with this in their names or numbers. */
export const customersNamed = (searchToken: unknown, session: Session) =>
  idsOf('sc_user_cust', { flag: '0,1', searchToken }, session, {
    ...partyOptions('sc_user_cust'),
    search: ['userName', 'mobile'],
  });

/** What a list of held coupons can be narrowed by. */
export type HeldForm = Fields<
  'couponId' | 'custId' | 'searchToken' | 'flags' | 'receiveDateGte' | 'receiveDateLte'
> &
  Paged;

/** What a list of held coupons asks for; the batches that void them ask the same. */
function heldConditions({ flags, searchToken, custId }: HeldForm, session: Session): Condition[] {
  // Another shop's customers are no matter of this one where each has its own.
  const isPart = searchToken || (!custId && isApart('sc_user_cust', session));
  const found = isPart && JSON.stringify(customersNamed(searchToken, session));
  return [
    ...(flags || flags === 0
      ? [
          [
            `${HELD_STATE} IN (SELECT value FROM json_each(?))`,
            dateText(),
            statesIn(flags),
          ] as Condition,
        ]
      : []),
    ...(found
      ? [[`${field('custId')} IN (SELECT value FROM json_each(?))`, found] as Condition]
      : []),
  ];
}

const ANY_FLAG = Object.values(COUPON_STATE).join();

function query({ couponId, custId, receiveDateGte, receiveDateLte }: HeldForm) {
  if (!Number(couponId) && !Number(custId)) refuse('请选择优惠券');
  return {
    ...(Number(couponId) && { coupId: Number(couponId) }),
    ...(Number(custId) && { custId: Number(custId) }),
    createdDateGte: receiveDateGte,
    createdDateLte: receiveDateLte,
    flag: ANY_FLAG,
  };
}

/** The coupons that a customer holds, or those that were given out of one kind. */
export function listHeld(form: HeldForm, session: Session) {
  const { pageNo, pageSize } = form;
  return listRecords('custCoupon', { ...query(form), pageNo, pageSize }, session, {
    optional: ['coupId', 'custId', 'createdDateGte', 'createdDateLte'],
    conditions: () => heldConditions(form, session),
    each: (own) => shownCoupon(own, session),
  });
}

/** How many coupons a customer holds in each state, and in all of them. */
export function countHeld(custId: number, session: Session): Record<string, number> {
  const found = rows<{ state: number; num: number }>(
    `SELECT ${HELD_STATE} state, count(*) num FROM rec
     WHERE kind = 'custCoupon' AND unitId = ? AND ${field('custId')} = ? GROUP BY 1`,
    dateText(),
    session.unitId,
    custId,
  );
  const counts = Object.fromEntries(
    STATES.map((state) => [state, found.find((one) => one.state === state)?.num ?? 0]),
  );
  return { ...counts, total: Object.values(counts).reduce((sum, num) => sum + num, 0) };
}

/** Takes coupons back that are still usable; says how many. */
export function voidHeld(ids: number[], session: Session) {
  for (const id of ids) update('custCoupon', id, { flag: COUPON_STATE.void }, session);
  return ids.length;
}

/** All usable coupons that a list finds, less those taken out of the choice again. */
export function usableIds(form: HeldForm, session: Session) {
  const usable = { ...form, flags: String(COUPON_STATE.usable) };
  return idsOf('custCoupon', query(form), session, {
    optional: ['coupId', 'custId', 'createdDateGte', 'createdDateLte'],
    conditions: () => heldConditions(usable, session),
  });
}
