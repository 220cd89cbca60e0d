/*
 * Runs the goods analysis methods against a test shop with 60 styles and 120 sales, logged in as
 * the boss except where a clerk's rights are tried. The tests compare methods with each other
 * rather than with fixed sums: the same money must come out however it is divided. They share one
 * shop, and what one test changes or sells stays there for those after it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { dateText, find, update } from '../../core/records/record';
import { unsalableDays } from '../../goods/unsalable';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;

// The shop has to be open before anyone can log in to it.
beforeAll(() => {
  openTestShop({ styles: 60, sales: 120 });
  boss = logIn();
});
afterAll(closeTestShop);

const period = { proDateGte: '2020-01-01', proDateLte: dateText() };
/**
 * Works in whole cents, so that adding many amounts brings no floating point error into the exact
 * comparisons. It goes down into subRows because a class row holds only its own sales: 12.5 with a
 * sub-row of 3.25 gives 1250 + 325 = 1575.
 */
const cents = (rows: Form[], field: string): number =>
  rows.reduce(
    (sum, row) => sum + Math.round(row[field] * 100) + cents(row.subRows ?? [], field),
    0,
  );

/** All pages of a list. */
function read(method: string, jsonParam: Form, fields: Form = {}) {
  const all: Form[] = [];
  // Asks until as many rows are collected as `total` promises; 45 rows take three pages of 20. An
  // empty page ends the loop too, or a total that is too high would keep it going for good.
  for (let pageNo = 1; ; pageNo += 1) {
    const { rows, total } = boss.ask(method, jsonParam, {
      pageSize: '20',
      ...fields,
      pageNo: String(pageNo),
    });
    all.push(...rows);
    if (all.length >= total || !rows.length) return all;
  }
}

test('however sales are divided, the parts add up to all that was sold, and goods to their part', () => {
  const all = read('vx-rofa-fetchStatSpuStates', period);
  const money = cents(all, 'actualSalesMoney');
  expect(money).toBeGreaterThan(0);
  // Each entry holds the typeId to divide by, the field that carries the id in the answer, and the
  // field that filters goods by it. The last two differ only for classes.
  const properties = [
    [1, 'colorId', 'colorId'],
    [2, 'sizeId', 'sizeId'],
    [3, 'brandId', 'brandId'],
    [4, 'classId', 'classIds'],
    [5, 'suppId', 'suppId'],
  ] as const;
  for (const [typeId, field, filter] of properties) {
    const parts = read('vx-rofa-fetchMatPercentData', { ...period, typeId });
    expect(cents(parts, 'actualSalesMoney')).toBe(money);
    for (const part of parts.slice(0, 3)) {
      const goods = read('vx-rofa-fetchStatSpuStates', { ...period, [filter]: part[field] });
      expect(cents(goods, 'actualSalesMoney')).toBe(Math.round(part.actualSalesMoney * 100));
    }
  }
  const table = read('vx-rofa-fetchMatStatisticsSalesData', {
    ...period,
    orderBy: 'totalMoney',
    orderByDesc: true,
  });
  expect(cents(table, 'totalMoney')).toBe(money);
  // vxSeq must run on from 1 across the pages, not start again on each.
  expect(table.map(({ vxSeq }) => vxSeq)).toEqual(table.map((_row, place) => place + 1));
  const profit = boss.ask('vx-rofa-diary-findProfitSum', period);
  expect(money).toBe(Math.round(profit.money * 100));
});

test.each([
  'vx-rofa-fetchMatStatisticsSalesData',
  'vx-rofa-fetchStatSpuStates',
  'vx-rofa-fetchProfitBySku',
])('goods without a season, a brand or a supplier are found by that: %s', (method) => {
  const sold = read(method, period).map(({ tenantSpuId }) => tenantSpuId);
  const session = { ...boss.record, id: '' } as unknown as Session;
  for (const field of ['season', 'brandId', 'suppId'] as const) {
    // Reads the record afresh at each call, so the same test picks a style that has the property
    // before the update and shows below that none of those found still has it.
    const has = (id: number) => Number(find('dres_style', id, session)?.[field]) > 0;
    // The styles cleared for one method stay cleared for the next, so a sold style that still has
    // the property is looked up each time.
    const changed = sold.find(has);
    update('dres_style', changed, { [field]: 0 }, session);
    // Here -99 asks for goods that lack the property.
    const found = read(method, { ...period, [field]: -99 }).map(({ tenantSpuId }) => tenantSpuId);
    expect(found).toContain(changed);
    expect(found.filter(has)).toEqual([]);
  }
});

test('what is in stock and sold no more counts as unsalable until a piece is sold', () => {
  const list = (more: Form = {}) =>
    boss.ask('vx-rofa-fetchStatUnsalableDataV2', { shopIds: '11', ...more });
  const session = { unitId: 1 };
  expect(unsalableDays(session)).toBe(30);
  const before = list({ orderBy: 'unsalableDay desc' });
  const [first] = before.rows;
  // Follows from the limit of 30 days checked above: only goods resting longer than that are
  // listed.
  expect(first.unsalableDay).toBeGreaterThan(30);
  const days = before.rows.map((row: Form) => row.unsalableDay);
  expect(days).toEqual(days.toSorted((a: number, b: number) => b - a));
  // With searchList 0 the rows stay away, but the count still covers the whole list.
  expect(list({ searchSum: 1, searchList: 0 })).toMatchObject({ rows: [], count: before.total });

  // The bill needs a colour and size that this style really has, so one of its own details is
  // taken.
  const [sku] = boss
    .ask('vx-syncdata', { table: 'dres_style_detail', tenantSpuId: first.tenantSpuId })
    .rows.filter((row: Form) => row.tenantSpuId === first.tenantSpuId);
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const line = { tenantSpuId: first.tenantSpuId, colorId: sku.colorId, sizeId: sku.sizeId };
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      hashKey: 'at last',
      shopId: 11,
      compId: 0,
      totalNum: 1,
      totalMoney: 50,
      proDate: dateText(),
    },
    details: [{ ...line, num: 1, price: 50, realPrice: 50, money: 50 }],
    payways: [{ typeId: 1, accountId: account.id, money: 50, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  // The one piece sold today takes exactly that style off the list.
  expect(list().total).toBe(before.total - 1);
});

test('who may not see suppliers learns nothing of them here either', () => {
  const clerk = logIn('13800000003');
  // Suppliers could show in two ways: by dividing the sales by them, or by dividing by colour
  // while filtering on one supplier. Both must be refused with a negative code.
  for (const form of [{ typeId: 5 }, { typeId: 1, suppId: 1 }]) {
    expect(clerk.post('vx-rofa-fetchMatPercentData', { ...period, ...form }).code).toBeLessThan(0);
  }
});
