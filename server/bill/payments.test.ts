import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { dateText, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
const inDays = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

let boss: ReturnType<typeof logIn>;
let sku: Form;
let compId: number;
let cash: number;
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '付款客户' }).val;
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  cash = accounts.find(({ name }) => name === '现金')?.id;
});
afterAll(closeTestShop);

const kinds: Record<string, (main: Form, way: Form) => [method: string, form: Form]> = {
  sale: (main, way) => {
    const { money } = way;
    const { tenantSpuId, colorId, sizeId } = sku;
    const price = Math.abs(money);
    const num = Math.sign(money);
    const line = { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
    return ['vx-rofa-saveBill', { main, details: [line], payways: [way], fin: {} }];
  },
  recharge: (main, way) => [
    'vx-mdm-payForRechargeMoney',
    { main: { ...main, rechargeMoney: way.money }, payways: [way] },
  ],
  payment: (main, way) => {
    const [{ id }] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
    const { money: payMoney, accountId } = way;
    return ['vx-mdm-payForGiveMoney', { ...main, compId: id, accountId, payMoney }];
  },
};

test.each<[string, Form, Form, string]>([
  ['no day', { proDate: 'abc' }, {}, '日期不正确'],
  ['a day that no month has', { proDate: '2026-02-31' }, {}, '日期不正确'],
  ['a day ahead', { proDate: inDays(2) }, {}, '不能晚于今天'],
  ['tomorrow, where it is tomorrow', { proDate: inDays(1) }, {}, ''],
  ['a part of a cent', {}, { money: 10.004 }, '最多2位小数'],
  ['no account', {}, { accountId: undefined }, '请选择资金账户'],
])(
  'every bill that is paid asks for a day, an amount and an account: %s',
  (_, main, way, refusal) => {
    const refusals = Object.values(kinds).map((formOf) => {
      key += 1;
      const head = {
        hashKey: `paid ${key}`,
        shopId: 11,
        compId,
        proDate: dateText(),
        totalMoney: 10,
      };
      const payway = { typeId: 1, accountId: cash, money: 10, payFlag: 1, tallyType: 1, ...way };
      const { code, msg } = boss.post(...formOf({ ...head, ...main }, payway));
      return code === 0 ? '' : msg;
    });
    const expected = refusal ? expect.stringContaining(refusal) : '';
    expect(refusals).toEqual(refusals.map(() => expected));
  },
);

test('what a bill was saved with before stays as it is', () => {
  key += 1;
  const main = { hashKey: `paid ${key}`, shopId: 11, compId, totalMoney: 10 };
  const way = { typeId: 1, accountId: cash, money: 10, payFlag: 1, tallyType: 1 };
  const { val: id } = boss.ask(...kinds.sale(main, way));
  const own = { unitId: 1, userId: 101, shopId: 11, id: '', isBoss: true, origin: '' };
  update('sale', id, { proDate: '2099-01-01' }, own);
  const { details, payways, ...full } = boss.ask('vx-rofa-getBillFull', { id });
  const edited = { ...full.main, hashKey: 'again', rem: '改备注' };
  boss.ask('vx-rofa-saveBill', { main: edited, details, payways, fin: {} });
});

test('a stopped account takes nothing new; what it got before stays, or goes back', () => {
  const saleOf = (money: number, more: Form = {}) => {
    key += 1;
    const main = { hashKey: `paid ${key}`, shopId: 11, compId, totalMoney: money, ...more };
    return kinds.sale(main, { typeId: 1, accountId: bank, money, payFlag: 1, tallyType: 1 });
  };
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const bank: number = accounts.find(({ acctType }) => acctType === 13)?.id;
  const { val: id, ver } = boss.ask(...saleOf(10));
  boss.ask('vx-fin-acct-disable', { id: bank });
  expect(boss.post(...saleOf(10)).msg).toContain('已停用');
  expect(boss.post(...saleOf(12, { id, ver })).msg).toBe('');
  expect(boss.post(...saleOf(-10)).msg).toBe('');
  boss.ask('vx-fin-acct-enable', { id: bank });
});

test('goods leave a shop on a day that there is', () => {
  const { tenantSpuId, colorId, sizeId } = sku;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 1 }];
  const send = (bizDate: string) =>
    boss.post('vx-rofa-saveTransfersBill', {
      hashKey: `moved ${bizDate}`,
      otherShopId: 12,
      bizDate,
      billDetails,
    }).msg;
  expect(['abc', inDays(2), dateText()].map(send)).toEqual([
    '单据日期不正确',
    '单据日期不能晚于今天',
    '',
  ]);
});
