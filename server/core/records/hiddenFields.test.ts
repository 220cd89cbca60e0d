import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import type { Form } from '../people/session';
import { get, insert, update } from './record';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const { customer } = Features;

let clerk: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  clerk = logIn('13800000003');
  insert('sc_user_cust', { userName: '藏号', mobile: '+8613964207531' }, OWNER);
});
afterAll(closeTestShop);

function position(...codes: string[]) {
  const { roleIds } = get('hr_staff', clerk.record.userId, OWNER);
  const funcs = [customer.query, ...codes].map((id) => ({ id }));
  for (const id of String(roleIds).split(',')) update('role', Number(id), { funcs }, OWNER);
}

test.each([
  ['7531', true],
  ['13964207531', true],
  ['+8613964207531', true],
  ['753', false],
  ['6420', false],
  ['64207531', false],
  ['1396420753', false],
])('who may not see numbers finds a customer by %s: %s', (searchToken, isFoundByAll) => {
  const isFound = () =>
    clerk
      .ask('vx-mdm-user-cust-list', { searchToken })
      .rows.some(({ userName }: Form) => userName === '藏号');
  position();
  expect(isFound()).toBe(isFoundByAll);
  position(customer.checkPhone);
  expect(isFound()).toBe(true);
});

test.each([
  ['07700900123', '07700 900123'],
  ['+447700900123', '+447700900123'],
  ['447700900123', '+44 7700 900123'],
  ['89031234567', '8 (903) 123-45-67'],
])('who may not see numbers finds %s by all of it', (mobile, searchToken) => {
  position();
  const { id } = insert('sc_user_cust', { userName: 'Ada', mobile }, OWNER);
  const { rows } = clerk.ask('vx-mdm-user-cust-list', { searchToken });
  expect(rows.map((row: Form) => row.id)).toEqual([id]);
  update('sc_user_cust', id, { flag: -1, mobile: '' }, OWNER);
});

test('a number that is known narrows a list, a range of numbers is refused', () => {
  position();
  const ask = (form: Form) => clerk.post('vx-mdm-user-cust-list', form);
  expect(ask({ mobile: '13964207531' }).code).toBe(0);
  for (const form of [{ mobileGte: '139' }, { mobileIn: '13964207531,13964207532' }]) {
    expect(ask(form).msg).toContain('权限');
  }
});
