import type { Session } from '../people/session';
import { onWrite, rows, run, transaction, value } from '../records/db';
import { dateText } from '../records/record';

interface DailyWork {
  /** Under which the server remembers when it was done. */
  name: string;
  /** From which hour of the day on. */
  hour: number;
  /** Gets the unit as its boss sees it, and the day for which it is done. */
  work(session: Session, day: string): void;
}

const works: DailyWork[] = [];

/** Has something done once a day for every unit; a server that was off makes up for it. */
export const daily = (work: DailyWork) => {
  works.push(work);
};

const DAY_MS = 24 * 60 * 60_000;
/** After a longer pause nobody waits for what was due before. */
const MOST_DAYS = 31;

/** The last day on which work of this hour was due. */
const lastDue = (hour: number) => new Date(Date.now() - hour * 60 * 60_000);

const numberOf = (day: string) => Number(day.replaceAll('-', ''));

function noteDone({ name }: DailyWork, unitId: number, day: number) {
  run('INSERT OR REPLACE INTO counter VALUES(?, ?)', `daily ${unitId} ${name}`, day);
}

/** The days that are due and not done yet; a unit that is new to the work begins with the last one. */
function missedDays(work: DailyWork, unitId: number) {
  const due = lastDue(work.hour);
  const doneUntil = value('SELECT num FROM counter WHERE name = ?', `daily ${unitId} ${work.name}`);
  // The clock was ahead. Left alone, nothing would be done until that day has come.
  const today = numberOf(dateText());
  if (doneUntil && doneUntil > today) {
    noteDone(work, unitId, today);
    return [];
  }
  const days: string[] = [];
  for (let ago = 0; ago < (doneUntil ? MOST_DAYS : 1); ago += 1) {
    const day = dateText(new Date(due.getTime() - ago * DAY_MS));
    if (doneUntil && numberOf(day) <= doneUntil) break;
    days.unshift(day);
  }
  return days;
}

function asBoss(unitId: number): Session | undefined {
  const [boss] = rows<{ id: number; shopId: number }>(
    `SELECT id, shopId FROM rec WHERE kind = 'hr_staff' AND unitId = ? AND flag = 1
     AND instr(json_extract(data, '$.roleCodes'), 'gm') ORDER BY id LIMIT 1`,
    unitId,
  );
  return boss && { id: '', unitId, shopId: boss.shopId, userId: boss.id, isBoss: true, origin: '' };
}

let checked = new Map<number, string>();
onWrite((kind) => {
  if (!kind) checked = new Map();
});

export const allUnits = () =>
  rows<{ id: number }>("SELECT id FROM rec WHERE kind = 'unit' AND flag = 1").map(({ id }) => id);

/** Does what is due for a unit. It runs before each of its requests, so nobody sees it undone. */
export function doDailyWork(unitId: number) {
  const now = new Date();
  const hour = `${dateText(now)} ${now.getHours()}`;
  if (!unitId || checked.get(unitId) === hour) return;
  const session = asBoss(unitId);
  for (const work of session ? works : []) {
    for (const day of missedDays(work, unitId)) {
      try {
        transaction(() => {
          work.work(session as Session, day);
          noteDone(work, unitId, numberOf(day));
        });
      } catch (error) {
        // The next hour tries again.
        console.error(`${work.name} failed for ${day}:`, error);
        break;
      }
    }
  }
  checked.set(unitId, hour);
}

/** Has one of them done for today in all units, for tests. */
export function doAtOnce(name: string) {
  const work = works.find((own) => own.name === name);
  for (const unitId of allUnits()) {
    const session = asBoss(unitId);
    if (session) transaction(() => work?.work(session, dateText()));
  }
}

/** The same for all units, also while nobody asks anything. */
export function doAllDailyWork() {
  for (const unitId of allUnits()) doDailyWork(unitId);
}
