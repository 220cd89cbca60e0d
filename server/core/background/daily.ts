import type { Session } from '../people/session';
import { atShop, lastShop } from '../places/shopClock';
import { onWrite, rows, run, transaction, value } from '../records/db';
import { dateText, daysAgo, records } from '../records/record';

interface DailyWork {
  /** Under which the server remembers when it was done. */
  name: string;
  /** From which hour of the day on. */
  hour: number;
  /** What customers have for a day stays theirs, and nobody is written to at night, in whichever zone the shop is. */
  isForCustomers?: boolean;
  /** Each shop has it done by its own clock. */
  isOfShop?: boolean;
  /** Gets the unit as its boss sees it, and the day for which it is done. */
  work(session: Session, day: string): void;
}

const works: DailyWork[] = [];

/** Has something done once a day for every unit; a server that was off makes up for it. */
export const daily = (work: DailyWork) => {
  works.push(work);
};

/** After a longer pause nobody waits for what was due before. */
const MOST_DAYS = 31;

const numberOf = (day: string) => Number(day.replaceAll('-', ''));

type Place = Pick<Session, 'unitId' | 'shopId'>;

const counterOf = ({ name, isOfShop }: DailyWork, { unitId, shopId }: Place) =>
  `daily ${unitId} ${name}${isOfShop ? ` ${shopId}` : ''}`;

function noteDone(work: DailyWork, place: Place, day: number) {
  run('INSERT OR REPLACE INTO counter VALUES(?, ?)', counterOf(work, place), day);
}

/** The days that are due and not done yet; a unit that is new to the work begins with the last one. */
function missedDays(work: DailyWork, place: Place) {
  // Files of shops that had it done together know one day for all.
  const doneUntil = value(
    'SELECT num FROM counter WHERE name IN (?, ?) ORDER BY length(name) DESC LIMIT 1',
    counterOf(work, place),
    counterOf({ ...work, isOfShop: false }, place),
  );
  // The clock was ahead. Left alone, nothing would be done until that day has come. A shop in another time zone than
  // it had before has only to wait for tomorrow.
  if (doneUntil && doneUntil > numberOf(daysAgo(-1))) {
    noteDone(work, place, numberOf(dateText()));
    return [];
  }
  const days: string[] = [];
  const lastDue = new Date().getHours() < work.hour ? 1 : 0;
  for (let ago = 0; ago < (doneUntil ? MOST_DAYS : 1); ago += 1) {
    const day = daysAgo(lastDue + ago);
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

/** By whose clocks the work is done, and for whom. */
function placesOf({ isForCustomers, isOfShop }: DailyWork, session: Session) {
  if (!isOfShop) return [{ clock: isForCustomers ? lastShop(session) : session, session }];
  return records('shop', { flag: 1 }, session).map(({ id: shopId }) => {
    const own = { ...session, shopId };
    return { clock: own, session: own };
  });
}

/** In some countries it is half past when it is full elsewhere. */
const CHECKED_EACH_MS = 15 * 60_000;

let checked = new Map<number, number>();
onWrite((kind) => {
  if (!kind) checked = new Map();
});

export const allUnits = () =>
  rows<{ id: number }>("SELECT id FROM rec WHERE kind = 'unit' AND flag = 1").map(({ id }) => id);

/** Does what is due for a unit. It runs before each of its requests, so nobody sees it undone. */
export function doDailyWork(unitId: number) {
  const now = Math.floor(Date.now() / CHECKED_EACH_MS);
  if (!unitId || checked.get(unitId) === now) return;
  const boss = asBoss(unitId);
  for (const work of boss ? works : []) {
    for (const { clock, session } of placesOf(work, boss as Session)) {
      atShop(clock, () => makeUpFor(work, session));
    }
  }
  checked.set(unitId, now);
}

function makeUpFor(work: DailyWork, session: Session) {
  for (const day of missedDays(work, session)) {
    try {
      transaction(() => {
        work.work(session, day);
        noteDone(work, session, numberOf(day));
      });
    } catch (error) {
      // It is tried again soon.
      console.error(`${work.name} failed for ${day}:`, error);
      return;
    }
  }
}

/** Has one of them done for today in all units, for tests. */
export function doAtOnce(name: string) {
  const work = works.find((own) => own.name === name);
  for (const unitId of allUnits()) {
    const boss = asBoss(unitId);
    for (const { session } of boss && work ? placesOf(work, boss) : []) {
      atShop(session, () => transaction(() => work?.work(session, dateText())));
    }
  }
}

/** The same for all units, also while nobody asks anything. */
export function doAllDailyWork() {
  for (const unitId of allUnits()) doDailyWork(unitId);
}
