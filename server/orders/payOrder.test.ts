import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { callAs } from '../call';
import type { Form, Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const own: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
let cash: number;
let online: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const accounts = records('account', { shopId: 11, flag: 1 }, own);
  const of = (chanId: number) => Number(accounts.find((account) => account.chanId === chanId)?.id);
  [cash, online] = [of(AccountsTypes.CASH), of(AccountsTypes.ONLINE_PAY)];
});
afterAll(closeTestShop);

const way = (money: number, more: Form = {}) => ({
  typeId: 1,
  accountId: cash,
  money,
  payFlag: 1,
  tallyType: 1,
  ...more,
});

/** Somebody orders a piece for 1,000. */
function place() {
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `新娘${randomUUID()}` }).val;
  const price = { num: 1, price: 1000, realPrice: 1000, money: 1000 };
  const { val } = boss.ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { hashKey: randomUUID(), compId, totalMoney: 1000 },
    details: [{ tenantSpuId, colorId, sizeId, ...price }],
    payways: [way(100)],
    fin: {},
  });
  return { id: val as number, compId: compId as number };
}

const read = (id: number) => boss.ask('vx-rofa-loadOrderDetails', { id }).main;

test.each<[string, () => Form]>([
  ['his own', () => way(500, { typeId: BillCustomPayModelType.balancePay })],
  ['said to have come online', () => way(500, { accountId: online })],
  ['handed out', () => way(-50)],
  ['more than the goods cost', () => way(901)],
])('only what somebody hands over pays more of an order, not money that is %s', (_what, given) => {
  const { id, compId } = place();
  const reply = boss.post('vx-rofa-sales-order-pay', { id, payways: [given()] });
  expect(reply.code).toBe(-1);
  expect(read(id)).toMatchObject({ payMoney: 100, unpaid: 900 });
  expect(total('balance', compId)).toBe(100);
});

test('a customer’s orders are named where more can be paid for them', () => {
  const { id, compId } = place();
  const unpaidAt = (shopId: number) =>
    callAs({ ...own, shopId }, 'vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId })
      .data.unpaidOrders;
  expect(unpaidAt(own.shopId)).toMatchObject([{ id, money: 900 }]);
  expect(unpaidAt(12)).toEqual([]);
});
