import dayjs from 'dayjs';
import type { Bill } from '../core/billKinds';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { value } from '../core/records/db';
import { dateText, type Rec, records } from '../core/records/record';
import { birthsOf, nextBirthday } from './birthdays';

/** Ended, in progress, still to come. */
export const ACT_STATE = { over: 0, running: 1, coming: 2 } as const;

const dayOf = (date: unknown) => String(date ?? '').slice(0, 10);

export function stateOf({ flag, startDate, endDate }: Rec<'multiPoints'>) {
  const today = dateText();
  if (flag !== 1 || dayOf(endDate) < today) return ACT_STATE.over;
  return dayOf(startDate) > today ? ACT_STATE.coming : ACT_STATE.running;
}

const DAY_MS = 24 * 60 * 60_000;
const later = (day: string, days: number) =>
  new Date(Date.parse(`${day}T00:00:00Z`) + days * DAY_MS).toISOString().slice(0, 10);

/** A day that a month lacks is its last one. */
export const isDayOfMonth = (wanted: unknown, day: string) =>
  Math.min(Number(wanted), dayjs(day).daysInMonth()) === dayjs(day).date();

/** 0 for Monday. */
const weekdayOf = (day: string) => (new Date(`${day}T00:00:00Z`).getUTCDay() + 6) % 7;

/** The day, week or month of somebody's birthday, by the rule's own numbers. */
const PERIODS: Record<string, (day: string) => [from: string, to: string]> = {
  0: (day) => [day, day],
  1: (day) => {
    const monday = later(day, -weekdayOf(day));
    return [monday, later(monday, 6)];
  },
  2: (day) => [`${day.slice(0, 7)}-01`, `${day.slice(0, 7)}-31`],
};

type Scored = Pick<Bill, 'id' | 'compId' | 'proDate'>;

/** Sales and recharges of the last half year that brought somebody more points for another birthday. */
const hasCelebrated = ({ id, compId, proDate }: Scored, day: string) =>
  value(
    `SELECT 1 FROM rec WHERE kind IN ('sale', 'recharge') AND json_extract(data, '$.compId') = ?
     AND flag = 1 AND id <> ? AND json_extract(data, '$.celebrated') <> ?
     AND json_extract(data, '$.proDate') > ? LIMIT 1`,
    compId,
    id,
    day,
    dayjs(proDate).subtract(6, 'month').format('YYYY-MM-DD'),
  ) === 1;

/** The birthday that its customer has in a period. Who tells another one at each visit has it once in half a year. */
function birthdayIn([from, to]: [string, string], bill: Scored) {
  const birth = birthsOf([bill.compId]).get(bill.compId);
  const day = birth && nextBirthday(birth, from);
  return day && day <= to && !hasCelebrated(bill, day) ? day : undefined;
}

const isLoyaltyDay = ({ type, days = [] }: Rec<'autoMultiPoints'>, day: string) =>
  (days as unknown[]).some((wanted) =>
    type === 'weekly' ? Number(wanted) === weekdayOf(day) + 1 : isDayOfMonth(wanted, day),
  );

type AutoKind = 'birthday' | 'memberDay';

export const autoRule = (kind: AutoKind, session: Session): Rec<'autoMultiPoints'> | undefined =>
  records('autoMultiPoints', {}, session).find((rule) => rule.kind === kind);

/** By how much the points of a customer's bill are multiplied on its day, and for which birthday. */
export function scoreMultiples(bill: Scored, session: Session) {
  const day = dayOf(bill.proDate);
  const times = records('multiPoints', { flag: 1 }, session)
    .filter(({ startDate, endDate }) => dayOf(startDate) <= day && day <= dayOf(endDate))
    .map(({ ruleValue }) => Number(ruleValue));
  const birthday = autoRule('birthday', session);
  const period = birthday?.flag === 1 && PERIODS[birthday.effectDayType ?? 0]?.(day);
  const celebrated = period ? birthdayIn(period, bill) : undefined;
  if (celebrated) times.push(Number(birthday?.scoreTimes));
  const memberDay = autoRule('memberDay', session);
  if (memberDay?.flag === 1 && isLoyaltyDay(memberDay, day)) {
    times.push(Number(memberDay.scoreTimes));
  }
  const isProduct = shopParam('multi_score_act_mode', session) === '1';
  const scoreTimes = isProduct
    ? times.reduce((product, one) => product * (one || 1), 1)
    : Math.max(1, ...times.filter(Boolean));
  return { scoreTimes, celebrated };
}
