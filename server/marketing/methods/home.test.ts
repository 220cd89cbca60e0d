import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { count } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('free members are those who are members, not everybody who has bought', () => {
  const { ask } = logIn();
  const free = () => ask('vx-rofa-market-home').vip.freeVipCustNum;
  const customers = (form: Form) => count('sc_user_cust', { flag: 1, ...form }, SHOP);
  const before = customers({ vipFlag: 1 });
  expect([before > 0, before < customers({}), free()]).toEqual([true, true, before]);
  ask('vx-mdm-saveCustomer', { userName: '路过', vipFlag: 0 });
  ask('vx-mdm-saveCustomer', { userName: '会员', vipFlag: 1 });
  expect(free()).toBe(before + 1);
});
