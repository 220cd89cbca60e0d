import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
/** Takes goods in without seeing what they cost. */
let keeper: ReturnType<typeof logIn>;
let compId: number;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  keeper = logIn('13800000009');
});
afterAll(closeTestShop);

beforeEach(() => {
  compId = boss.ask('vx-mdm-saveSupplier', { name: randomUUID() }).val;
  const { val: tenantSpuId } = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '外套', stdprice1: 100 },
    spuExtraDto: { colorIds: '1', sizeIds: '8,9' },
  });
  sku = { tenantSpuId, colorId: 1, sizeId: 8 };
});

const owed = () => -total('balance', compId);
const pageOf = (id: number) => boss.ask('vx-rofa-loadOrderDetail', { id });

function save(who: typeof boss, line: Form, main: Form = {}, more: Form = {}) {
  const { num, realPrice: price } = line;
  const money = price === undefined ? '' : num * price;
  const head = { hashKey: randomUUID(), shopId: 11, proDate: dateText(), compId };
  return who.post('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: { ...head, totalMoney: money, ...main },
    details: [{ ...sku, price, ...line, money }],
    payways: [],
    fin: { balance: 0 },
    ...more,
  });
}

/** Gives the new purchase and its line. */
function buy(who: typeof boss, num: number, realPrice?: number) {
  const { val } = save(who, { num, realPrice }).data;
  return { id: val, line: pageOf(val).details[0] };
}

test('goods of a chosen purchase go back for its price, also for who doesn’t see it', () => {
  const { line } = buy(boss, 3, 45);
  buy(boss, 1, 55);
  save(keeper, { num: -1, boughtLineId: line.id });
  expect(owed()).toBe(3 * 45 + 55 - 45);
});

test('what went back before anybody had said a price is worth it then, and any later one', () => {
  const { id, line } = buy(keeper, 5);
  const back = save(keeper, { num: -2, boughtLineId: line.id }).data.val;
  const price = (realPrice: number) =>
    save(boss, { ...line, num: 5, price: realPrice, realPrice }, { id, ver: pageOf(id).main.ver });
  price(50);
  expect([owed(), pageOf(back).main.totalMoney]).toEqual([150, -100]);
  price(60);
  expect(owed()).toBe(300 - 120);
});

test.each<[string, Form[], question: RegExp, wrong: number, right: number]>([
  ['takes along what went back of it', [], /退货单CG\d+也将改为新的供应商/, 20, 2 * 88],
  [
    'leaves a return with other goods where it is',
    [{ num: -1, price: 5, realPrice: 5, money: -5 }],
    /退货单CG\d+还有其他货品，供应商不变/,
    20 - 88 - 5,
    3 * 88,
  ],
])('a purchase that gets its right supplier %s', (_what, others, question, wrong, right) => {
  const { id, line } = buy(boss, 3, 88);
  buy(boss, 1, 20);
  const back = { ...sku, num: -1, price: 88, realPrice: 88, money: -88, boughtLineId: line.id };
  const details = [back, ...others.map((other) => ({ ...sku, ...other, sizeId: 9 }))];
  const totalMoney = details.reduce((sum, line: Form) => sum + line.money, 0);
  save(boss, {}, { totalMoney }, { details });
  const supplier = boss.ask('vx-mdm-saveSupplier', { name: randomUUID() }).val;
  const head = { id, ver: pageOf(id).main.ver, compId: supplier };
  const asked = save(boss, { ...line, num: 3 }, head);
  expect(asked.msg).toMatch(question);
  save(boss, { ...line, num: 3 }, head, { consent: asked.msg });
  expect([owed(), -total('balance', supplier)]).toEqual([wrong, right]);
});

test.each([
  ['the price of its purchase is worth a corrected one', 790, 79],
  ['another price, which somebody typed, stays so', 700, 700],
])('what went back for %s', (_what, realPrice, worth) => {
  const { id, line } = buy(boss, 2, 790);
  save(boss, { num: -1, realPrice, boughtLineId: line.id });
  save(boss, { ...line, price: 79, realPrice: 79 }, { id, ver: pageOf(id).main.ver });
  expect(owed()).toBe(2 * 79 - worth);
});

test.each(['joined', 'kept apart'])(
  'what went back is worth the same when something is let off, or bought beside a free piece: %s',
  (how) => {
    const piece = (num: number, price: number) => {
      return { ...sku, num, price, realPrice: price, money: num * price };
    };
    const write = (details: Form[], main: Form) => {
      const head = { hashKey: randomUUID(), shopId: 11, proDate: dateText(), compId };
      const form = { isPend: 0, payways: [], fin: { balance: 0 }, details };
      return boss.ask('vx-rofa-savePurchaseBill', { ...form, main: { ...head, ...main } });
    };
    const { val: id, ver } = write([piece(9, 100), piece(1, 0)], { totalMoney: 900 });
    const [{ id: boughtLineId }] = pageOf(id).details;
    save(boss, { num: -2, realPrice: 100, boughtLineId });
    // Another editor has one line for both.
    const lines = how === 'joined' ? [{ ...piece(10, 90), id: boughtLineId }] : pageOf(id).details;
    const more = write([...lines, { ...piece(1, 50), sizeId: 9 }], { id, ver, totalMoney: 950 });
    expect(owed()).toBe(950 - 200);
    write(pageOf(id).details, { id, ver: more.ver, favorMoney: 50, totalMoney: 900 });
    expect(owed()).toBe(900 - 200);
  },
);

test('what a wholesaler has back in his own books is worth what he says', () => {
  const { id, line } = buy(boss, 2, 790);
  const { val } = save(boss, { num: -1, realPrice: 790, boughtLineId: line.id }).data;
  update('purchase', val, { srcType: BillRecordType.WrReturn }, boss.record as never);
  save(boss, { ...line, price: 79, realPrice: 79 }, { id, ver: pageOf(id).main.ver });
  expect(owed()).toBe(2 * 79 - 790);
});

test('what went back for nothing stays so, whatever is changed of its purchase', () => {
  const { id, line } = buy(boss, 5, 60);
  save(boss, { num: -2, price: 60, realPrice: 0, boughtLineId: line.id });
  save(boss, { ...line, num: 5 }, { id, ver: pageOf(id).main.ver, rem: '缺一箱' });
  expect([owed(), pageOf(id).main.rem]).toEqual([300, '缺一箱']);
});

test.each([
  ['a supplier', BillRecordType.NormalBill],
  ['the head office', BillRecordType.AgentBill],
])(
  'who sees no prices writes a remark on a bill of %s with a free piece, and the shop owes the same',
  (_whose, srcType) => {
    const { id, line } = buy(boss, 9, 60);
    const { main } = pageOf(id);
    boss.ask('vx-rofa-savePurchaseBill', {
      isPend: 0,
      main: { ...main, hashKey: randomUUID() },
      details: [line, { ...sku, num: 1, price: 0, realPrice: 0, money: 0 }],
      payways: [],
      fin: { balance: 0 },
    });
    const { ver } = update('purchase', id, { srcType }, boss.record as never);
    // What went back for its price is worth that all the same.
    save(boss, { num: -2, realPrice: 60, boughtLineId: line.id });
    save(keeper, { id: line.id, num: 10 }, { id, ver, rem: '缺一箱' });
    expect([owed(), pageOf(id).main.rem]).toEqual([540 - 120, '缺一箱']);
  },
);

test('no more of a purchase goes back than it has brought', () => {
  const { id, line } = buy(boss, 10, 20);
  const sendBack = (num: number) => save(boss, { num, realPrice: 20, boughtLineId: line.id });
  const { val } = sendBack(-2).data;
  expect(pageOf(id).details[0].returnNum).toBe(2);
  expect(sendBack(-9).msg).toContain('超过');
  // What went back of it would be owed by its supplier for nothing.
  expect(boss.post('vx-rofa-cancelPurchaseBill', { id }).msg).toMatch(/在单据CG\d+退回/);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  expect(pageOf(id).details[0].returnNum).toBe(0);
  expect(sendBack(-10).code).toBe(0);
});

test('two lines of one size that went back are asked for without themselves when their bill is changed', () => {
  buy(boss, 2, 60);
  const back = { ...sku, num: -1, price: 60, realPrice: 60, money: -60 };
  const { val } = save(
    boss,
    {},
    { totalMoney: -120 },
    { details: [back, { ...back, rem: '破' }] },
  ).data;
  const [, { id: detIdNotEq }] = pageOf(val).details;
  const overFlags = [-2, -3].map((num) => {
    const details = [{ ...sku, compId, num, detIdNotEq }];
    return boss.ask('vx-rofa-checkAllGoodPurchageNum', { details }).rows[0].overFlag;
  });
  expect(overFlags).toEqual([false, true]);
});

test('who doesn’t see costs changes the number of pieces at one of two prices', () => {
  const piece = (num: number, price: number) => {
    return { ...sku, num, price, realPrice: price, money: num * price };
  };
  const details = [piece(9, 100), piece(1, 0)];
  const { val: id } = save(boss, {}, { totalMoney: 900 }, { details }).data;
  const [{ id: paid }, { id: free }] = pageOf(id).details;
  const counted = [
    { ...sku, id: paid, num: 8 },
    { ...sku, id: free, num: 1 },
  ];
  save(keeper, {}, { id, ver: pageOf(id).main.ver, totalMoney: '' }, { details: counted });
  expect(owed()).toBe(800);
});
