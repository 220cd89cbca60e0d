import { readingRights } from '../../src/core/rights/readingRights';
import { keepsDebtApart } from '../bill/billMoney';
import type { Fields } from '../core/forms/form';
import { may } from '../core/people/rights';
import type { Form, Session } from '../core/people/session';
import { type Condition, dateText, daysAgo, find, idsOf, records } from '../core/records/record';
import type { FieldOf } from '../core/records/recordFields';
import { OPEN_DEPOSITS } from '../orders/orderDeliveries';
import { birthdaysBetween } from '../points/birthdays';
import { HAS_RANK } from './runningRanks';

const LAST_DAY = '9999-12-31';

const field = (name: string) => `json_extract(data, '$.${name}')`;

/**
 * What a customer or supplier has, or owes below 0, as the lists show it: the deposits of a customer's orders pay for
 * their goods alone.
 */
export function balanceOf(kind: 'sc_user_cust' | 'sc_org_supp', session: Session) {
  const isCustomer = kind === 'sc_user_cust';
  const isOnePurse = isCustomer && !keepsDebtApart(session);
  const balance = `(SELECT ifnull(sum(num), 0) FROM total WHERE a = rec.id
    AND what IN ('balance'${isOnePurse ? ", 'stored'" : ''}))`;
  const seesDeposits = isCustomer && readingRights.order.some((right) => may(right, session));
  return seesDeposits ? `round(${balance} - ${OPEN_DEPOSITS}, 6)` : balance;
}

export const SCORE = "(SELECT ifnull(sum(num), 0) FROM total WHERE a = rec.id AND what = 'score')";

/** Who bought something. Looked up once for the whole list: for each customer alone it takes minutes. */
const BUYERS = `SELECT compId FROM line
  WHERE kind = 'sale' AND flag = 1 AND num > 0 AND compId > 0 AND unitId = ?`;

/** Some fields hold several ids, separated by commas. */
function holdsOneOf(name: string, given: unknown): Condition {
  const ids = JSON.stringify(String(given).split(',').map(String));
  return [
    `EXISTS (SELECT 1 FROM json_each(?) asked
      WHERE instr(',' || ifnull(${field(name)}, '') || ',', ',' || asked.value || ','))`,
    ids,
  ];
}

/** 0 asks for those whom nobody looks after, or nobody any more, also beside others. */
function lookedAfterBy(given: unknown, session: Session): Condition {
  const asked = holdsOneOf('staffIds', given);
  if (!String(given).split(',').includes('0')) return asked;
  const staff = records('hr_staff', { flag: 1 }, session).map(({ id }) => id);
  const [[isAsked, ...values], [isLookedAfter, ...all]] = [
    asked,
    holdsOneOf('staffIds', staff.join()),
  ];
  return [`(${isAsked} OR NOT ${isLookedAfter})`, ...values, ...all];
}

/** How many customers nobody would look after without him. */
export function customersOnlyOf(staffId: number, session: Session) {
  const staff = records('hr_staff', { flag: 1 }, session).map(({ id }) => id);
  const others = staff.filter((id) => id !== staffId).join();
  const [isLookedAfter, ...values] = holdsOneOf('staffIds', others);
  const conditions: Condition[] = [
    holdsOneOf('staffIds', staffId),
    [`NOT ${isLookedAfter}`, ...values],
  ];
  return idsOf('sc_user_cust', { flag: 1 }, session, { conditions: () => conditions }).length;
}

const atLeast = (sql: string, given: unknown): Condition => [`${sql} >= ?`, Number(given)];

const atMost = (sql: string, given: unknown): Condition => [`${sql} <= ?`, Number(given)];

/** Who has had a coupon, or who hasn't; a cancelled one counts as never given. */
function hasHadCoupon(couponId: unknown, haveCoupon: unknown, session: Session): Condition {
  const isForBirthdays = Number(find('coupon', couponId, session)?.effectPeriodType) === 3;
  return [
    `id ${Number(haveCoupon) ? 'IN' : 'NOT IN'} (SELECT json_extract(data, '$.custId') FROM rec
      WHERE json_extract(data, '$.coupId') = ? AND flag > 0)
      ${isForBirthdays ? `AND length(ifnull(${field('birthday')}, '')) >= 10` : ''}`,
    Number(couponId) || 0,
  ];
}

const isTrue = (sql: string, given: unknown): Condition => [`(${sql}) = ?`, Number(given)];

function hasBirthday(from: string, to: string, session: Session): Condition {
  const ids = birthdaysBetween(from, to, session).map(({ id }) => id);
  return ['id IN (SELECT value FROM json_each(?))', JSON.stringify(ids)];
}

type CustomerCondition = (
  given: unknown,
  session: Session,
  form: Fields<'haveCoupon' | 'nextBirthdayGte' | 'nextBirthdayLte'>,
) => Condition;

/** Conditions on customers that no field of theirs answers: for lists, their sums and batches alike. */
const CONDITIONS = {
  debtFlag: (_given, session) => [`${balanceOf('sc_user_cust', session)} < -0.004`],
  staffIds: lookedAfterBy,
  customerLabel: (given) => holdsOneOf('labelIds', given),
  withoutLabel: (given) => {
    const [sql, ...values] = holdsOneOf('labelIds', given);
    return [`NOT ${sql}`, ...values];
  },
  lastDateNull: (_given, { unitId }) => [`id NOT IN (${BUYERS})`, unitId],
  unConsumeDaysGte: (days, { unitId }) => [
    `id IN (${BUYERS} GROUP BY compId HAVING max(proDate) <= ?)`,
    unitId,
    daysAgo(Number(days)),
  ],
  // "Today" stands for those who have just been spoken with.
  nonFollowUpDays: (days) =>
    Number(days) === 0
      ? [`substr(${field('followUpDate')}, 1, 10) = ?`, dateText()]
      : [
          `substr(ifnull(${field('followUpDate')}, ${field('createdDate')}), 1, 10) <= ?`,
          daysAgo(Number(days)),
        ],
  referrerId: (given) => [`ifnull(${field('referrerId')}, 0) = ?`, Number(given)],
  vipFlag: (given) => isTrue(`ifnull(${field('vipFlag')}, 0) <> 0`, given),
  cardRecFlag: (given) => isTrue(`ifnull(${field('vipId')}, 0) <> 0`, given),
  haveCard: (given) =>
    isTrue(`(ifnull(${field('vipId')}, 0) <> 0 OR ifnull(${field('cardNo')}, '') <> '')`, given),
  scoreGte: (given) => atLeast(SCORE, given),
  scoreLte: (given) => atMost(SCORE, given),
  balanceGte: (given, session) => atLeast(balanceOf('sc_user_cust', session), given),
  balanceLte: (given, session) => atMost(balanceOf('sc_user_cust', session), given),
  couponId: (given, session, { haveCoupon }) => hasHadCoupon(given, haveCoupon, session),
  // It only says which customers of the coupon are meant.
  haveCoupon: () => ['1'],
  svipId: (given, { unitId }) =>
    Number(given)
      ? [`id IN (${HAS_RANK} AND ${field('svipId')} = ?)`, unitId, dateText(), Number(given)]
      : [`id NOT IN (${HAS_RANK})`, unitId, dateText()],
  nextBirthdayGte: (from, session, { nextBirthdayLte }) =>
    hasBirthday(String(from), String(nextBirthdayLte || LAST_DAY), session),
  nextBirthdayLte: (to, session, { nextBirthdayGte }) =>
    nextBirthdayGte ? ['1'] : hasBirthday('', String(to), session),
} satisfies Record<string, CustomerCondition>;

/** What a list of customers can be narrowed by, besides its page and order. */
export type CustomerQuery = Fields<
  keyof typeof CONDITIONS | FieldOf<'sc_user_cust'> | 'id' | 'ids' | 'flag' | 'searchToken'
>;

export const customerFields = Object.keys(CONDITIONS);

const isGiven = (given: unknown) => given !== undefined && given !== null && given !== '';

/** `debtFlag` and `lastDateNull` only narrow the list; 0 means that they weren't ticked. */
const isTicked = (name: string, given: unknown) =>
  !['debtFlag', 'lastDateNull'].includes(name) || Number(given) === 1;

export const customerConditions = (form: Form, session: Session) =>
  Object.entries<CustomerCondition>(CONDITIONS)
    .filter(([name]) => isGiven(form[name]) && isTicked(name, form[name]))
    .map(([name, condition]) => condition(form[name], session, form));
