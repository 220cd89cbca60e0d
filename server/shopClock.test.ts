/*
 * Runs each method of a full test shop under different server time zones and expects the same
 * answers, written records and bookings. The clock stands still at a moment when the zones
 * disagree about the date, and `askedIn` switches the zone before each attempt.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form, Session } from './core/people/session';
import { row, rows } from './core/records/db';
import { records, update } from './core/records/record';
import { attempt, openFullShop, placesThatDiffer } from './everyForm';
import { closeTestShop } from './testShop';

const NEW_YORK = 'America/New_York';

let boss: Session;
let formsOfBoss: Map<string, Form | undefined>;

beforeAll(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Has to precede the fake clock, since `new Date(2026, 11, 31, 19, 30)` is read in the zone of
  // the process. 19:30 in New York is 00:30 in London, where it is already 1 January 2027.
  process.env.TZ = NEW_YORK;
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 31, 19, 30) });
  ({ boss, formsOfBoss } = openFullShop());
  for (const { id } of records('shop', {}, boss)) {
    update('shop', id, { timeZone: NEW_YORK }, boss);
  }
});
afterAll(() => {
  vi.useRealTimers();
  closeTestShop();
});

/** What a method answers and leaves behind, on a server that stands there. */
function askedIn(zone: string, method: string) {
  process.env.TZ = zone;
  // Records with a higher `rev` are those that the attempt wrote; an empty table counts from 0.
  const rev = row<{ rev: number }>('SELECT max(rev) rev FROM rec')?.rev ?? 0;
  let left: unknown;
  const { code, msg, data } = attempt(boss, method, formsOfBoss.get(method) ?? {}, () => {
    left = {
      records: rows<{ data: string }>('SELECT data FROM rec WHERE rev > ?', rev).map((written) =>
        JSON.parse(written.data),
      ),
      booked: rows('SELECT what, proDate, sum(num) num FROM flow GROUP BY what, proDate'),
    };
  });
  return { code, msg, data, left };
}

test('on the evening of 31 December in New York each method does the same, wherever its server stands', () => {
  const differing = [...formsOfBoss.keys()].flatMap((method) => {
    // New York is asked twice, so that differences which have nothing to do with the zone show
    // between the first two answers.
    const [here, again, there] = [NEW_YORK, NEW_YORK, 'Europe/London'].map((zone) =>
      askedIn(zone, method),
    );
    const places = placesThatDiffer(here, again, there);
    return places.length ? [`${method}: ${places.join(', ')}`] : [];
  });
  expect(differing).toEqual([]);
});
