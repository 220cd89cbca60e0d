import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { DictType } from '../../src/db/DictType';
import type { Form, Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SAVE = 'vx-rofa-saveBill';

let boss: ReturnType<typeof logIn>;
/** He may neither change prices nor add gifts. */
let trainee: ReturnType<typeof logIn>;
let skus: Form[];
let cash: number;
let compId: number;

beforeAll(() => {
  openTestShop({ styles: 30 });
  boss = logIn();
  trainee = logIn('13800000005');
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 5000 });
  skus = [...new Map((rows as Form[]).map((sku) => [sku.tenantSpuId, sku])).values()];
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  cash = accounts.find(({ name }) => name === '现金')?.id;
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '熟客', mobile: '13800990022' }).val;
});
afterAll(closeTestShop);

/** One colour and size of a style that costs 100, each time of another one. */
function goodsFor100() {
  const { tenantSpuId, colorId, sizeId } = skus.shift() as Form;
  const prices = { stdprice1: 100, stdprice2: 100, stdprice3: 100, priceBySku: 0, special: 0 };
  update('dres_style', tenantSpuId, prices, OWNER);
  return { tenantSpuId, colorId, sizeId };
}

const inCash = (money: number) => ({
  typeId: 1,
  accountId: cash,
  money,
  payFlag: 1,
  tallyType: 1,
});

/** Goods for so much a piece, paid in cash. */
function bill(lines: Form[], { main, ...parts }: Form = {}): Form {
  const details = lines.map((line) => {
    const own = { num: 1, price: 100, realPrice: 100, ...line };
    return { ...own, money: own.num * own.realPrice };
  });
  const totalMoney = main?.totalMoney ?? details.reduce((sum, { money }) => sum + money, 0);
  return {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, compId, proDate: dateText(), totalMoney, ...main },
    details,
    payways: totalMoney ? [inCash(totalMoney)] : [],
    fin: { balance: 0 },
    ...parts,
  };
}

const lineOf = (id: number): Form => boss.ask('vx-rofa-getBillFull', { id }).details[0];

test('an order takes points of its customer, and gives none', () => {
  const order = (usedScore: number) =>
    boss.post('vx-rofa-saveSaleOrder', bill([goodsFor100()], { main: { usedScore }, payways: [] }));
  expect(order(-70_900).msg).toContain('积分');
  expect(total('score', compId)).toBe(0);
  expect(order(0).msg).toBe('');
});

test('only a return of a sale is measured by what was paid for it, not a sale that says so', () => {
  const sku = goodsFor100();
  const own = bill([sku]);
  const { val: id, ver } = trainee.ask(SAVE, own);
  const { hashKey } = own.main;
  const asReturn = { srcType: BillRecordType.SaleReturnBill, relBillId: 1 };
  const correct = (realPrice: number, main: Form) =>
    trainee.post(SAVE, bill([{ ...sku, realPrice }], { main: { hashKey, id, ver, ...main } })).msg;
  expect(correct(1, asReturn)).toContain('售价');
  expect(correct(100, { rem: '送货' })).toBe('');
});

test('what a sale gives away stands apart from what its other goods are cheaper', () => {
  const gift = { ...goodsFor100(), realPrice: 0, typeId: 2 };
  const { val: id } = boss.ask(SAVE, bill([gift, { ...goodsFor100(), realPrice: 90 }]));
  expect(boss.ask('vx-rofa-getBillFull', { id }).main.benefits.items).toEqual([
    { title: '折扣优惠', money: 10 },
    { title: '赠品', money: 100 },
  ]);
});

test('half a cent that a piece of cloth is rounded by is no discount', () => {
  const cloth = { ...goodsFor100(), num: 2.35, price: 1.5, realPrice: 1.5 };
  const sale = bill([cloth], { main: { totalMoney: 3.53 } });
  sale.details[0].money = 3.53;
  const { val: id } = boss.ask(SAVE, sale);
  const { origPriceSum, benefits } = boss.ask('vx-rofa-getBillFull', { id }).main;
  expect([origPriceSum.total, benefits]).toEqual([3.53, { total: 0, items: [] }]);
});

test('an old sale gives its price to goods that come back, and to no others', () => {
  const sku = goodsFor100();
  const { val: cheap } = boss.ask(SAVE, bill([{ ...sku, num: 3, realPrice: 1 }]));
  const gift = goodsFor100();
  const { val: given } = boss.ask(SAVE, bill([{ ...gift, realPrice: 0, typeId: 2 }, sku]));
  const relBillDetId = lineOf(cheap).id;
  const giftLine = lineOf(given).id;

  const own = { ...sku, realPrice: 1, relBillDetId };
  expect(trainee.post(SAVE, bill([own], { main: { compId: 0 } })).msg).toContain('售价');
  const free = { ...gift, realPrice: 0, typeId: 2, relBillDetId: giftLine };
  expect(trainee.post(SAVE, bill([free])).msg).toContain('赠品');
  // Another piece than was bought doesn't come back to it.
  const back = { ...own, num: -1 };
  expect(boss.post(SAVE, bill([{ ...back, ...gift }])).msg).toContain('原单据');
  // An exchange: one piece of it for another style.
  const exchange = [back, goodsFor100()];
  const { msg, data } = trainee.post(SAVE, bill(exchange));
  expect(msg).toBe('');
  expect(lineOf(cheap).returnNum).toBe(1);
  // It was somebody else who brought it.
  const { val: id, ver } = data;
  const moved = bill(exchange, { main: { id, ver, compId: 0 } });
  expect(boss.post(SAVE, moved).msg).toBe('');
  expect(lineOf(cheap).returnNum).toBe(1);
});

test('an order gives its price to whoever ordered, and to what was ordered', () => {
  const sku = goodsFor100();
  const order = boss.ask('vx-rofa-saveSaleOrder', bill([{ ...sku, realPrice: 1 }]));
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: order.val }).details;
  const own = { ...sku, realPrice: 1, relBillDetId };
  const aside = bill([{ ...own, num: 9 }], { isPend: 1 });
  expect(trainee.post(SAVE, aside).msg).toContain('售价');
  expect(boss.post(SAVE, bill([own], { main: { compId: 0 } })).msg).toContain('客户与订单不符');
  expect(boss.post(SAVE, bill([own], { payways: [] })).msg).toBe('');
});

test('a debt is settled once, however often its bill is named', () => {
  const { val: debt } = boss.ask(SAVE, bill([{ ...goodsFor100(), num: 2 }], { payways: [] }));
  const settle = (verifyBillIds: string, totalMoney: number) =>
    boss.post(SAVE, bill([goodsFor100()], { main: { totalMoney }, fin: { verifyBillIds } })).msg;
  expect(settle(`${debt}, ${debt},  ${debt}`, 700)).toContain('应为300');
  expect(settle(` ${debt},${debt}`, 300)).toBe('');
});

test('a style has one number: its stock moves with its price, or nothing does', () => {
  const { tenantSpuId, colorId, sizeId } = goodsFor100();
  const stock = () => total('stock', 11, tenantSpuId, colorId, sizeId);
  const before = stock();
  const sell = (id: unknown) => boss.post(SAVE, bill([{ tenantSpuId: id, colorId, sizeId }])).msg;
  const send = (id: unknown) => {
    const billDetails = [{ tenantSpuId: id, colorId, sizeId, commitNum: 1 }];
    return boss.post('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails }).msg;
  };
  const other = `0x${tenantSpuId.toString(16)}`;
  expect([sell(other), send(other)]).toEqual([
    expect.stringContaining('不正确'),
    expect.stringContaining('不存在'),
  ]);
  expect(stock()).toBe(before);
  expect(sell(` ${tenantSpuId}`)).toBe('');
  expect(stock()).toBe(before - 1);

  // Nor do pieces move in a colour that nobody has entered, which no count would name.
  const unknown = { tenantSpuId, colorId: 987654, sizeId, commitNum: 1 };
  const sent = { otherShopId: 12, billDetails: [unknown] };
  for (const reply of [
    boss.post(SAVE, bill([{ tenantSpuId, colorId: 987654, sizeId }])),
    boss.post('vx-rofa-saveTransfersBill', sent),
  ]) {
    expect(reply.msg).toContain('没有此颜色尺码');
  }
});

test('what went in a colour that the goods and the shop have given up since can still be put right', () => {
  const sku = goodsFor100();
  const stock = () => total('stock', 11, sku.tenantSpuId, sku.colorId, sku.sizeId);
  const before = stock();
  const sold = boss.ask(SAVE, bill([{ ...sku, num: 2 }]));
  const [{ id }] = boss.ask('vx-rofa-getBillFull', { id: sold.val }).details;
  const transfer = { otherShopId: 12, billDetails: [{ ...sku, commitNum: 2 }] };
  const sent = boss.ask('vx-rofa-saveTransfersBill', transfer);
  update('dres_style', sku.tenantSpuId, { colorIds: '' }, OWNER);
  const [color] = records('sc_dict', { typeId: DictType.color, codeValue: sku.colorId }, OWNER);
  boss.ask('vx-config-save-dict', { id: color.id, codeValue: 987654, flag: -1 });

  const { val: billId, ver } = sold;
  boss.ask(SAVE, bill([{ ...sku, id }], { main: { id: billId, ver } }));
  transfer.billDetails[0].commitNum = 1;
  boss.ask('vx-rofa-saveTransfersBill', { ...transfer, id: sent.val, ver: sent.ver });
  expect(stock()).toBe(before - 2);
  boss.ask(SAVE, bill([{ ...sku, num: -1, relBillDetId: id }], { main: { relBillId: billId } }));
  boss.ask('vx-inv-move-out-bill-cancel', { id: sent.val });
  expect(stock()).toBe(before);
});
