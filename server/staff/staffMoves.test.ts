import { afterAll, beforeAll, expect, test } from 'vitest';
import { authorize } from '../core/people/authorizations';
import type { Form, Session } from '../core/people/session';
import { transaction } from '../core/records/db';
import { get, records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const CLERK = 103;
const [FIRST, SECOND] = [11, 12];
const session = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

/** Whether a device in the shop has her among its own staff. */
function isOfferedIn(shopId: number) {
  const there = logIn();
  there.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId });
  const { rows } = there.ask('vx-syncdata', { table: 'hr_staff' });
  return rows.find(({ id }: Form) => id === CLERK).shopId === shopId;
}

test.each([
  ['in the second shop', [SECOND], [false, true]],
  ['in both', [FIRST, SECOND], [true, true]],
  ['in the first one again', [FIRST], [true, false]],
])('who works %s can be given its sales', (_where, shops, offered) => {
  const staff = get('hr_staff', CLERK, session as Session);
  const account = staff.code || '13800000003';
  transaction(() => authorize({ staff, account, shops }, session as Session));
  expect([FIRST, SECOND].map(isOfferedIn)).toEqual(offered);
});

test('who is stopped leaves customers whom nobody looks after: the question says so, and a filter finds them', () => {
  const { val: id } = boss.ask('vx-mdm-saveCustomer', { userName: '老客', staffIds: `${CLERK}` });
  const isFound = () =>
    boss
      .ask('vx-mdm-user-cust-list', { staffIds: 0, flag: 1 }, { pageSize: 0 })
      .rows.some((row: Form) => row.id === id);
  expect(isFound()).toBe(false);
  const num = records('sc_user_cust', { flag: 1 }, session as Session).filter(
    ({ staffIds }) => String(staffIds) === `${CLERK}`,
  ).length;
  const stop = (consent?: string) =>
    boss.post('vx-mdm-saveStaff', { id: CLERK, flag: 0, ...(consent && { consent }) });
  const asked = stop();
  expect(asked.msg).toContain(`名下有${num}位客户`);
  expect(stop(asked.msg).code).toBe(0);
  expect(isFound()).toBe(true);
});
