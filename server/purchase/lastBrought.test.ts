import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { times } from '../../src/core/numbers/DecimalMath';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let keeper: ReturnType<typeof logIn>;
let suppliers: number[];

beforeAll(() => {
  openTestShop();
  boss = logIn();
  // Takes goods in without seeing what they cost.
  keeper = logIn('13800000009');
  suppliers = ['A', 'B'].map((name) => boss.ask('vx-mdm-saveSupplier', { name }).val);
});
afterAll(closeTestShop);

/** The one who brings them, how many, at which price, and what he lets off the whole bill. */
type Brought = [supplier: number, num: number, price: number, favorMoney?: number];

const save = (who: typeof boss, details: Form[], main: Form) =>
  who.ask('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, proDate: dateText(), ...main },
    details,
    payways: [],
    fin: { balance: 0 },
  });

function buy(sku: Form, [supplier, num, price, favorMoney = 0]: Brought) {
  const money = num * price;
  const head = { compId: suppliers[supplier], favorMoney, totalMoney: money - favorMoney };
  save(boss, [{ ...sku, num, price, realPrice: price, money }], head);
}

const LINE = { autoMatchSuppFlag: 1, compId: 0 };

const WAYS: Record<string, (sku: Form, count: number) => unknown> = {
  'the page, which finds the supplier'(sku, count) {
    const [{ paidPrice }] = boss.ask('vx-rofa-checkAllGoodPurchageNum', {
      details: [{ ...sku, num: -count }],
    }).rows;
    const money = Math.round(times(-count, paidPrice) * 100) / 100;
    const line = { ...sku, num: -count, price: paidPrice, realPrice: paidPrice, money };
    save(boss, [line], { ...LINE, totalMoney: money });
  },
  'who sees no costs': (sku, count) => save(keeper, [{ ...sku, num: -count }], LINE),
  'a list of suggestions, for who sees no costs': (sku, count) =>
    keeper.ask('vx-rofa-savePurchaseBillBatch', {
      hashKey: randomUUID(),
      main: { shopId: 11 },
      details: [{ ...sku, num: -count }],
    }),
};

test.each<[string, Brought[], number, number[]]>([
  [
    'the last one cost more than the others',
    [
      [0, 10, 50],
      [0, 1, 80],
    ],
    5,
    [300, 0],
  ],
  [
    'the last one was free',
    [
      [0, 10, 50],
      [0, 1, 0],
    ],
    2,
    [450, 0],
  ],
  [
    'everything goes back, at two prices',
    [
      [0, 5, 50],
      [0, 5, 60],
    ],
    10,
    [0, 0],
  ],
  ['a third of what was paid is no whole cent', [[0, 3, 40, 20]], 3, [0, 0]],
  [
    'another supplier has brought the last one',
    [
      [0, 10, 50],
      [1, 1, 50],
    ],
    5,
    [250, 50],
  ],
  [
    'no supplier has brought so many',
    [
      [0, 3, 50],
      [1, 2, 60],
    ],
    5,
    [0, 0],
  ],
  [
    'some went back before the others came',
    [
      [0, 10, 50],
      [0, -5, 50],
      [0, 10, 60],
    ],
    15,
    [0, 0],
  ],
])('goods go back for what was paid for them: %s', (_name, brought, count, owed) => {
  for (const [way, giveBack] of Object.entries(WAYS)) {
    const { val: tenantSpuId } = boss.ask('vx-dres-saveGoods', {
      spuCommonDto: { name: '外套', colorIds: '1', sizeIds: '8', stdprice1: 100, purPrice: 30 },
    });
    const sku = { tenantSpuId, colorId: 1, sizeId: 8 };
    const before = suppliers.map((id) => total('balance', id));
    for (const bill of brought) buy(sku, bill);
    giveBack(sku, count);
    const now = suppliers.map((id, at) => before[at] - total('balance', id));
    expect([way, ...now]).toEqual([way, ...owed]);
  }
});

test('what went back is saved once more after a lost answer, and is still his who had brought it', () => {
  const { val: tenantSpuId } = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '外套', colorIds: '1', sizeIds: '8', stdprice1: 100 },
  });
  const sku = { tenantSpuId, colorId: 1, sizeId: 8 };
  const before = suppliers.map((id) => total('balance', id));
  buy(sku, [0, 10, 50]);
  buy(sku, [1, 1, 60]);
  const line = { ...sku, num: -1, price: 60, realPrice: 60, money: -60 };
  const main = { ...LINE, hashKey: randomUUID(), totalMoney: -60 };
  const { val: id, ver } = save(boss, [line], main);
  save(boss, [line], { ...main, id, ver, rem: '有瑕疵' });
  const owed = suppliers.map((supplier, at) => before[at] - total('balance', supplier));
  expect(owed).toEqual([500, 0]);
});

test('goods of which nobody said whose they are come from who brought them last', () => {
  const { val: tenantSpuId } = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '外套', colorIds: '1', sizeIds: '7,8', stdprice1: 100, purPrice: 30 },
  });
  const [sku, other] = [8, 7].map((sizeId) => ({ tenantSpuId, colorId: 1, sizeId }));
  for (const supplier of [0, 1]) buy(sku, [supplier, 5, 30]);
  const before = suppliers.map((id) => total('balance', id));
  keeper.ask('vx-rofa-savePurchaseBillBatch', {
    hashKey: randomUUID(),
    main: { shopId: 11 },
    details: [{ ...other, num: 2 }],
  });
  expect(suppliers.map((id, at) => before[at] - total('balance', id))).toEqual([0, 60]);
});
