/*
 * Runs `stopOldStyles` on three styles of a test shop, of which only the first is both long on the
 * market and without stock. The other two miss one condition each, so the test fails if either is
 * ignored.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { stopOldStyles } from '../autoStop';
import { run } from '../db';
import { dateText, find, update } from '../record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

test('old styles without stock stop, and nothing else', () => {
  const { unitId, id: userId } = boss.record;
  // The job is called directly, not through a request, so its session is put together by hand.
  const session = { unitId, userId, shopId: 11, id: '', isBoss: true, origin: '' };
  const daysAgo = (days: number) => dateText(new Date(Date.now() - days * 24 * 60 * 60_000));
  const ids = boss
    .ask('vx-syncdata', { table: 'dres_style', pageSize: 3 })
    .rows.map(({ id }: { id: number }) => id);
  const [old, stocked, fresh] = ids;
  // The two have been sold out since they came.
  for (const id of [old, fresh]) run("DELETE FROM flow WHERE what = 'stock' AND b = ?", id);
  // 50 days are beyond the rule's 30, the 5 days below aren't.
  for (const id of [old, stocked]) update('dres_style', id, { marketDate: daysAgo(50) }, session);
  update('dres_style', fresh, { marketDate: daysAgo(5) }, session);
  const { post, ask } = boss;
  // A rule that is switched on with both day counts at 0 is refused.
  expect(post('vx-dres-autoStop-save', { flag: 1, marketDay: 0, stockZeroDay: 0 }).code).toBe(-1);
  ask('vx-dres-autoStop-save', { flag: 1, marketDay: 30, stockZeroDay: 0 });
  stopOldStyles(session, dateText());
  const states = ids.map((id: number) => find('dres_style', id, session)?.flag);
  expect(states).toEqual([0, 1, 1]);
});
