import { afterAll, beforeAll, expect, test } from 'vitest';
import { DictType } from '../src/db/DictType';
import { saveParam } from './core/params';
import type { Form, Session } from './core/people/session';
import { closeTestShop, logIn, openTestShop } from './testShop';

let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop({ sales: 0 });
  boss = logIn();
  saveParam('unit', 1, 'name_allow_repeat', '0', boss.record as Session);
});
afterAll(closeTestShop);

test.each<[string, string, (name: string) => Form]>([
  ['a class', 'vx-dres-class-save', (name) => ({ name, parentId: 0 })],
  ['a colour', 'vx-config-save-dict', (codeName) => ({ codeName, typeId: DictType.color })],
  ['a brand', 'vx-config-save-dict', (codeName) => ({ codeName, typeId: DictType.brand })],
  ['a position', 'vx-om-role-saveWithPrivs', (name) => ({ name })],
  ['a label', 'vx-amkt-saveCustomerLabel', (labelName) => ({ labelName })],
  ['an account', 'vx-fin-simple-acct-save', (name) => ({ name, acctType: 12 })],
  ['a customer', 'vx-mdm-saveCustomer', (userName) => ({ userName })],
])('%s is known whatever its capitals, blanks and dashes', (_what, method, formOf) => {
  const { val: id } = boss.ask(method, formOf('Blue Jeans'));
  expect(() => boss.ask(method, formOf('blue  jeans'))).toThrow(/已存在|已有/);
  expect(() => boss.ask(method, formOf('Blue-jeans'))).toThrow(/已存在|已有/);
  boss.ask(method, formOf('Blue Jeans 2'));
  boss.ask(method, { id, ...formOf('blue jeans') });
});
