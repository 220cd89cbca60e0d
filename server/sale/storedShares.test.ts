import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { PayMode, PayMoneyRoundMode, PayType } from '../../src/bill/StoredPayRules';
import type { Form } from '../core/people/session';
import { post as book } from '../core/records/ledger';
import { dateText } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let sku: Form;
let cash: Form;
let compId: number;
let count = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find(({ name }) => name === '现金') as Form;
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '储值客户', mobile: '13900990001' }).val;
  book(-1, dateText(), [
    { what: 'stored', a: compId, num: 9000 },
    { what: 'gift', a: compId, num: 9000 },
  ]);
});
afterAll(closeTestShop);

const setRule = (rule: Form) =>
  boss.ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
    payMode: PayMode.SeparatePay,
    giftPayMoneyRoundMode: PayMoneyRoundMode.None,
    giftPayMode: PayType.CustomAmount,
    storeValuePayMode: PayType.CustomAmount,
    ...rule,
  });

/** A sale of 99.50, of which the customer's own money pays a part. */
function sell(paid: { gift?: number; principal?: number }, main: Form = {}) {
  const { gift = 0, principal = 0 } = paid;
  const { tenantSpuId, colorId, sizeId } = sku;
  const money = 99.5;
  const ways = [
    { typeId: 1, accountId: cash.id, money: money - gift - principal },
    { typeId: BillCustomPayModelType.balancePay, money: principal },
    { typeId: BillCustomPayModelType.storedGiftPay, money: gift },
  ];
  count += 1;
  return boss.post('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: `shares ${count}`, shopId: 11, compId, totalMoney: money, ...main },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money }],
    payways: ways.filter((way) => way.money).map((way) => ({ ...way, payFlag: 1, tallyType: 1 })),
    fin: { balance: 0 },
  });
}

const { ByReceivableRatio, ByFixedAmount } = PayType;

test.each<[string, rule: Form, most: { gift?: number; principal?: number }]>([
  ['a share of gift money', { giftPayMode: ByReceivableRatio, giftPayValue: '10' }, { gift: 9.95 }],
  [
    'a share in whole amounts',
    { giftPayMode: ByReceivableRatio, giftPayValue: 10, giftPayMoneyRoundMode: 1 },
    { gift: 9 },
  ],
  ['a fixed amount of gift money', { giftPayMode: ByFixedAmount, giftPayValue: 20 }, { gift: 20 }],
  ['no gift money at all', { giftPayMode: 0 }, { gift: 0 }],
  [
    'a share of principal',
    { storeValuePayMode: ByReceivableRatio, storeValuePayValue: 50 },
    { principal: 49.75 },
  ],
])('a form made by hand pays no more than %s', (_what, rule, most) => {
  setRule(rule);
  const [[kind, money]] = Object.entries(most);
  expect(sell({ [kind]: money }).code).toBe(0);
  expect(sell({ [kind]: money + 0.01 }).msg).toContain(`${money}元`);
  setRule({ ...rule, payMode: PayMode.MergePay });
  expect(sell({ [kind]: money + 0.01 }).code).toBe(0);
});

test('a sale that is changed keeps the gift money that a former rule allowed', () => {
  setRule({});
  const { val: id, ver } = sell({ gift: 80 }).data;
  setRule({ giftPayMode: ByFixedAmount, giftPayValue: 20 });
  expect(sell({ gift: 81 }, { id, ver }).msg).toContain('20元');
  expect(sell({ gift: 80 }, { id, ver }).code).toBe(0);
});
