import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { Form } from '../../core/people/session';
import { dateText, daysAgo } from '../../core/records/record';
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

test('what an account began with is corrected until the evening of its first day, and not later', () => {
  const { id } = save('抽屉').data;
  const found = () => listed().find((account) => account.id === id) as Form;
  const begin = (openingMoney: number) => save('抽屉', { id, openingMoney });
  const spend = (money: number, proDate: string) =>
    manager.ask('vx-rofa-finExpBill-saveBill', {
      main: { shopId: 11, proDate, hashKey: randomUUID() },
      details: [{ catId: 'out5', money }],
      payways: [{ typeId: 1, accountId: id, money, payFlag: 1, tallyType: 1 }],
    });
  expect(found()).toMatchObject({ balMoney: 0, openingMoney: 0 });
  for (const money of [250, 205.5, 0, 250]) {
    expect(begin(money).code).toBe(0);
    expect(found()).toMatchObject({ balMoney: money, openingMoney: money });
  }
  // The balance that a form has from its loading changes nothing.
  expect(save('抽屉', { id, balMoney: 10 }).code).toBe(0);
  spend(30, dateText());
  expect(found()).toMatchObject({ balMoney: 220, openingMoney: 250 });
  expect(begin(300).code).toBe(0);
  expect(found()).toMatchObject({ balMoney: 270, openingMoney: 300 });

  // What the old ledger says of the days before is no movement of its first day.
  spend(20, daysAgo(1));
  expect(found()).toMatchObject({ balMoney: 250, openingMoney: 300 });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60 * 1000 });
  onTestFinished(() => void vi.useRealTimers());
  expect(found()).toMatchObject({ balMoney: 250 });
  expect(found()).not.toHaveProperty('openingMoney');
  expect(begin(400)).toMatchObject({ code: -1, msg: expect.stringContaining('期初余额') });
  // Who began to edit before it moved can still rename it.
  expect(save('钱箱', { id, openingMoney: 300 }).code).toBe(0);
  expect(found()).toMatchObject({ name: '钱箱', balMoney: 250 });
});
