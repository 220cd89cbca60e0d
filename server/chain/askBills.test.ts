/*
 * Plays both sides of a request for goods: the shop asks through the methods its tills call, and
 * the head office answers by calling server functions directly. Requests are checked in the shop's
 * own record and in the one that the head office holds under the same bill number. The tests run
 * in order on one database that is opened once, so stock, sales and dropped suggestions of an
 * earlier test are still there in a later one. Refusals are looked at through `post`, whose reply
 * holds the code and message.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { linesOf } from '../bill/billLines';
import { doAtOnce } from '../core/background/daily';
import type { Form, Session } from '../core/people/session';
import { get, insert, records, update } from '../core/records/record';
import { askedDeeds, sendAsked } from '../pages/wholesale/askedDeeds';
import { bindSupplier } from '../purchase/receipts';
import { adjustStock } from '../stock/methods/stockAdjust';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { upstreamsOf } from './upstreams';

const SHOP: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
let office: Session;
let suppId: number;

// The shop has to be open before anybody logs in or its upstreams are read. The upstream's unit,
// shop and supplier id come from the data, so they aren't fixed numbers here.
beforeAll(() => {
  openTestShop();
  boss = logIn();
  const [{ upUnitId, chainOrgId, suppId: id }] = upstreamsOf(SHOP, 'chain');
  // The head office's session keeps the boss's `userId` and `isBoss`; only the unit and shop
  // differ, and they decide whose records are read.
  office = { ...SHOP, unitId: upUnitId, shopId: chainOrgId };
  suppId = id;
});
afterAll(closeTestShop);

/** Goods of the head office, with so many pieces there. */
function goodsWith(...stock: number[]): Form[] {
  // Taken from the top of the list, one for each number, so calls with equally many numbers give
  // the same goods. A test that depends on a certain stock has to state it itself.
  const skus = records('dres_style_detail', {}, office).slice(0, stock.length);
  const own = skus.map(({ tenantSpuId, colorId, sizeId }) => ({ tenantSpuId, colorId, sizeId }));
  adjustStock(
    office.shopId,
    own.map((sku, index) => ({ ...sku, commitNum: stock[index] })),
    office,
  );
  // The save method takes the style from `spuId` when there is no `tenantSpuId`. The ids are the
  // head office's, which is how the shop has to send them.
  return own.map(({ tenantSpuId: spuId, ...sku }) => ({ spuId, ...sku }));
}

/**
 * `more` is spread last, so it can turn a new request into a change by its `id`, or name another
 * supplier.
 */
const ask = (details: Form[], more: Form = {}) =>
  boss.ask('vx-rofa-chain-askBill-save', { suppId, details, ...more });
const load = (id: number) => boss.ask('vx-rofa-chain-askBill-detail', { id });
/**
 * Both flags are asked for, so that a cancelled request is found as well.
 */
const incoming = (billNo: string) => records('chainAskBill', { billNo, flag: '1,-1' }, office)[0];

test('what is asked for becomes a sale of the upstream, as far as he has it', () => {
  const [full, short, none] = goodsWith(20, 3, 0);
  // Fixes the price for the money checked below: 3 pieces at 19.9 are 59.7.
  update('dres_style', full.spuId, { stdprice1: 19.9 }, office);
  const { val, billNo } = ask([
    { ...full, num: 3 },
    { ...short, num: 5 },
    { ...none, num: 2 },
  ]);
  sendAsked(incoming(billNo), office);

  const bill = load(val);
  // Asked for are 3 + 5 + 2 = 10, in stock are 20, 3 and 0. So 3 + 3 + 0 = 6 go out, and the bill
  // counts as answered although 4 are missing.
  expect(bill).toMatchObject({ askFlag: 2, totalNum: 10, sentNum: 6 });
  expect(bill.details.map(({ sentNum }: Form) => sentNum)).toEqual([3, 3, 0]);
  const [sale] = records('sale', { billNo: bill.distBillNo }, office);
  expect(sale).toMatchObject({ id: bill.distBillId, totalNum: 6 });
  expect(linesOf(sale.id)[0].money).toBe(59.7);
  const { rows } = boss.ask('vx-rofa-chain-spu-inv', { suppId, spuIds: full.spuId });
  const left = (sku: Form) => {
    const invKey = [sku.spuId, sku.colorId, sku.sizeId].join('_');
    return rows.find((row: Form) => row.invKey === invKey).stockNum;
  };
  expect([full, short, none].map(left)).toEqual([17, 0, 0]);
  // There is a message only because 6 is less than 10. Its `billId` is the id of the shop's own
  // record, not of the head office's.
  expect(records('message', { tagOne: 'chainAskBill', userId: 101 }, SHOP)[0].body).toEqual({
    billId: val,
  });
  // Neither side can go back behind the other one's back.
  expect(boss.post('vx-rofa-chain-askBill-cancel', { id: val }).msg).toContain('状态已改变');
  expect(() => sendAsked(incoming(billNo), office)).toThrow('状态已改变');
});

test('a request can be changed and cancelled while it is open, on both sides', () => {
  const [one, two] = goodsWith(9, 9);
  const askDate = '2026-01-05';
  const { val: id, ver, billNo } = ask([{ ...one, num: 1 }], { askDate });
  // No `askDate` is sent this time, so the one from the first save has to stay.
  ask([{ ...two, num: 6, rem: '加急' }], { id, ver });
  expect(load(id).askDate).toBe(askDate);
  expect(incoming(billNo)).toMatchObject({ totalNum: 6, details: [{ num: 6, rem: '加急' }] });
  expect(
    boss.post('vx-rofa-chain-askBill-save', { id, ver, suppId, details: [one] }).code,
  ).not.toBe(0);
  boss.ask('vx-rofa-chain-askBill-cancel', { id });
  expect(incoming(billNo).flag).toBe(-1);
});

test('the upstream answers what he has read, not what the shop made of it since', () => {
  const [sku] = goodsWith(50);
  const { val: id, ver, billNo } = ask([{ ...sku, num: 3 }]);
  const buyer = get('sc_user_cust', incoming(billNo).compId, office);
  const trade = { session: office, buyer };
  const read = () => {
    // The pattern takes the value of the element whose text starts with this bill number, which is
    // what a browser would send back.
    const [, value] = askedDeeds.sendAsked.fields(trade).match(`value="([^"]+)">${billNo}`) ?? [];
    return { ask: value };
  };
  const page = read();
  ask([{ ...sku, num: 40 }], { id, ver });
  // The value read before the change no longer fits: it is turned down, and the request stays open
  // with `askFlag` 1. Read again, it sends the 40 pieces that are wanted now, which the stock of
  // 50 covers.
  expect(askedDeeds.sendAsked.run(page, trade)).toContain('门店已修改');
  expect(load(id).askFlag).toBe(1);
  expect(askedDeeds.sendAsked.run(read(), trade)).toContain('发货40件');
});

// Each row has the end of the test's name, the form made from one real colour and size, and a part
// of the refusal. That form is spread over the usual supplier, so a row can replace him as well.
test.each<[string, (goods: Form) => Form, string]>([
  ['nothing', () => ({ details: [] }), '货品不能为空'],
  ['less than one piece', (sku) => ({ details: [{ ...sku, num: -3 }] }), '必须大于0'],
  [
    'a colour that it doesn’t come in',
    (sku) => ({ details: [{ ...sku, colorId: 1, num: 1 }] }),
    '没有此颜色尺码',
  ],
  ['goods of somebody else', (sku) => ({ details: [{ ...sku, spuId: 1, num: 1 }] }), '已不提供'],
  [
    'one colour and size twice',
    (sku) => ({
      details: [
        { ...sku, num: 1 },
        { ...sku, num: 1 },
      ],
    }),
    '出现了两次',
  ],
  [
    'somebody who is no upstream',
    (sku) => ({ suppId: 999, details: [{ ...sku, num: 1 }] }),
    '未与该上游',
  ],
])('nobody can ask for %s', (_what, form, reason) => {
  const [sku] = goodsWith(5);
  expect(boss.post('vx-rofa-chain-askBill-save', { suppId, ...form(sku) }).msg).toContain(reason);
});

test('a scanned code names its colour and size before the others', () => {
  const scanned = records('dres_style_detail', {}, office)[6];
  const { rows } = boss.ask('vx-rofa-chain-spu-getChainSpuByBarcode', undefined, {
    suppId,
    barcode: scanned.barcode,
    wrapper: true,
  });
  expect(rows).toMatchObject([{ tenantSpuId: scanned.tenantSpuId, vxCaption: { unit: '件' } }]);
  expect(rows[0].skus[0]).toMatchObject({ colorId: scanned.colorId, sizeId: scanned.sizeId });
  expect(rows[0].skus[0].colorName).not.toBe('');
});

/** The shop sells so many of what it gets from its head office. */
function sell(num: number) {
  // The style needs a `chainSpuId`, since that is the id by which the proposals name it.
  const [style] = records('dres_style', {}, SHOP).filter(({ chainSpuId }) => chainSpuId);
  const [{ tenantSpuId, colorId, sizeId }] = records(
    'dres_style_detail',
    { tenantSpuId: style.id },
    SHOP,
  );
  adjustStock(SHOP.shopId, [{ tenantSpuId, colorId, sizeId, commitNum: num }], SHOP);
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  // At 10 apiece, 30 pieces come to 300. The bill's total, its line and its payment all carry that
  // amount, which leaves a balance of 0.
  const money = num * 10;
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: `sold ${num}`, shopId: 11, compId: 0, totalMoney: money },
    details: [{ tenantSpuId, colorId, sizeId, num, price: 10, realPrice: 10, money }],
    payways: [{ typeId: 1, accountId: account.id, money, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  return style;
}

test('what sold is proposed in the upstream’s words, kept by day, and not twice once it is asked for', () => {
  const style = sell(30);
  const propose = () =>
    boss.ask('vx-rofa-chain-spu-listReplenishmentProposal', undefined, { suppId });
  // After 30 pieces sold, one is proposed for each planned day: 3 days give 3, and 15 days give
  // 15.
  boss.ask('vx-rofa-chain-askRule-save', { planDays: 3 });
  expect(propose().rows).toMatchObject([{ tenantSpuId: style.chainSpuId, proposalNum: 3 }]);
  boss.ask('vx-rofa-chain-askRule-save', { planDays: 15 });
  expect(propose()).toMatchObject({ total: 1, sum: { proposalNum: 15 } });

  // The second run must leave the record of the first as it is, and not add another 15.
  doAtOnce('chainReplen');
  doAtOnce('chainReplen');
  const kept = () => boss.ask('vx-rofa-chain-replen-list', { flag: 1 }).rows;
  expect(kept()).toMatchObject([{ proposalNum: 15, turnChainAskBill: 1, planDays: 15 }]);
  const [{ id, tenantSpuId: spuId, colorId, sizeId }] = kept();
  // Naming the kept record in `replenIds` binds it to this bill: `turnChainAskBill` goes from 1 to
  // 2, the goods are no longer proposed, and the record can't be dropped.
  const { val } = ask([{ spuId, colorId, sizeId, num: 15 }], { replenIds: String(id) });
  expect(kept()).toMatchObject([{ turnChainAskBill: 2 }]);
  expect(propose().rows).toEqual([]);
  expect(boss.post('vx-rofa-chain-replen-invalidBatch', { ids: String(id) }).code).not.toBe(0);

  // What is proposed on top of it, and what comes back when it is cancelled, are one wish.
  const sku = { suppId, tenantSpuId: spuId, colorId, sizeId };
  // A newer wish for the same goods, while 15 are being asked for. Cancelling adds it to the old
  // record, 15 + 2 = 17, and retires the new one, so a single row is left under the old id.
  insert('chainReplen', { ...sku, proposalNum: 2, turnChainAskBill: 1 }, SHOP);
  boss.ask('vx-rofa-chain-askBill-cancel', { id: val });
  expect(kept()).toMatchObject([{ id, turnChainAskBill: 1, proposalNum: 17 }]);
  expect(kept()).toHaveLength(1);
  expect(boss.post('vx-rofa-chain-replen-invalidBatch', { ids: '' }).msg).toContain('请选择');
  boss.ask('vx-rofa-chain-replen-invalidBatch', { ids: String(id) });
  expect(kept()).toEqual([]);
});

test('a suggestion that somebody dropped stays away until more is wanted', () => {
  const kept = () => boss.ask('vx-rofa-chain-replen-list', { flag: 1 }).rows as Form[];
  const told = () => records('message', { tagOne: 'chainReplenProposal' }, SHOP).length;
  // These come on top of the 30 sold in the test before.
  sell(45);
  doAtOnce('chainReplen');
  const [{ id, proposalNum }] = kept();
  boss.ask('vx-rofa-chain-replen-invalidBatch', { ids: String(id) });
  // Counted after the drop, to show that runs which want no more send no message either.
  const before = told();
  doAtOnce('chainReplen');
  doAtOnce('chainReplen');
  expect([kept(), told()]).toEqual([[], before]);
  // Another 60 raise the need above what was dropped. Only then does the suggestion return, with a
  // new message.
  sell(60);
  doAtOnce('chainReplen');
  expect(kept()).toHaveLength(1);
  expect(kept()[0].proposalNum).toBeGreaterThan(proposalNum);
  expect(told()).toBeGreaterThan(before);
});

test('a request can still be changed when somebody else stands for the head office', () => {
  const [sku] = goodsWith(9);
  const { val: id, ver } = ask([{ ...sku, num: 1 }]);
  const [other] = records('sc_org_supp', { flag: 1 }, SHOP).filter(({ targetSn }) => !targetSn);
  const [{ upUniCode }] = upstreamsOf(SHOP, 'chain');
  // From here on the other supplier stands for the head office, and the bill has to follow him,
  // because `saveAskBill` refuses a supplier that isn't the bill's. The `suppId` from the start is
  // out of date after this, so tests that use it belong above.
  bindSupplier(upUniCode, other.id, SHOP);
  expect(load(id).suppId).toBe(other.id);
  ask([{ ...sku, num: 2 }], { id, ver, suppId: other.id });
  expect(load(id).totalNum).toBe(2);
});
