import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Form } from '../../core/people/session';
import { get, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const { customer, provider } = Features;

let clerk: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  clerk = logIn('13800000003');
});
afterAll(closeTestShop);

function position(funcs: string[], seesBalance: boolean) {
  const { roleIds } = get('hr_staff', clerk.record.userId, OWNER);
  const cols = [{ colAlias: Generals.providerBalance, mode: Number(seesBalance) }];
  for (const id of String(roleIds).split(',')) {
    update('role', Number(id), { funcs: funcs.map((code) => ({ id: code })), cols }, OWNER);
  }
}

const [CUSTOMER, SUPPLIER] = ['vx-mdm-saveCustomer', 'vx-mdm-saveSupplier'];

test.each<[method: string, form: Form, rights: string[], seesBalance: boolean, isSaved: boolean]>([
  [CUSTOMER, { balance: 5000 }, [], true, false],
  [CUSTOMER, { balance: '5000' }, [customer.adjustScore], true, false],
  [CUSTOMER, { balance: 5000 }, [customer.charge], true, true],
  [CUSTOMER, { balance: 5000 }, [customer.chargeAdd], true, true],
  [CUSTOMER, { balance: -50, initScore: 0 }, [], true, true],
  [CUSTOMER, { initScore: 99_999 }, [customer.charge], true, false],
  [CUSTOMER, { initScore: 99_999 }, [customer.adjustScore], true, true],
  [SUPPLIER, { balance: 500 }, [], false, false],
  [SUPPLIER, { balance: 500 }, [], true, true],
  [SUPPLIER, { balance: 0 }, [], false, true],
])('%s with %o by who may also %j', (method, form, rights, seesBalance, isSaved) => {
  position([customer.add, provider.add, ...rights], seesBalance);
  const name = `新来的${Math.random()}`;
  const fields = method === CUSTOMER ? { userCust: { userName: name } } : { org: { name } };
  const { code, msg } = clerk.post(method, { ...fields, ...form });
  expect(code === 0).toBe(isSaved);
  if (!isSaved) expect(msg).toContain('权限');
});
