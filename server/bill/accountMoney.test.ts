/*
 * Checks which day's cash drawer the money of a bill lands in when the bill is saved, changed or
 * cancelled. Before each test a sale of three shirts is saved for yesterday under a faked clock,
 * so moved() starts at [300, 0]: yesterday first, today second. The tests then resend that bill
 * through sell or change with a moneyDay, and compare the booked flow with the baseline in before.
 * The session in boss, the bill in saved and that baseline are shared variables, set up afresh
 * each time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ASKS_MONEY_DAY } from '../../src/bill/saveRefusals';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import type { Form, Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText, update } from '../core/records/record';
import { logIn, openTestShop } from '../testShop';

const OWNER: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const DAY = 86_400_000;
const YESTERDAY = dateText(new Date(Date.now() - DAY));

let boss: ReturnType<typeof logIn>;
let cash: number;
let shirt: Form;
let saved: Form;
let before: number[];

/**
 * Sums the booked flow of one account per day; a day without rows gives 0. Today is read from the
 * clock at each call, so while the clock is faked both entries are yesterday.
 */
const onDays = (account: number) =>
  [YESTERDAY, dateText()].map((day) =>
    rows<{ money: number }>(
      "SELECT num money FROM flow WHERE what = 'account' AND a = ? AND proDate = ?",
      account,
      day,
    ).reduce((sum, { money }) => sum + money, 0),
  );
const inDrawer = () => onDays(cash);
const moved = () => inDrawer().map((money, index) => money - before[index]);

/** Shirts at 100 each, paid in cash. */
function sell(num: number, main: Form = {}, more: Form = {}) {
  const money = num * 100;
  // Dated yesterday unless main overrides it. With id and ver in main the call changes that bill
  // instead of entering a new one; keys in more replace whole parts, such as payways.
  const head = { hashKey: `${Math.random()}`, shopId: 11, compId: 0, proDate: YESTERDAY };
  return boss.post('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...shirt, num, price: 100, realPrice: 100, money }],
    payways: [{ typeId: 1, tallyType: 1, payFlag: 1, accountId: cash, money }],
    fin: {},
    main: { ...head, totalMoney: money, totalNum: num, ...main },
    ...more,
  });
}

beforeEach(() => {
  openTestShop();
  // Only Date is faked; timers stay real.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY });
  boss = logIn();
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find(({ name }) => name === '现金')?.id;
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  shirt = { tenantSpuId, colorId, sizeId };
  // Only the first entry counts here, taken before the sale so that its 300 shows up as moved. The
  // second is replaced once the clock is real again.
  before = inDrawer();
  saved = sell(3).data;
  vi.useRealTimers();
  boss = logIn();
  before = [before[0], inDrawer()[1]];
});

// Restores the clock even when the setup fails while it is still faked.
afterEach(() => vi.useRealTimers());

/**
 * Resends the saved sale with another number of shirts. The ver is read anew each time, so several
 * changes can follow one another.
 */
const change = (num: number, moneyDay?: string) => {
  const { val: id } = saved;
  const { ver } = boss.ask('vx-rofa-getBillFull', { id, isPend: 0 }).main;
  return sell(num, { id, ver }, { moneyDay });
};

test.each([
  ['handed back today', 'today', [300, -100]],
  ['mistyped that day', 'then', [200, 0]],
  ['changed by an application that asks nobody', undefined, [200, 0]],
])('money of a sale of yesterday that was %s', (_what, moneyDay, expected) => {
  expect(change(2, moneyDay).code).toBe(0);
  expect(moved()).toEqual(expected);
});

test('the day is asked for only where money moves, and each later change keeps what the drawers had', () => {
  expect(change(3, 'ask').code).toBe(0);
  // A refused change books nothing: the totals below count from three shirts, 300 - 100 + 200.
  expect(change(2, 'ask').code).toBe(ASKS_MONEY_DAY);
  change(2, 'today');
  change(4, 'today');
  expect(moved()).toEqual([300, 100]);
  change(5, 'then');
  expect(moved()).toEqual([400, 100]);
  boss.ask('vx-rofa-cancellationBill', { id: saved.val });
  // Cancelling takes all 500 out of today, 100 - 500, and leaves yesterday's 400 alone.
  expect(moved()).toEqual([400, -400]);
});

test('what was paid by card and noted as cash is corrected without a question, and keeps its days', () => {
  change(4, 'today');
  const { rows: accounts } = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 });
  const card = accounts.find(({ name }: Form) => name === '银行卡')?.id;
  const { val: id } = saved;
  const { ver } = boss.ask('vx-rofa-getBillFull', { id, isPend: 0 }).main;
  // Hides the outer baseline for the card only; moved() still measures cash.
  const before = onDays(card);
  const payways = [{ typeId: 1, tallyType: 1, payFlag: 1, accountId: card, money: 400 }];
  expect(sell(4, { id, ver }, { payways, moneyDay: 'ask' }).code).toBe(0);
  expect(moved()).toEqual([0, 0]);
  expect(onDays(card).map((money, index) => money - before[index])).toEqual([300, 100]);
});

test('a sale that is moved to today leaves yesterday’s drawer what it was counted with', () => {
  const { val: id } = saved;
  const { ver } = boss.ask('vx-rofa-getBillFull', { id, isPend: 0 }).main;
  const main = { id, ver, proDate: dateText() };
  expect(sell(2, main, { moneyDay: 'ask' }).code).toBe(ASKS_MONEY_DAY);
  expect(sell(2, main, { moneyDay: 'today' }).code).toBe(0);
  expect(moved()).toEqual([300, -100]);
  // The two shirts left are worth 200, so today goes from -100 to -300.
  boss.ask('vx-rofa-cancellationBill', { id });
  expect(moved()).toEqual([300, -300]);
});

test('a sale of today is corrected without a question', () => {
  saved = sell(3, { proDate: dateText() }).data;
  const { ver } = boss.ask('vx-rofa-getBillFull', { id: saved.val, isPend: 0 }).main;
  const main = { id: saved.val, ver, proDate: dateText() };
  expect(sell(2, main, { moneyDay: 'ask' }).code).toBe(0);
  expect(moved()).toEqual([300, 200]);
});

test('who may not date bills has today’s money in today’s drawer, whatever day his bill is of', () => {
  const clerk = logIn('13800000003');
  const may = (val: '0' | '1') => {
    const own = { ownerId: Number(clerk.record.roleIds), val };
    const codes = [
      RoleParamKeys.MODIFY_SALE_BILL_PRODATE_ENABLE,
      RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE,
    ];
    const data = codes.map((code) => ({ ...own, code }));
    boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, data });
  };
  const prices = { stdprice1: 100, stdprice2: 100, priceBySku: 0, special: 0, discount: 1 };
  update('dres_style', shirt.tenantSpuId, prices, OWNER);
  // sell posts through boss, so the clerk's session takes its place for one call and is put back
  // before the check.
  const asClerk = (...sale: Parameters<typeof sell>) => {
    const owner = boss;
    boss = clerk;
    const { data, msg } = sell(...sale);
    boss = owner;
    expect(msg).toBe('');
    return data;
  };
  may('0');
  const { val: id, ver } = asClerk(1);
  expect(moved()).toEqual([300, 100]);
  const recharge = {
    main: { hashKey: 'recharge', shopId: 11, compId: 0, proDate: YESTERDAY, rechargeMoney: 50 },
    payways: [{ typeId: 1, tallyType: 1, payFlag: 1, accountId: cash, money: 50 }],
    isPend: 0,
    fin: {},
  };
  recharge.main.compId = boss.ask('vx-mdm-saveCustomer', { userName: '充值' }).val;
  clerk.ask('vx-mdm-payForRechargeMoney', recharge);
  expect(moved()).toEqual([300, 150]);

  // It stays there when the bill is changed, also from today to yesterday.
  sell(2, { id, ver });
  const today = asClerk(1, { proDate: dateText() });
  asClerk(1, { id: today.val, ver: today.ver });
  // From 150, the boss's second shirt adds 100 and the clerk's new sale 100, all today.
  expect(moved()).toEqual([300, 350]);

  // What was owed at first, or is still owed of somebody else's bill, is paid today, too.
  const { compId } = recharge.main;
  const half = [{ ...recharge.payways[0], money: 100 }];
  for (const [enter, payways, then] of [
    [asClerk, [], 300],
    [(...sale: Parameters<typeof sell>) => sell(...sale).data, half, 400],
  ] as const) {
    const owed = enter(2, { compId }, { payways });
    asClerk(2, { compId, id: owed.val, ver: owed.ver });
    // The 200 of the bill come on top of 300 and 350, 850 in all. Unpaid at first, they all go to
    // today, [300, 550]; with half paid on the boss's bill of yesterday, [400, 450].
    expect(moved()).toEqual([then, 850 - then]);
    boss.ask('vx-rofa-cancellationBill', { id: owed.val });
    expect(moved()).toEqual([300, 350]);
  }
  may('1');
  asClerk(1);
  expect(moved()).toEqual([400, 350]);
  boss.ask('vx-rofa-cancellationBill', { id });
  // The cancelled bill held two shirts, both booked today, so 350 falls to 150.
  expect(moved()).toEqual([400, 150]);
});
