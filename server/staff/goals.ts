import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { insert, records, update } from '../core/records/record';
import { refuseOutdated } from '../core/records/seen';

const MONTHS = 12;
const LARGEST = 1_000_000_000;

export const goalsOf = (userId: number, year: number, session: Session) =>
  records('achieveGoal', { userId, year }, session)[0];

/** What somebody is to sell in each month of a year; `null` where nothing was set. */
export function monthlyGoals(userId: number, year: number, session: Session): (number | null)[] {
  return goalsOf(userId, year, session)?.months ?? Array(MONTHS).fill(null);
}

/** The year's goal is that of its months; nothing while none of them has one. */
export function yearlyGoal(months: (number | null)[]) {
  const set = months.filter((goal) => goal !== null);
  return set.length ? set.reduce((sum, goal) => sum + goal, 0) : undefined;
}

function wholeMoney(given: unknown) {
  if (given === null || given === undefined || given === '') return null;
  const goal = Number(given);
  if (!Number.isInteger(goal) || goal < 0 || goal > LARGEST) refuse('业绩目标须为整数');
  return goal;
}

export function saveGoals(
  { userId, shopId, year, months, seen }: Fields<'userId' | 'shopId' | 'year' | 'months' | 'seen'>,
  session: Session,
) {
  if (!Array.isArray(months) || months.length !== MONTHS) refuse('业绩目标不完整');
  const goals = months.map(wholeMoney);
  const known = goalsOf(userId, year, session);
  // Two people may set the first ones.
  if (known && seen && !seen.id) refuseOutdated();
  if (known) return update('achieveGoal', known.id, { months: goals }, session);
  return insert('achieveGoal', { userId, year, months: goals, shopId }, session);
}
