import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { dateText } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
let accounts: Form[];
let keys = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
beforeEach(() => {
  accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
});
afterAll(closeTestShop);

const accountOf = (name: string) => accounts.find((one) => one.name === name)?.id;
const balanceOf = (name: string) =>
  boss.ask('vx-fin-acct-list-by-tenantReal', { id: accountOf(name) }).rows[0].balMoney;

const SAVE = { 1: 'vx-rofa-finInBill-saveBill', 2: 'vx-rofa-finExpBill-saveBill' };
const VOID = { 1: 'vx-rofa-finInBill-deleteBill', 2: 'vx-rofa-finExpBill-deleteBill' };
type Kind = keyof typeof SAVE;

function form(money: number, { proDate = dateText(), catId = 'out1', account = '银行卡' } = {}) {
  keys += 1;
  const main = { hashKey: `cash ${keys}`, proDate, rem: '' };
  const payways = [{ accountId: accountOf(account), money, payFlag: 1, tallyType: 1 }];
  return { main, details: [{ catId, money }], payways };
}
const book = (kind: Kind, money: number, more?: Parameters<typeof form>[1]) =>
  boss.ask(SAVE[kind], form(money, more)).val as number;

const MAY = { proDateGte: '2021-05-01', proDateLte: '2021-05-31' };
const month = (more: Form = {}) =>
  boss.ask('vx-rofa-finInExpBill-findBillWithOneDet', { ...MAY, ...more });

test.each<[string, () => Form, string]>([
  ['a negative expense would fill the drawer', () => form(-100), '大于0'],
  ['nothing spent is no bill', () => form(0), '大于0'],
  ['an empty bill', () => ({ ...form(5), details: [] }), '类型'],
  ['a category of the other kind', () => form(5, { catId: 'in1' }), '类型'],
  ['the online-pay account fills itself', () => form(5, { account: '扫码收款' }), '账户'],
  ['the mall account too', () => form(5, { account: '线上商城' }), '账户'],
  ['a stopped account takes nothing more', () => form(5, { account: '旧收款码' }), '账户'],
  ['two amounts', () => ({ ...form(5), details: [{ catId: 'out1', money: 6 }] }), '不符'],
  [
    'a saved bill stays as it is',
    () => {
      const saved = form(5);
      const id = boss.ask(SAVE[2], saved).val;
      return { ...saved, main: { ...saved.main, id }, details: [{ catId: 'out1', money: 7 }] };
    },
    '不能修改',
  ],
])('refused: %s', (_reason, make, message) => {
  const given = make();
  const before = balanceOf('银行卡');
  expect(boss.post(SAVE[2], given).msg).toContain(message);
  expect(balanceOf('银行卡')).toBe(before);
});

test('a month by day: pages count bills, and each day has the sums of all its bills', () => {
  const before = balanceOf('银行卡');
  const rent = book(2, 3000, { proDate: '2021-05-05' });
  for (const money of [10, 20]) book(2, money, { proDate: '2021-05-05', catId: 'out2' });
  book(1, 500, { proDate: '2021-05-05', catId: 'in1', account: '现金' });
  book(1, 70, { proDate: '2021-05-09', catId: 'in2' });
  expect(balanceOf('银行卡') - before).toBe(-2960);

  const sum = { inMoney: 570, outMoney: 3030 };
  const [first, second] = [1, 2].map((pageNo) => month({ pageNo, pageSize: 3 }));
  expect([first.total, first.sum, second.sum]).toEqual([5, sum, sum]);
  const fifth = { proDate: '2021-05-05', inMoney: 500, outMoney: 3030 };
  expect(first.rows).toMatchObject([{ proDate: '2021-05-09', inMoney: 70, outMoney: 0 }, fifth]);
  expect(second.rows).toMatchObject([fifth]);
  expect([...first.rows, ...second.rows].flatMap((day: Form) => day.oneDetDTOList)).toHaveLength(5);

  expect(month({ inExpType: 2, catId: 'out2' }).sum).toEqual({ inMoney: 0, outMoney: 30 });
  expect(month({ accountId: accountOf('现金') }).sum).toEqual({ inMoney: 500, outMoney: 0 });
  const spent = boss.ask('vx-rofa-finInExpBill-findClsSumChart', {
    ...MAY,
    inExpType: 2,
    flag: '1',
  });
  expect(spent).toMatchObject({
    sum: { money: 3030 },
    rows: [
      { catId: 'out1', catName: '房租', money: 3000, ratio: 99.01 },
      { catId: 'out2', catName: '水电费', money: 30, ratio: 0.99 },
    ],
  });
  const details = boss.ask('vx-rofa-finInExpDetail-list', { ...MAY, inExpType: 2, catId: 'out2' });
  expect(details).toMatchObject({ total: 2, sum: { money: 30 } });

  boss.ask(VOID[2], { id: rent });
  expect(month().sum).toEqual({ inMoney: 570, outMoney: 30 });
  expect(month({ flag: -1 })).toMatchObject({ total: 1, sum: { outMoney: 3000 } });
  expect(balanceOf('银行卡') - before).toBe(40);
});

test('who voids an expense again after a lost answer gets it, though he is asked anew for the day of its money', () => {
  const form = { id: book(2, 30), hashKey: 'void 30' };
  const replies = ['then', 'ask'].map((moneyDay) => boss.post(VOID[2], { ...form, moneyDay }));
  expect(replies.map(({ code, data }) => [code, data])).toEqual([
    [0, { val: form.id }],
    [0, { val: form.id }],
  ]);
});

test('what goes from the till to the bank moves both, and is neither earned nor spent', () => {
  const july = { proDateGte: '2021-07-01', proDateLte: '2021-07-31' };
  const asked = { ...july, shopIds: '11' };
  const [cash, bank] = ['现金', '银行卡'].map(balanceOf);
  const cashBook = { proDate: '2021-07-01' };
  book(2, 40, cashBook);
  book(1, 5, { ...cashBook, catId: 'in1' });
  const [paidIn] = boss.ask('vx-config-list-dict', {
    typeId: 1002,
    codeName: '自有账户互转、老板存取款',
  }).rows;
  boss.ask('vx-config-save-dict', { id: paidIn.id, typeId: 1002, codeName: '存款' });
  book(2, 300, { ...cashBook, catId: 'own', account: '现金' });
  book(1, 300, { ...cashBook, catId: 'own' });

  expect(['现金', '银行卡'].map(balanceOf)).toEqual([cash - 300, bank + 265]);
  const sum = { inMoney: 5, outMoney: 40 };
  const [shown] = boss.ask('vx-rofa-finInExpBill-findBillWithOneDet', july).rows;
  expect(shown).toMatchObject(sum);
  expect(shown.oneDetDTOList[0]).toMatchObject({ money: 300, vxCaption: { catId: '存款' } });
  expect(boss.ask('vx-rofa-fetchDayEndSum', asked).cash).toMatchObject(sum);
  expect(boss.ask('vx-rofa-diary-findOperatingProfit', asked)).toMatchObject({
    finInMoney: 5,
    finExpMoney: 40,
    profit: -35,
  });
  for (const inExpType of [1, 2]) {
    const { rows } = boss.ask('vx-rofa-finInExpBill-findClsSumChart', { ...july, inExpType });
    expect(rows).toMatchObject([{ money: inExpType === 1 ? 5 : 40, ratio: 100 }]);
  }
});

test('a category has a code from the start, and its bills follow its name', () => {
  const add = { typeId: 1003, codeName: '停车费' };
  const { val: id } = boss.ask('vx-config-save-dict', add);
  const [{ bizCode: catId }] = boss.ask('vx-config-list-dict', { id }).rows;
  const bill = book(2, 15, { catId });
  expect(boss.post('vx-config-save-dict', { id, typeId: 1003, codeName: ' ' }).msg).toContain(
    '名称',
  );
  boss.ask('vx-config-save-dict', { id, typeId: 1003, codeName: '停车' });
  boss.ask('vx-config-disable-dict', { id });
  const full = boss.ask('vx-rofa-finInExpBIll-getBillFull', { id: bill, inExpType: 2 });
  expect(full).toMatchObject({
    main: { catId, vxCaption: { catId: '停车' } },
    details: [{ money: 15 }],
  });
  expect(boss.post(SAVE[2], form(15, { catId })).msg).toContain('停用');
});

test.each([
  ['vx-rofa-finExpBill-deleteBill', { id: 1 }],
  ['vx-rofa-finInExpBill-findBillWithOneDet', MAY],
  ['vx-rofa-finInExpBill-findClsSumList', MAY],
  ['vx-config-save-dict', { typeId: 1003, codeName: '杂费' }],
  ['vx-config-disable-dict', { id: 1, typeId: 1003 }],
])('a clerk may not call %s', (method, given) => {
  expect(logIn('13800000003').post(method, given).msg).toContain('权限');
});
