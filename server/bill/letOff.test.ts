import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { dateText, roundMoney } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SAVE = 'vx-rofa-saveBill';
const SHOP = 11;
const [SELLER, CASHIER] = [103, 105];
const PRICE = 100;

let boss: ReturnType<typeof logIn>;
let sku: Form;
let accountId: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows;
  accountId = accounts.find(({ name }) => name === '现金')?.id;
});
afterAll(closeTestShop);

const cash = (money: number) => [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];

const pieces = (num = 1, more: Form = {}) => {
  const { tenantSpuId, colorId, sizeId } = sku;
  const price = { price: PRICE, realPrice: PRICE, money: PRICE * num };
  return { tenantSpuId, colorId, sizeId, num, ...price, ...more };
};

function save({ main, ...parts }: Form): number {
  const head = { hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), ownerId: CASHIER };
  const form = { isPend: 0, details: [], fin: {}, ...parts, main: { ...head, ...main } };
  return boss.ask(SAVE, form).val;
}

/** A debt is paid but for so much; says on which bill. */
type Pay = (debt: Form, letOff: number, id?: number) => number;

const settling =
  (details: () => Form[], price = 0): Pay =>
  ({ id, compId }, letOff, former) => {
    const totalMoney = PRICE + price - letOff;
    const main = { id: former, compId, totalMoney, favorMoney: letOff };
    const fin = { verifyBillIds: String(id), verifyMoney: -PRICE };
    return save({ main, details: details(), payways: cash(totalMoney), fin });
  };

const WAYS: Record<string, Pay> = {
  'on the sale itself'({ id, compId, ownerId }, letOff) {
    const { main, details } = boss.ask('vx-rofa-getBillFull', { id });
    const totalMoney = PRICE - letOff;
    const head = { id, ver: main.ver, compId, ownerId, totalMoney, favorMoney: letOff };
    return save({ main: head, details, payways: cash(totalMoney) });
  },
  'by "Collect"'({ compId }, letOff, id) {
    const main = { id, compId, srcType: BillRecordType.CollectionBill, favorMoney: letOff };
    return save({ main, payways: cash(PRICE - letOff) });
  },
  'with a bill that settles it': settling(() => []),
  'beside a gift': settling(() => [pieces(1, { realPrice: 0, money: 0, typeId: 2 })]),
};

/** What everybody reads of it. */
function figures(compId: number) {
  const days = { proDateGte: '2020-01-01', proDateLte: dateText() };
  const staff: Form[] = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', undefined, {
    ...days,
    pageSize: 0,
  }).rows;
  const of = (id: number) => staff.find(({ ownerId }) => ownerId === id)?.performance ?? 0;
  const profit = boss.ask('vx-rofa-diary-findProfitSum', days);
  return {
    seller: of(SELLER),
    cashier: of(CASHIER),
    sold: profit.money,
    wipedOff: profit.faverMoney,
    listed: boss.ask('vx-rofa-sales-bill-list', { ...days, compId, flag: 1 }).sum.totalMoney,
    bought: boss.ask('vx-mdm-user-cust-stat', { compId }).totalMoney,
  };
}

function openDebt() {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: `欠款${randomUUID()}` });
  const before = figures(compId);
  const main = { compId, ownerId: SELLER, totalMoney: PRICE, proDate: '2026-03-01' };
  const id = save({ main, details: [pieces()], payways: [] });
  const rise = () =>
    Object.fromEntries(
      Object.entries(figures(compId)).map(([name, num]) => [
        name,
        roundMoney(num - before[name as keyof typeof before]),
      ]),
    );
  return { debt: { id, compId, ownerId: SELLER }, rise };
}

const left = (money: number) => ({
  seller: money,
  cashier: 0,
  sold: money,
  wipedOff: PRICE - money,
  listed: money,
  bought: money,
});

test.each(Object.entries(WAYS))(
  'what is let off of a debt comes from who had sold the goods: %s',
  (_way, pay) => {
    const { debt, rise } = openDebt();
    expect(rise()).toEqual(left(PRICE));
    const paid = pay(debt, 10);
    expect(rise()).toEqual(left(90));
    if (paid === debt.id) return;
    // The page of the sale says that its whole price is settled.
    const { main } = boss.ask('vx-rofa-getBillFull', { id: debt.id });
    expect(main).toMatchObject({ unpaidMoney: 0, settledLater: PRICE });
    pay(debt, 30, paid);
    expect(rise()).toEqual(left(70));
    pay(debt, 0, paid);
    expect(rise()).toEqual(left(PRICE));
    pay(debt, 20, paid);
    boss.ask('vx-rofa-cancellationBill', { id: paid, hashKey: randomUUID() });
    expect(rise()).toEqual(left(PRICE));
  },
);

test('new goods on the same bill are cheaper first', () => {
  const { debt, rise } = openDebt();
  settling(() => [pieces()], PRICE)(debt, 10);
  expect(rise()).toMatchObject({ seller: 100, cashier: 90 });
});

test('what was let off of a sale that is cancelled since counts nowhere', () => {
  const { debt, rise } = openDebt();
  WAYS['by "Collect"'](debt, 10);
  boss.ask('vx-rofa-cancellationBill', { id: debt.id, hashKey: randomUUID() });
  expect(rise()).toEqual({ ...left(0), wipedOff: 0 });
});
