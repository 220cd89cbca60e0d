/*
 * Drives account, top-up, bill and message methods as logged-in demo users and checks that
 * records, balances and permissions agree. The tests share one demo shop, opened once, and run in
 * order on whatever earlier ones left behind. They therefore compare with balances read
 * beforehand, make customers of their own, and put role columns and the clock back before they
 * end. Amounts are mostly checked twice, by the account's balance and by the records that led to
 * it.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { closeDb } from '../../core/records/db';
import { post, total } from '../../core/records/ledger';
import {
  dateText,
  insert,
  records as recordsOf,
  roundMoney,
  update,
} from '../../core/records/record';
import { openDemoShop } from '../../demo/demoShop';
import { payByScan } from '../../demo/payByScan';
import { demoSecurityCode } from '../../demo/seedUnit';
import { logIn, payTopUp } from '../../testShop';

const code = { securityCode: demoSecurityCode };
/**
 * Used where a test goes straight to the records or the ledger, as for role edits and the
 * withdrawal, instead of asking a method as a logged-in person.
 */
const session: Session = {
  id: '',
  unitId: 1,
  shopId: 11,
  userId: 101,
  isBoss: true,
  origin: '',
};
const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * A negative count gives a later day, so daysAgo(-1) is tomorrow.
 */
const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

/**
 * Set in beforeAll once the shop is open; the helpers below read it only when they are called, so
 * they may be defined earlier.
 */
let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openDemoShop();
  boss = logIn();
});
afterAll(closeDb);

const accounts = () => boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
/**
 * Asks anew on each call. A row kept in a constant is a snapshot, and its balMoney doesn't follow
 * later payments.
 */
const accountOf = (name: string) => accounts().find((one) => one.name === name) as Form;
const records = (form: Form) => boss.ask('vx-fin-acct-flow-list-report', form);

test('after weeks of bills of every kind the records of each account explain its balance', () => {
  const [from, to] = [daysAgo(20), daysAgo(3)];
  const kinds = new Set<number>();
  for (const { id: accId, balMoney } of accounts()) {
    const { rows, total, sum } = records({ accId });
    // An opening record carries the account's own id as its finIoId, where other records carry
    // that of a bill. An account without one sums to 0.
    const openings = rows.filter(({ finIoId }: Form) => finIoId === accId);
    const began = roundMoney(openings.reduce((all: number, { money }: Form) => all + money, 0));
    expect({ opening: began, closing: balMoney }).toEqual({
      opening: sum.opening,
      closing: sum.closing,
    });
    let balance = 0;
    // Rows come newest first, so a reversed copy replays them from the oldest: 700 and then -50
    // must show balances of 700 and 650. Copying matters, because reverse works in place and the
    // slices below rely on the original order. Rounding at every step keeps fractions from
    // drifting away from the stored balance.
    for (const row of [...rows].reverse()) {
      balance = roundMoney(balance + row.money);
      expect(row.balMoney).toBe(balance);
      expect(row.vxCaption.createdBy).toBeTruthy();
      kinds.add(row.bizType);
    }
    // Equal counts prove that the unlimited request wasn't cut to one page; otherwise the replay
    // would start in the middle of the history.
    expect([rows.length, balance]).toEqual([total, balMoney]);

    const some = records({ accId, proDateGte: from, proDateLte: to, pageSize: 7, pageNo: 2 });
    const { opening, closing, in: moneyIn, out } = some.sum;
    expect(roundMoney(opening + moneyIn - out)).toBe(closing);
    const ofTime = rows.filter(({ proDate }: Form) => proDate >= from && proDate <= to);
    // Page 2 at 7 rows a page skips indexes 0 to 6 and takes 7 to 13 of the same range, with both
    // end days included.
    expect(some.rows).toEqual(ofTime.slice(7, 14));
    const left = records({ accId, proDateGte: from, proDateLte: to, direction: 'out' });
    expect(left.rows).toEqual(ofTime.filter(({ money }: Form) => money < 0));
    expect(left.total).toBe(left.rows.length);
  }
  // A replay over few kinds of record would prove little, so the demo data must hold at least
  // seven different ones.
  expect(kinds.size).toBeGreaterThan(6);
});

test('who may not see balances learns none, however he asks', () => {
  const [{ id, cols }] = recordsOf('role', { code: 'manager' }, session);
  // The map builds new column objects, so cols keeps the original modes for the update that
  // restores the role below.
  const blind = cols.map((col: Form) => ({
    ...col,
    mode: col.colAlias === 'shopAccountBalance' ? 0 : col.mode,
  }));
  update('role', id, { cols: blind }, session);
  const box = { name: '保险柜', acctType: 12, chanId: 0, balMoney: 700, hashKey: 'safe' };
  const { val: safe } = boss.ask('vx-fin-simple-acct-save', box);
  const someone = logIn('13800000002');
  const accId = accountOf('现金').id;
  expect(someone.ask('vx-fin-acct-list-by-tenantReal', { id: accId }).rows[0].balMoney).toBe(
    undefined,
  );
  const { rows, sum } = someone.ask('vx-fin-acct-flow-list-report', { accId, pageSize: 5 });
  expect(sum).toEqual({});
  // Single movements stay visible to this person, while the running balance is left out of the
  // rows altogether: the 'in' check would fail even on a balMoney that is present but undefined.
  expect(rows[0].money).toEqual(expect.any(Number));
  expect(rows.some((row: Form) => 'balMoney' in row)).toBe(false);
  const [opening] = someone.ask('vx-fin-acct-flow-list-report', { accId: safe }).rows;
  expect(opening).toMatchObject({ proDate: dateText(), vxCaption: { bizType: '期初余额' } });
  // A new account's opening amount is its whole balance, so showing 700 here would give away what
  // the list hides. That is why this one record loses its money too.
  expect(opening.money).toBe(undefined);
  update('role', id, { cols }, session);
  const clerk = logIn('13800000003');
  // The id comes from a row that the other person could read, so the clerk is refused on a bill
  // that exists.
  const { finIoId } = rows[0];
  expect(clerk.post('vx-fin-acct-flow-list-report', { accId }).msg).toContain('权限');
  expect(clerk.post('vx-qtr-common-getMainDetails', { finIoId }).msg).toContain('权限');
});

test('who may not know the suppliers finds no name of one among the records', () => {
  const { id: compId, name } = boss.ask('vx-mdm-fetchSupplierList', { pageSize: 1 }).rows[0];
  const accId = accountOf('现金').id;
  boss.ask('vx-mdm-payForGiveMoney', { hashKey: 'named', compId, accountId: accId, payMoney: 5 });
  const [{ id, cols }] = recordsOf('role', { code: 'manager' }, session);
  // Filtering first and then appending leaves exactly one provider column with mode 0, whether or
  // not the role had one before.
  const others = cols.filter(({ colAlias }: Form) => colAlias !== 'provider');
  update('role', id, { cols: [...others, { colAlias: 'provider', mode: 0 }] }, session);
  // The first row is the latest record of the account, here the payment of 5 just made; no other
  // cash movement may come between.
  const newest = (person: typeof boss) =>
    person.ask('vx-fin-acct-flow-list-report', { accId, pageSize: 1 }).rows[0].vxCaption.compId;
  expect([newest(boss), newest(logIn('13800000002'))]).toEqual([name, '']);
  update('role', id, { cols }, session);
});

test('a payment that is given back takes its gift along, once, and after a top-up by itself', () => {
  const online = accountOf('扫码收款');
  const mobile = '13866660001';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '林晓', mobile }).val;
  const purse = () => {
    const found = boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
    return [found.balance, found.giftBalance];
  };
  const way = { typeId: 16384, accountId: online.id, money: 300, payFlag: 0, tallyType: 2 };
  const main = { hashKey: 'scan', shopId: 11, compId, rechargeMoney: 300, giftsMoney: 20 };
  const { val: billId } = boss.ask('vx-mdm-payForRechargeMoney', {
    isPend: '0',
    main: { ...main, proDate: dateText() },
    payways: [way],
  });
  boss.ask('vx-rofa-viprecharge-launchMisOnlinePay', { billId, payCode: '280000000000000001' });
  // The first look finds the payment still open and the second finds it paid, so the order of the
  // two values matters.
  for (const isPaid of [false, true]) {
    expect(boss.ask('vx-rofa-viprecharge-checkMisPayFlag', { billId }).val).toBe(isPaid);
  }
  const [{ finIoId }] = records({ accId: online.id, pageSize: 1 }).rows;
  expect(boss.ask('vx-qtr-common-getMainDetails', { finIoId })).toMatchObject({
    bizType: 7100,
    main: { id: billId, compId },
    payways: [{ money: 300, payFlag: 1 }],
  });
  expect(purse()).toEqual([300, 20]);

  const refund = (hashKey: string) =>
    boss.post('vx-rofa-viprecharge-refound', {}, { finIoId, hashKey, ...code });
  const { balMoney } = accountOf('扫码收款');
  // Posts the difference that leaves exactly 100 in the account: a balance of 1300, for example,
  // gets -1200. A refund of 300 then can't be covered, which leads to the refusal with a
  // rechargeUrl.
  post(insert('withdrawal', {}, session).id, dateText(), [
    { what: 'account', a: online.id, num: 100 - balMoney },
  ]);
  const refused = refund('a');
  expect(refused).toMatchObject({ code: 400, subCode: 401 });
  // A refusal must leave both the paid 300 and the gift of 20 untouched.
  expect(purse()).toEqual([300, 20]);
  // Paying the top-up finishes the refund without a second request. The account ends at 0: the 100
  // left, plus the missing 200, less the 300 given back.
  expect(payTopUp(refused.data.rechargeUrl)).toContain('已退款');
  expect([...purse(), accountOf('扫码收款').balMoney]).toEqual([0, 0, 0]);
  // Another key doesn't allow a second refund, because the bill is void by now.
  expect(refund('b').msg).toContain('已作废');
  expect(records({ accId: online.id, pageSize: 1 }).rows[0]).toMatchObject({ bizType: 5802 });
});

test('a collection is given back by who may collect; no sale of goods goes that way', () => {
  const online = accountOf('扫码收款');
  const mobile = '13866660002';
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '林夕', mobile }).val;
  const owes = () =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance;
  const way = { typeId: 16384, accountId: online.id, money: 80, payFlag: 0, tallyType: 2 };
  const main = { hashKey: 'collected', shopId: 11, compId, proDate: dateText(), srcType: 8 };
  // A collection has no detail lines and totals of 0; the 80 stands only in the payway, so it ends
  // up as the customer's balance.
  const { val: finIoId } = boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [],
    payways: [way],
    fin: {},
    main: { ...main, totalMoney: 0, totalNum: 0 },
  });
  payByScan(boss.ask, finIoId);
  expect([owes(), accountOf('扫码收款').balMoney]).toEqual([80, online.balMoney + 80]);
  expect(boss.ask('vx-qtr-common-getMainDetails', { finIoId }).bizType).toBe(1103);
  // The key depends on the bill alone, so the refused try and the boss's successful one share it.
  // A refusal therefore must not use the key up.
  const refund = (id: number, by = boss) =>
    by.post('vx-rofa-salesbill-refound', {}, { finIoId: id, hashKey: `back ${id}`, ...code });
  expect(refund(finIoId, logIn('13800000005')).msg).toContain('权限');
  expect(refund(finIoId).code).toBe(0);
  expect([owes(), accountOf('扫码收款').balMoney]).toEqual([0, online.balMoney]);
  const [sale] = boss.ask('vx-rofa-sales-bill-list', { shopId: 11, flag: 1, pageSize: 1 }).rows;
  expect(refund(sale.id).msg).toContain('不是收款单');
});

test('who was chosen is told of a payment, and reads it once', () => {
  const clerk = logIn('13800000003');
  // Clears what earlier tests may have left unread, so that the counts below start at zero.
  for (const { ask } of [clerk, boss]) ask('vx-rofa-message-makeMsg2Read');
  const unread = () => clerk.ask('vx-rofa-message-getUnreadMsgCount').val;
  const { id: accountId } = accountOf('扫码收款');
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '林晨', mobile: '13866660099' }).val;
  const pay = (money: number) => {
    const way = { typeId: 16384, accountId, money, payFlag: 0, tallyType: 2 };
    const main = { hashKey: `scan ${money}`, shopId: 11, compId, rechargeMoney: money };
    const form = { isPend: '0', main: { ...main, proDate: dateText() }, payways: [way] };
    const { val: billId } = boss.ask('vx-mdm-payForRechargeMoney', form);
    boss.ask('vx-rofa-viprecharge-launchMisOnlinePay', { billId, payCode: '280000000000000001' });
    // Looks once more than the top-up test needed to see a payment as paid, so a repeated look
    // would show up as a second message.
    for (const _look of [1, 2, 3]) boss.ask('vx-rofa-viprecharge-checkMisPayFlag', { billId });
  };
  pay(60);
  // Nobody has been chosen yet, so the payment of 60 tells no one.
  expect(unread()).toBe(0);
  boss.ask('vx-rofa-payNotifyConfig-save', { notifyFlag: 1, staffIds: '103,999' });
  pay(65);
  const { rows } = clerk.ask('vx-rofa-message-findMsgList', { readFlag: 0 }, { pageSize: 9 });
  // Matching against an array also demands its length: exactly one message, for 65, and none
  // afterwards for the earlier 60.
  expect(rows).toMatchObject([{ content: '人民路店收款65元', unread: 1, tagOne: 'viceScanPay' }]);
  expect(boss.ask('vx-rofa-message-getUnreadMsgCount').val).toBe(0);
  clerk.ask('vx-rofa-message-makeMsg2Read', { msgIds: rows[0].id });
  expect(unread()).toBe(0);
});

test('money of a counted day stays there, and goes back on the day on which its bill is cancelled', () => {
  const accId = accountOf('现金').id;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '周二' }).val;
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows as Form[];
  const { tenantSpuId, colorId, sizeId } = sku;
  // The default date is worked out at each call, so it follows the clock when that is moved. Each
  // bill is one piece at 100, paid in full from the cash account.
  const save = (method: string, hashKey: string, proDate = dateText()) => {
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
    const payway = { typeId: 1, accountId: accId, money: 100, payFlag: 1, tallyType: 1 };
    const main = { hashKey, compId, totalMoney: 100, proDate };
    const form = { isPend: 0, main, details: [line], payways: [payway], fin: { balance: 0 } };
    return boss.ask(method, form).val as number;
  };
  // Both days are fixed before the clock moves; afterwards second is the current day.
  const [first, second] = [dateText(), daysAgo(-1)];
  // Reads one day from two sources, the account's records and the day-end sum, which must tell the
  // same story. A day without a cash line counts as 0 received.
  const onDay = (day: string) => {
    const { sum } = records({ accId, proDateGte: day, proDateLte: day });
    const { cash } = boss.ask('vx-rofa-fetchDayEndSum', { proDateGte: day, proDateLte: day });
    const received = cash.accounts.find(({ name }: Form) => name === '现金')?.money ?? 0;
    return { moved: roundMoney(sum.in - sum.out), received };
  };
  const before = onDay(first);
  const sale = save('vx-rofa-saveBill', 'sold, cancelled later');
  const order = save('vx-rofa-saveSaleOrder', 'ordered, cancelled later');
  // Holds the sale and the order, 100 each, as they stand when the day is counted.
  const counted = onDay(first);
  expect(counted.moved).toBe(before.moved + 200);
  const balance = accountOf('现金').balMoney;

  // Only Date is faked, so real timers keep running. The finally block must restore it, or later
  // tests would run a day ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY_MS });
  try {
    // What is written today for yesterday was in nobody's count.
    const late = save('vx-rofa-saveBill', 'written late', first);
    // Someone other than the writer of the sale cancels it, so the records can show who did which
    // part.
    const manager = logIn('13800000002');
    for (const id of [sale, late]) manager.ask('vx-rofa-cancellationBill', { id });
    boss.ask('vx-rofa-orderCancellation', { id: order });
    // The first day stays as counted, and the second takes -100 for the sale and -100 for the
    // order. The late bill leaves no net amount on either day: its 100 and the taking back cancel
    // out.
    expect([onDay(first), onDay(second)]).toEqual([counted, { moved: -200, received: -200 }]);
    expect(accountOf('现金').balMoney).toBe(balance - 200);
    const own = records({ accId, proDateGte: first }).rows.filter(
      ({ finIoId }: Form) => finIoId === sale,
    );
    // Cancelling adds a record and leaves the old one in place: the newer -100 lies on the second
    // day, the original 100 still on the first.
    expect(own).toMatchObject([
      { proDate: second, money: -100, isTakenBack: true, vxCaption: { createdBy: '陈静' } },
      { proDate: first, money: 100, vxCaption: { createdBy: '李木子' } },
    ]);
    expect(total('balance', compId)).toBe(0);
  } finally {
    vi.useRealTimers();
  }
});

test('what an account began with stays, whoever changes its name later', () => {
  const manager = logIn('13800000002');
  const cash = accountOf('现金');
  const save = (form: Form) =>
    manager.post('vx-fin-simple-acct-save', form, { hashKey: undefined });
  const { id, name, acctType, chanId } = cash;
  const main = { hashKey: 'opened anew' };
  // The save is accepted, yet the -500 sent along has no effect on an account that already has its
  // history.
  expect(save({ id, name, acctType, chanId, balMoney: -500, main }).msg).toBe('');
  expect(accountOf('现金').balMoney).toBe(cash.balMoney);

  // Whoever hasn't heard that his new account is there still corrects what is in it.
  const box = { hashKey: 'a new box', name: '备用金', acctType: 12, chanId: 0, balMoney: 100 };
  const { val } = save(box).data;
  // Sends the same hashKey again, now with the id. The 120 replaces the opening 100 and isn't
  // added to it, which would give 220.
  expect(save({ ...box, id: val, balMoney: 120 }).msg).toBe('');
  expect(accountOf('备用金').balMoney).toBe(120);
});
