import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const LIST = 'vx-fin-acct-list-by-tenantReal';
const SAVE = 'vx-fin-simple-acct-save';

let manager: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  manager = logIn('13800000002');
});
afterAll(closeTestShop);

const save = (name: string, more: Form = {}) =>
  manager.post(SAVE, { name, acctType: 12, chanId: 0, hashKey: randomUUID(), ...more });
/** As tills and the page of accounts ask for them. */
const listed = () => manager.ask(LIST, { shopId: 11, flag: 1 }).rows as Form[];

test('no second account has the name of one that is there', () => {
  const [{ id }] = listed().filter(({ name }) => name === '现金');
  expect(save('现金').code).toBeLessThan(0);
  for (const alike of [' 现 金', '现\u200b金', '现金\u00ad']) {
    expect(save(alike).code).toBeLessThan(0);
  }
  const { id: drawer } = save('备用金').data;
  expect(save('现金', { id: drawer }).code).toBeLessThan(0);
  expect(save('备用金', { id: drawer, rem: '抽屉' }).code).toBe(0);
  expect(save('现金', { id, rem: '收银台' }).code).toBe(0);
});

test('a stopped account is listed as long as money lies on it', () => {
  const { id: full } = save('零钱', { balMoney: 800 }).data;
  const { id: empty } = save('旧钱包').data;
  for (const id of [full, empty]) manager.ask('vx-fin-acct-disable', { id });
  const states = new Map(listed().map(({ id, flag }) => [id, flag]));
  expect([states.get(full), states.has(empty)]).toEqual([0, false]);
});
