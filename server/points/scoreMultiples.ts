import dayjs from 'dayjs';
import type { Bill } from '../core/billKinds';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { dateText, type Rec, records } from '../core/records/record';
import { birthdayPeriod, birthsOf } from './birthdays';

/** Ended, in progress, still to come. */
export const ACT_STATE = { over: 0, running: 1, coming: 2 } as const;

const dayOf = (date: unknown) => String(date ?? '').slice(0, 10);

export function stateOf({ flag, startDate, endDate }: Rec<'multiPoints'>) {
  const today = dateText();
  if (flag !== 1 || dayOf(endDate) < today) return ACT_STATE.over;
  return dayOf(startDate) > today ? ACT_STATE.coming : ACT_STATE.running;
}

/** A day that a month lacks is its last one. */
export const isDayOfMonth = (wanted: unknown, day: string) =>
  Math.min(Number(wanted), dayjs(day).daysInMonth()) === dayjs(day).date();

/** How long a birthday lasts, by the rule's own numbers: those that coupons have for a day, a week and a month. */
const PERIODS: Record<string, number> = { 0: 2, 1: 4, 2: 1 };

function isBirthday(day: string, { effectDayType = 0 }: Rec<'autoMultiPoints'>, custId: number) {
  const birth = birthsOf([custId]).get(custId);
  const [first] = birthdayPeriod(PERIODS[effectDayType], birth, day) ?? [];
  return first !== undefined && first <= day;
}

const isLoyaltyDay = ({ type, days = [] }: Rec<'autoMultiPoints'>, day: string) =>
  (days as unknown[]).some((wanted) =>
    type === 'weekly' ? Number(wanted) % 7 === dayjs(day).day() : isDayOfMonth(wanted, day),
  );

type AutoKind = 'birthday' | 'memberDay';

export const autoRule = (kind: AutoKind, session: Session): Rec<'autoMultiPoints'> | undefined =>
  records('autoMultiPoints', {}, session).find((rule) => rule.kind === kind);

/** By how much the points of a customer's bill are multiplied on its day. */
export function scoreTimesOf(
  { compId, proDate }: Pick<Bill, 'compId' | 'proDate'>,
  session: Session,
) {
  const day = dayOf(proDate);
  const times = records('multiPoints', { flag: 1 }, session)
    .filter(({ startDate, endDate }) => dayOf(startDate) <= day && day <= dayOf(endDate))
    .map(({ ruleValue }) => Number(ruleValue));
  const birthday = autoRule('birthday', session);
  if (birthday?.flag === 1 && isBirthday(day, birthday, compId)) {
    times.push(Number(birthday.scoreTimes));
  }
  const memberDay = autoRule('memberDay', session);
  if (memberDay?.flag === 1 && isLoyaltyDay(memberDay, day)) {
    times.push(Number(memberDay.scoreTimes));
  }
  const isProduct = shopParam('multi_score_act_mode', session) === '1';
  return isProduct
    ? times.reduce((product, one) => product * (one || 1), 1)
    : Math.max(1, ...times.filter(Boolean));
}
