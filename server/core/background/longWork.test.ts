/*
 * Runs long work in a test shop, with parts that note their calls so that order and number can be
 * compared. The first part runs within beginLongWork; the rest waits as a record until doLongWork
 * takes it, one part at a time. The tests share the database and the registered parts, and
 * registering a name again replaces its part.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeTestShop, openTestShop } from '../../testShop';
import type { Session } from '../people/session';
import { transaction } from '../records/db';
import { records } from '../records/record';
import { beginLongWork, doLongWork, longWork, planLongWork } from './longWork';

const boss: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

it('long work is done part by part, goes on where it stopped, and tells its end once', async () => {
  const done: number[] = [];
  let isPoweredOff = false;
  longWork('recalcScore', (after, { unitId }) => {
    if (isPoweredOff) throw new Error('off');
    done.push(after);
    return unitId === 1 && after < 3 ? after + 1 : 0;
  });
  const ended = () => records('task', { jobType: 'recalcScore' }, boss).length;
  expect(transaction(() => beginLongWork('recalcScore', boss))).toBe(false);
  isPoweredOff = true;
  // The part throws before it notes anything, and its record still says 1, where the next run goes
  // on.
  await expect(doLongWork()).rejects.toThrow('off');
  expect([done, ended()]).toEqual([[0], 0]);

  isPoweredOff = false;
  await doLongWork();
  expect([done, ended()]).toEqual([[0, 1, 2, 3], 1]);
  await doLongWork();
  expect(done).toHaveLength(4);
});

it('what somebody waits for is done before the colours of old photos', async () => {
  const done: string[] = [];
  for (const work of ['photoColors', 'recalcScore'] as const) {
    longWork(work, (after) => {
      done.push(work);
      return after < 2 ? after + 1 : 0;
    });
    transaction(() => beginLongWork(work, boss));
  }
  // Both first parts ran in beginLongWork already, so only the calls for 1 and 2 are compared.
  done.length = 0;
  await doLongWork();
  expect(done).toEqual(['recalcScore', 'recalcScore', 'photoColors', 'photoColors']);
});

it('work that fails holds up no other', async () => {
  const done: string[] = [];
  longWork('suggestions', () => {
    throw new Error('broken');
  });
  longWork('photoColors', () => {
    done.push('photoColors');
    return 0;
  });
  transaction(() => {
    planLongWork('suggestions', boss);
    planLongWork('photoColors', boss);
  });
  // The failed record is left out of the next search, so photoColors gets its turn before the
  // error is thrown.
  await expect(doLongWork()).rejects.toThrow('broken');
  expect(done).toEqual(['photoColors']);
});
