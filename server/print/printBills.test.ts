import { transform } from 'receiptline';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { BillType } from '../../src/bill/BillType';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { readMarkup } from '../../src/print/paper/markup';
import { mixedText } from '../../src/print/paper/mixedText';
import { printBillTypeOf } from '../../src/print/printSettings';
import { findFile } from '../core/documents/files';
import { readPdf } from '../core/documents/readPdf';
import type { Form } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { addFlows, total } from '../core/records/ledger';
import { dateText, find, insert, type Rec, update } from '../core/records/record';
import { changeDevice } from '../devices/madeDevices';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { printedPapers } from './printedPapers';

const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
let skus: Form[];
let cash: number;
let customer: number;
let key = 0;

beforeAll(() => {
  openTestShop({ sales: 60 });
  boss = logIn();
  const details: Form[] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const style = details[0].tenantSpuId;
  skus = details.filter((sku) => sku.tenantSpuId === style);
  update('dres_style', style, { code: 'T1', name: 'A|B --- {x:\\x10}' }, session);
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find(({ name }) => name === '现金')?.id;
  customer = boss.ask('vx-mdm-saveCustomer', { userName: '周一', mobile: '13700000001' }).val;
});
afterAll(closeTestShop);

/** One piece of the first colour and size, two of the next size, each 100.00. */
function sell(fields: Form = {}) {
  const { main, details, cashMoney = 300, ...parts } = fields;
  key += 1;
  const sold = [1, 2].map((num, place) => {
    const { tenantSpuId, colorId, sizeId } = skus[place];
    return { tenantSpuId, colorId, sizeId, num, price: 120, realPrice: 100, money: num * 100 };
  });
  const form = {
    isPend: 0,
    details: details ?? sold,
    payways: [{ typeId: 1, accountId: cash, money: cashMoney, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
    ...parts,
    main: {
      hashKey: `paper ${key}`,
      shopId: 11,
      compId: 0,
      proDate: dateText(),
      totalNum: 3,
      totalMoney: 300,
      ...main,
    },
  };
  return boss.ask('vx-rofa-saveBill', form).val as number;
}

/** A paper line by line, with single blanks. */
function linesOf(content: string) {
  const { papers, printer } = readMarkup(content);
  return papers.map((paper) =>
    transform(paper, { ...printer, command: mixedText('text') })
      .split('\n')
      .map((line) => line.replace(/\s+/g, ' ').trim())
      .filter(Boolean),
  );
}

const printSale = (id: number, more: Form = {}) =>
  linesOf(boss.ask('vx-printer-saleBillPrint', { id, printerType: 100, ...more }).content);

test.each<[string, Form, string[]]>([
  [
    'change',
    { cashMoney: 500 },
    ['应收 ￥300.00', '实收 ￥500.00', '· 现金 500.00', '找零 200.00'],
  ],
  [
    'a debt and points',
    { main: { compId: -1 }, cashMoney: 100 },
    ['客户: 周一', '实收 ￥100.00', '本单欠款 200.00', '本单积分 300'],
  ],
  [
    'wiped-off change and other costs',
    { main: { totalMoney: 305, favorMoney: 5, otherCost: 10 }, cashMoney: 305 },
    ['抹零 -5.00', '其他费用 10.00', '应收 ￥305.00'],
  ],
  ['names as they are', {}, ['T1 A|B --- {x:\\x10}']],
  ['two who sold it', { main: { ownerId: 101, ownerIds: '101,102' } }, ['店员: 李木子,陈静']],
])('a sale with %s', (_case, { main, ...fields }, expected) => {
  const compId = main?.compId ? customer : 0;
  const [lines] = printSale(sell({ ...fields, main: { ...main, compId } }), { printerType: 280 });
  for (const line of expected) expect(lines.join('\n')).toContain(line);
});

test('a sale that is printed once more owes nothing that was paid since, or came back', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '周三' });
  const id = sell({ main: { compId }, cashMoney: 100 });
  const collect = (cashMoney: number) =>
    sell({ details: [], main: { compId, srcType: 8, totalNum: 0, totalMoney: 0 }, cashMoney });
  const after = () => {
    const [lines] = printSale(id);
    return lines.slice(lines.indexOf('· 现金 100.00') + 1).slice(0, 2);
  };
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const back = { tenantSpuId, colorId, sizeId, num: -1, price: 100, realPrice: 100, money: -100 };
  collect(50);
  expect(after()).toEqual(['后续核销 50.00', '本单欠款 150.00']);
  sell({ details: [back], main: { compId, totalNum: -1, totalMoney: -100 }, cashMoney: 0 });
  expect(after()).toEqual(['后续核销 150.00', '本单欠款 50.00']);
  collect(50);
  expect(after()).toEqual(['后续核销 200.00', expect.not.stringContaining('本单欠款')]);
});

test.each([
  ['goods that come back', [-1], '退货单', '应退 ￥100.00'],
  ['an exchange that gives money back', [1, -2], '换货单', '应退 ￥100.00'],
  ['one that costs more', [2, -1], '换货单', '应收 ￥100.00'],
])('what the paper calls %s', (_case, nums, title, sum) => {
  const details = nums.map((num, place) => {
    const { tenantSpuId, colorId, sizeId } = skus[place];
    return { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money: num * 100 };
  });
  const totalNum = nums.reduce((all, num) => all + num, 0);
  const totalMoney = totalNum * 100;
  const id = sell({ details, main: { totalNum, totalMoney }, cashMoney: totalMoney });
  const [lines] = printSale(id);
  const paid = sum.replace('应', '实');
  expect(lines).toEqual(expect.arrayContaining([title, sum, paid]));
});

test('what was never paid of goods that come back isn’t to their customer’s credit', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '周二' });
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const trade = (num: number, cashMoney: number) => {
    const money = num * 100;
    const line = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money };
    return sell({ details: [line], main: { compId, totalNum: num, totalMoney: money }, cashMoney });
  };
  trade(1, 40);
  const [lines] = printSale(trade(-1, -40));
  const place = lines.indexOf('应退 ￥100.00');
  expect(lines.slice(place, place + 4)).toEqual([
    '应退 ￥100.00',
    '实退 ￥40.00',
    '· 现金 40.00',
    '未付货款 60.00',
  ]);
  expect(lines.join()).not.toContain('本单结余');

  // Who takes something else for them gets that much less back.
  trade(1, 40);
  const line = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100 };
  const details = [
    { ...line, num: -1, money: -100 },
    { ...line, num: 1, realPrice: 80, money: 80 },
  ];
  const id = sell({ details, main: { compId, totalNum: 0, totalMoney: -20 }, cashMoney: 0 });
  expect(boss.ask('vx-rofa-getBillFull', { id, isPend: 0 }).main.neverPaid).toBe(20);
});

test('gift money that comes back with its goods stands on their paper', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '赠金' });
  const gift = { giftsMoney: 88, rechargeMoney: 0, hashKey: 'gift', shopId: 11, compId };
  boss.ask('vx-mdm-payForRechargeMoney', { isPend: 0, main: gift, payways: [] });
  const trade = (num: number, payways: Form[]) => {
    const money = num * 100;
    const line = { ...skus[0], id: undefined, num, price: 100, realPrice: 100, money };
    return sell({ details: [line], payways, main: { compId, totalNum: num, totalMoney: money } });
  };
  const typeId = BillCustomPayModelType.storedGiftPay;
  trade(1, [{ typeId, money: 88, payFlag: 1, tallyType: 1 }]);
  const [lines] = printSale(trade(-1, []));
  const place = lines.indexOf('应退 ￥100.00');
  expect(lines.slice(place, place + 4)).toEqual([
    '应退 ￥100.00',
    '实退 ￥88.00',
    '· 赠送金支付 88.00',
    '未付货款 12.00',
  ]);
});

test('a delivery names the deposit that paid a part of it, its order what is still to be paid', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '郑订', mobile: '138' });
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const pieces = (num: number) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: 100,
    realPrice: 100,
    money: num * 100,
  });
  const paid = { typeId: 1, accountId: cash, money: 60, payFlag: 1, tallyType: 1 };
  const { val: order } = boss.ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    details: [pieces(3)],
    payways: [paid],
    fin: { balance: 0 },
    main: { hashKey: 'ordered', shopId: 11, compId, totalNum: 3, totalMoney: 300 },
  });
  const paperOfOrder = () =>
    linesOf(boss.ask('vx-printer-saleOrderPrint', { id: order }).content)[0];
  const openOfOrder = () => paperOfOrder().find((line) => line.startsWith('待付'));
  expect(openOfOrder()).toBe('待付 240.00');
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: order }).details;
  const deliver = (num: number, cashMoney: number) =>
    sell({
      cashMoney,
      details: [{ ...pieces(num), relBillDetId }],
      main: { srcType: BillRecordType.OrderBill, compId, totalNum: num, totalMoney: num * 100 },
    });

  const first = deliver(1, 40);
  const [lines] = printSale(first);
  const payment = ['应收 ￥100.00', '实收 ￥100.00', '· 现金 40.00', '· 定金抵扣 60.00'];
  expect(lines).toEqual(expect.arrayContaining(payment));
  expect(openOfOrder()).toBe('待付 200.00');
  expect(paperOfOrder()).toContain('已在发货单结算 40.00');
  // The way that cash took would bring back less than the customer paid.
  const { canRefundViaOriginalPath } = boss.ask('vx-rofa-getBillFull', { id: first, isPend: 0 });
  expect(canRefundViaOriginalPath).toBe(false);

  deliver(2, 200);
  expect(openOfOrder()).toBeUndefined();
});

test('where somebody has paid ordered goods himself, the order’s paper says what its deposit leaves over', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '队长', mobile: '136' });
  const piece = { ...skus[0], id: undefined, num: 1, price: 100, realPrice: 100, money: 100 };
  const paid = { typeId: 1, accountId: cash, money: 300, payFlag: 1, tallyType: 1 };
  const details = [{ ...piece, num: 3, money: 300 }];
  const main = { hashKey: 'team', shopId: 11, compId, totalNum: 3, totalMoney: 300 };
  const order = { isPend: 0, main, details, payways: [paid] };
  const { val: relBillId } = boss.ask('vx-rofa-saveSaleOrder', order);
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
  sell({
    cashMoney: 100,
    details: [{ ...piece, relBillDetId }],
    main: { srcType: BillRecordType.OrderBill, relBillId, compId, totalNum: 1, totalMoney: 100 },
  });
  const [lines] = linesOf(boss.ask('vx-printer-saleOrderPrint', { id: relBillId }).content);
  expect(lines).toEqual(expect.arrayContaining(['已在发货单结算 100.00', '本单结余 100.00']));
});

test('a deposit that is given back is no second payment, and nothing stays open', () => {
  const payways = [{ typeId: 1, accountId: cash, money: 60, payFlag: 1, tallyType: 1 }];
  const details = [{ ...skus[0], id: undefined, num: 3, price: 100, realPrice: 100, money: 300 }];
  const main = { hashKey: 'ended', shopId: 11, compId: 0, totalNum: 3, totalMoney: 300 };
  const { val: id } = boss.ask('vx-rofa-saveSaleOrder', { isPend: 0, main, details, payways });
  boss.ask('vx-rofa-orderDone', { id });
  const [lines] = linesOf(boss.ask('vx-printer-saleOrderPrint', { id }).content);
  expect(lines.join()).toContain('实收 ￥0.00,· 现金 60.00,· 现金 -60.00,已作废 300.00');
});

test('goods that were taken off an order aren’t on its paper', () => {
  const line = (num: number, price: number) => ({
    ...skus[0],
    id: undefined,
    num,
    price,
    realPrice: price,
    money: num * price,
  });
  const details = [line(0, 77), line(1, 100)];
  const main = { hashKey: 'less', shopId: 11, compId: 0, totalNum: 1, totalMoney: 100 };
  const { val: id } = boss.ask('vx-rofa-saveSaleOrder', { isPend: 0, main, details, payways: [] });
  const text = linesOf(boss.ask('vx-printer-saleOrderPrint', { id }).content)[0].join();
  expect([text.includes('100'), text.includes('77')]).toEqual([true, false]);
});

test('an order from a supplier says what of it is still to be delivered and paid', () => {
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const suppliers: Form[] = boss.ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  const pieces = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100 };
  const form = (num: number, cashMoney: number, line: Form, main: Form) => ({
    isPend: 0,
    details: [{ ...pieces, ...line, num, money: num * 100 }],
    payways: [{ typeId: 1, accountId: cash, money: cashMoney, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
    main: { shopId: 11, compId: suppliers[0].id, totalNum: num, totalMoney: num * 100, ...main },
  });
  const ordered = form(3, 60, {}, { hashKey: 'to come' });
  const { val: id } = boss.ask('vx-rofa-savePurchaseOrder', ordered);
  const open = () =>
    linesOf(boss.ask('vx-printer-purchaseOrderPrint', { id }).content)[0].find((line) =>
      line.startsWith('待付'),
    );
  expect(open()).toBe('待付 240.00');
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadPurOrderDetail', { id }).details;
  const come = (num: number, cashMoney: number) => {
    const main = { hashKey: `come ${num}`, srcType: BillRecordType.OrderBill, relBillId: id };
    boss.ask('vx-rofa-savePurchaseBill', form(num, cashMoney, { relBillDetId }, main));
  };
  come(1, 40);
  expect(open()).toBe('待付 200.00');
  come(2, 0);
  expect(open()).toBeUndefined();
});

test.each([
  ['beside what was paid', { rechargeMoney: 500, giftsMoney: 50 }],
  ['in one sum with it', { rechargeMoney: 0, giftsMoney: 550 }],
])('a recharge with gift money %s, and its points', (_case, given) => {
  const payways = [{ typeId: 1, accountId: cash, money: 500, payFlag: 1, tallyType: 1 }];
  const hashKey = `recharge ${given.giftsMoney}`;
  const main = { ...given, hashKey, shopId: 11, compId: customer, giftsScore: 100 };
  const { val: id } = boss.ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  const [lines] = linesOf(boss.ask('vx-printer-rechargeBillPrint', { id }).content);
  const expected = ['实收 ￥500.00', '赠送金额 50.00', '本单积分 100'];
  expect(lines).toEqual(expect.arrayContaining(expected));
});

test('what a customer is paid back of his balance is called so on paper', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '还押金' });
  const pay = (money: number) => {
    const main = { rechargeMoney: money, hashKey: `deposit ${money}`, shopId: 11, compId };
    const payways = [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }];
    const { val: id } = boss.ask('vx-mdm-payForRechargeMoney', { isPend: 0, main, payways });
    return linesOf(boss.ask('vx-printer-rechargeBillPrint', { id }).content)[0];
  };
  expect(pay(300)).toEqual(expect.arrayContaining(['充值单', '实收 ￥300.00']));
  expect(pay(-250)).toEqual(expect.arrayContaining(['退款单', '实退 ￥250.00']));

  const main = { compId, srcType: BillRecordType.CollectionBill, totalNum: 0, totalMoney: 0 };
  const [lines] = printSale(sell({ details: [], main, cashMoney: -50 }));
  expect(lines).toEqual(expect.arrayContaining(['退款单', '实退 ￥50.00']));
});

test('a recharge says what of it has paid a debt', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '欠款客户' });
  sell({ main: { compId }, cashMoney: 0 });
  const owed = -total('balance', compId);
  const payways = [{ typeId: 1, accountId: cash, money: 500, payFlag: 1, tallyType: 1 }];
  const main = { rechargeMoney: 500, giftsMoney: 0, hashKey: 'debt first', shopId: 11, compId };
  const { val: id } = boss.ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  const [lines] = linesOf(boss.ask('vx-printer-rechargeBillPrint', { id }).content);
  expect(lines).toEqual(expect.arrayContaining(['实收 ￥500.00', `抵扣欠款 ${owed.toFixed(2)}`]));
});

test('a shop that rounds its bills says so between the goods and what is due', () => {
  const round = (val: string) => {
    const data = [{ code: 'sales_roundoff_mode', val, domainKind: 'business', ownerId: 11 }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  };
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 99.5, realPrice: 99.5, money: 99.5 };
  round('2');
  const main = { totalNum: 1, totalMoney: 100 };
  const [lines] = printSale(sell({ main, details: [goods], cashMoney: 100 }));
  round('0');
  expect(lines).toEqual(
    expect.arrayContaining(['合计 数量 1 99.50', '取整 0.50', '应收 ￥100.00']),
  );
});

test('a name says on paper what printers can say of it', () => {
  const name = { userName: '❤️小王👩🏻‍🦰★\n¥1', mobile: '13700000002' };
  const compId = boss.ask('vx-mdm-saveCustomer', name).val;
  expect(printSale(sell({ main: { compId } }))[0]).toContain('客户: 小王★ ￥1');
});

test('a cancelled bill says so on paper', () => {
  const id = sell();
  expect(printSale(id)[0]).not.toContain('已作废');
  boss.ask('vx-rofa-cancellationBill', { id });
  expect(printSale(id)[0]).toContain('已作废');
});

const setting = (form: Form) =>
  boss.ask('vx-printer-savePrintSetting', { printBillType: '1', ...form });
const column = (name: string, enable: boolean, weight?: number) => ({
  columns: { [name]: { enable, weight } },
});

function setSizeHead(val: string) {
  const data = [{ code: 'sales_print_sizehead', val, domainKind: 'business', ownerId: 11 }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
}

test.each<[string, Form, RegExp, RegExp?]>([
  ['as they are at first', {}, /^款号 名称 数量 单价 小计$/m],
  ['without the name', column('printName', false), /^款号 数量 单价 小计$/m, /A\|B/],
  ['with the colour', column('printColor', true), /颜色/],
  ['with the discount', column('printDiscount', true), /83\.3%/],
  ['with the list price', column('printOriginalPrint', true), /120\.00/],
  ['each colour and size alone', { enableSeparateLinePrint: true }, /×2 200\.00$/m],
  [
    'words above and below',
    { setting: { printTitle: '新品上市', printFooter: '七天退换' } },
    /^新品上市[\s\S]*七天退换$/,
  ],
])('columns %s', (_case, form, expected, missing = /undefined|NaN/) => {
  setting(form);
  const id = sell();
  for (const printerType of [100, 280]) {
    const text = printSale(id, { printerType })[0].join('\n');
    expect(text).toMatch(expected);
    expect(text).not.toMatch(missing);
  }
  setting({});
});

test('a paper names what is paid in Chinese, and what comes off in other languages', () => {
  setting(column('printDiscount', true));
  const id = sell();
  const discounts = ['zh', 'EN', 'ru'].map(
    (printLanguage) => /\S+%/.exec(printSale(id, { printLanguage })[0].join('\n'))?.[0],
  );
  expect(discounts).toEqual(['83.3%', '-16.7%', '-16,7%']);
  setting({});
});

test('parts of a metre have the marks of all other figures', () => {
  const cloth = { ...skus[0], id: undefined, num: 1.5, price: 80, realPrice: 80, money: 120 };
  const id = sell({ details: [cloth], main: { totalNum: 1.5, totalMoney: 120 }, cashMoney: 120 });
  const text = printSale(id, { printLanguage: 'ru' })[0].join('\n');
  expect(text.match(/\S*1[.,]5(?!\d)/g)).toEqual(['1,5', expect.stringContaining('×1,5'), '1,5']);
});

test('sizes as columns: a row for a colour, with its sum', () => {
  setSizeHead('1');
  const [lines] = printSale(sell());
  setSizeHead('0');
  const head = lines.findIndex((line) => line.startsWith('颜色'));
  expect(lines[head]).toMatch(/^颜色 \S+ \S+ 合计$/);
  expect(lines[head + 1]).toMatch(/^\S+ 1 2 3$/);
});

test('as many papers as were asked for, one of them without the code', () => {
  setting({ setting: { printCount: 2 }, numberOfPageNotPrintBarcode: 2, ticketPaperInterval: 3 });
  const { content } = boss.ask('vx-printer-saleBillPrint', { id: sell(), printerType: 100 });
  setting({});
  const { papers, pause } = readMarkup(content);
  expect(papers.map((paper) => paper.includes('{code:'))).toEqual([true, false]);
  expect(pause).toBe(3);
});

test('a printer whose template says nothing of copies and pauses follows the shop', () => {
  setting({ setting: { printCount: 2 }, ticketPaperInterval: 3 });
  const printer = { connectTypeId: 1, printerTypeId: 280, scene: 1 };
  const papersOf = (params: Form) => {
    const { id } = insert('printTemplate', { ...printer, params: JSON.stringify(params) }, session);
    const { content } = boss.ask('vx-printer-saleBillPrint', { id: sell(), printerConfigIds: id });
    const { papers, pause } = readMarkup(content);
    return [papers.length, pause];
  };
  expect(papersOf({ pauseTime: 0, printNumObj: { 2: 4 } })).toEqual([2, 3]);
  expect(papersOf({ pauseTime: 5, printNumObj: { 1: 1 } })).toEqual([1, 5]);
  setting({});
});

test('a long English name breaks between words, and each amount stands there once', () => {
  const [{ tenantSpuId }] = skus;
  const { name } = find('dres_style', tenantSpuId, session) as Rec<'dres_style'>;
  update('dres_style', tenantSpuId, { name: 'Sleeveless camisole washed cotton' }, session);
  const id = sell();
  const words = 'Sleeveless camisole washed cotton'.split(' ');
  expect(printSale(id)[0].join(' ').split(' ')).toEqual(expect.arrayContaining(words));
  for (const length of [4, 5, 6, 7, 8, 9, 10]) {
    update('dres_style', tenantSpuId, { name: '衣'.repeat(length) }, session);
    const { content } = boss.ask('vx-printer-saleBillPrint', { id, printerType: 100 });
    const { papers, printer } = readMarkup(content);
    const paper = transform(papers[0], { ...printer, command: 'text' });
    expect(paper.match(/衣/g)).toHaveLength(length);
    expect(paper.trimEnd()).not.toMatch(/\n *\n/);
  }
  const shown = { enable: true };
  setting({ columns: { printColor: shown, printSize: shown }, enableSeparateLinePrint: true });
  const text = printSale(id, { printerType: 280 })[0].join('\n');
  expect(text.match(/200\.00/g)).toHaveLength(1);
  setting({});
  update('dres_style', tenantSpuId, { name }, session);
});

test('no word is broken in a remark, a name, an address or a way to pay', () => {
  const texts = {
    rem: 'Please deliver these before Friday afternoon',
    userName: 'Bartholomew Featherstonehaugh',
    detailAddr: 'Avenida de la Constitución 1234, Barcelona',
    account: 'Customers’ drawer beside the entrance',
  };
  const shop = find('shop', 11, session) as Rec<'shop'>;
  update('shop', 11, { detailAddr: texts.detailAddr }, session);
  update('account', cash, { name: texts.account }, session);
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: texts.userName }).val;
  const [lines] = printSale(sell({ main: { compId, rem: texts.rem } }));
  update('shop', 11, { detailAddr: shop.detailAddr }, session);
  update('account', cash, { name: '现金' }, session);
  const words = Object.values(texts).flatMap((text) => text.split(' '));
  expect(lines.join(' ').split(' ')).toEqual(expect.arrayContaining(words));
});

test('the label of a box says where its parcel goes, or else where the customer gets his', () => {
  const form = { id: sell({ main: { compId: customer } }), printerType: 100 };
  const label = () => boss.ask('vx-printer-printBoxSalesBill', form).content;
  const add = (detailAddress: string, isDefault: number) =>
    boss.ask('vx-mdm-receiver-addr-save', {
      custId: customer,
      contactName: '周一',
      contactPhone: '13700000001',
      province: '浙江省',
      city: '杭州市',
      detailAddress,
      isDefault,
      hashKey: detailAddress,
    });
  add('江南大道588号', 0);
  expect(label()).toContain('浙江省杭州市江南大道588号');
  boss.ask('vx-mdm-saveCustomer', {
    userCust: { id: customer, userName: '周一' },
    address: { detailAddr: '人民路1号' },
  });
  expect(label()).toContain('人民路1号');
  add('文三路90号', 1);
  expect(label()).toContain('浙江省杭州市文三路90号');
  boss.ask('vx-amkt-logis-createOrder', {
    id: form.id,
    providerId: 1,
    weight: 1,
    senderProvince: '浙江省',
    senderCity: '杭州市',
    senderArea: '上城区',
    senderAddress: '人民路168号',
    receiverName: '周一',
    receiverMobile: '13700000001',
    receiverProvince: '江苏省',
    receiverCity: '苏州市',
    receiverAddress: '平江路7号',
  });
  expect(label()).toContain('江苏省苏州市平江路7号');
});

test('what a cloud box gets lies there once, and a box without power refuses it', () => {
  const params = JSON.stringify({ name: '小票', printNumObj: {} });
  const code = 'YH20260001';
  const box = { connectTypeId: 3, printerTypeId: 400, code, scene: 1, params };
  const template = insert('printTemplate', box, session);
  const id = sell();
  const print = () => boss.post('vx-printer-saleBillPrint', { id, printerConfigIds: template.id });
  const before = printedPapers().length;
  expect(print().code).toBe(0);
  expect(printedPapers().length).toBe(before + 1);
  expect(boss.ask('vx-rofa-sales-bill-list', { id, printFlag: 1 }).rows).toHaveLength(1);
  changeDevice(code, { isOn: false });
  expect(print().msg).toContain('不在线');
  expect(printedPapers().length).toBe(before + 1);
});

test.each<[string, Form, string]>([
  ['another shop has', { shopId: 12 }, '不属于本店'],
  ['was deleted', { flag: -1 }, '已删除'],
  ['nobody knows', { id: 0 }, '已删除'],
])('a printer that %s prints nothing, and says so', (_case, fields, message) => {
  const box = { connectTypeId: 3, printerTypeId: 400, code: 'T200', scene: 1, params: '{}' };
  const { id } = insert('printTemplate', { ...box, ...fields }, session);
  const before = printedPapers().length;
  const form = { id: sell(), printerConfigIds: fields.id === 0 ? 99999999 : id };
  expect(boss.post('vx-printer-saleBillPrint', form).msg).toContain(message);
  expect(printedPapers().length).toBe(before);
});

test('the older cloud printer belongs to who bound it; without one nothing counts as printed', () => {
  const clerk = logIn('13800000003');
  const channel = { printChannelId: 1, clientDeviceNo: boss.record.deviceNo };
  const print = () => boss.post('vx-printer-saleBillPrint', { id: sell(), ...channel });
  expect(print().msg).toContain('请先绑定云打印机');
  boss.ask('vx-printer-saveCloudPrinterNo', { ...channel, printerTypeId: 400, code: 'OWN' });
  clerk.ask('vx-printer-saveCloudPrinterNo', { ...channel, printerTypeId: 400, code: 'CLERK' });
  expect(print().code).toBe(0);
  expect(printedPapers()[0].printer).toBe('云盒 OWN');
});

test('what a form or a template says of language and pause commands no printer', () => {
  const params = JSON.stringify({ pauseTime: '1.5', printLanguage: 'zh 32 0}\n{x:\\x10' });
  const printer = { connectTypeId: 1, printerTypeId: 280, scene: 1, params };
  const { id: printerConfigIds } = insert('printTemplate', printer, session);
  const spoilt = insert('printTemplate', { ...printer, params: '' }, session);
  const id = sell();
  const head = (form: Form) =>
    boss.ask('vx-printer-saleBillPrint', { id, ...form }).content.split('\n', 2);
  expect(head({ printerConfigIds })).toEqual(['{_:zh 48 2}', '^^^人民路店']);
  expect(head({ printerConfigIds: spoilt.id })[0]).toBe('{_:zh 48 1}');
  expect(head({ printLanguage: 'zh}\n{x:\\x10' })[0]).toBe('{_:zh 32 1}');
});

test.each([
  ['zh-cn', '', '销售单', '300.00'],
  ['zh-tw', '', '銷售單', '300.00'],
  ['en', '', 'Sale', '300.00'],
  ['ja', '', 'レシート', '300.00'],
  ['th', 'EN', 'ใบเสร็จรับเงิน', '300.00'],
  ['ru', '', 'Продажа', '300,00'],
  ['es', 'EN', 'Venta', '300,00'],
  // No printer has Georgian letters.
  ['ka', 'EN', 'gaqidva', '300,00'],
  ['ru', 'EN', 'Sale', '300.00'],
  ['en', 'ru', 'Продажа', '300,00'],
])('a paper for a reader of %s, printed in "%s", says %s %s', (language, asked, title, sum) => {
  const form = { id: sell(), printLanguage: asked };
  const { content } = boss.ask('vx-printer-saleBillPrint', form, { language });
  expect(content).toContain(title);
  expect([...new Set(content.match(/300[.,]00/g))]).toEqual([sum]);
});

test.each([
  ['ja', 'レシート', '納品書'],
  ['th', 'ใบเสร็จรับเงิน', 'ใบส่งของ'],
])('in %s only what is paid has a receipt', (language, receipt, note) => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: note, mobile: '' }).val;
  const owed = { payways: [], fin: { balance: -300 }, main: { compId } };
  const titleOf = (id: number) =>
    boss.ask('vx-printer-saleBillPrint', { id }, { language }).content.split('\n')[2];
  expect(titleOf(sell())).toContain(receipt);
  expect(titleOf(sell(owed))).toContain(note);
});

test.each([
  ['EN', '现金', '· Cash 300.00'],
  ['zh-TW', '现金', '· 現金 300.00'],
  ['EN', '王姐的抽屉', '· 王姐的抽屉 300.00'],
])('in %s money on the account %s reads %s', (printLanguage, name, paid) => {
  update('account', cash, { name }, session);
  const lines = boss.ask('vx-printer-saleBillPrint', { id: sell(), printLanguage }).content;
  update('account', cash, { name: '现金' }, session);
  expect(lines.replaceAll('|', ' ').replace(/ +/g, ' ')).toContain(paid);
});

test('a paper as a picture speaks as the shop’s printer does, whoever sends it', () => {
  const form = { id: sell() };
  const { val } = boss.ask('vx-printer-salesBillPrintPreview', form, { language: 'en' });
  expect(val.replace(/<[^>]+>/g, '')).toContain('销售单');
});

test('a paper as a picture has Georgian letters, too', () => {
  const form = { id: sell(), printLanguage: 'EN' };
  const { val } = boss.ask('vx-printer-salesBillPrintPreview', form, { language: 'ka' });
  // Whole words: their letters are of any width, and would lie on each other.
  expect(val).toMatch(/<tspan x="[\d.]+" textLength="84"[^>]*>გაყიდვა</);
});

test('points have the marks of who reads the paper, as its money has', () => {
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 99.5, realPrice: 99.5, money: 99.5 };
  const main = { compId: customer, totalNum: 1, totalMoney: 99.5 };
  const id = sell({ main, details: [goods], cashMoney: 99.5 });
  expect(printSale(id, { printLanguage: 'ru' })[0]).toContain('Баллы 99,5');
});

test('the titles of a narrow Russian paper are whole, however little room their column is given', () => {
  setting({ columns: { printName: { enable: true, weight: 90 }, printColor: { enable: true } } });
  const form = { id: sell(), printerType: 100, printLanguage: 'ru' };
  const { content } = boss.ask('vx-printer-saleBillPrint', form);
  setting({});
  const [, widths, titles] = /\{width:([\d ]+)\}\n\|(Артикул.*)\|\n/.exec(content) as string[];
  const room = widths.split(' ').map(Number);
  for (const [place, title] of titles.split('|').entries()) {
    expect(title.trim().length).toBeLessThanOrEqual(room[place]);
  }
});

test('who may not see purchase prices gets none on paper', () => {
  const supplier = boss.ask('vx-mdm-fetchSupplierList', { pageSize: 1 }).rows[0];
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 41, realPrice: 41, money: 82 };
  const main = { hashKey: 'bought', compId: supplier.id, totalNum: 2, totalMoney: 82 };
  const form = { isPend: 0, details: [line], payways: [], fin: { balance: -82 }, main };
  const { val: id } = boss.ask('vx-rofa-savePurchaseBill', form);
  const paperFor = (person: typeof boss) =>
    linesOf(person.ask('vx-printer-purchaseBillPrint', { id, printerType: 280 }).content)[0].join(
      '\n',
    );
  expect(paperFor(boss)).toMatch(/供应商: [^*][\s\S]*应付 ￥82\.00/);
  const { roleIds } = logIn('13800000003').record;
  const role = find('role', String(roleIds).split(',')[0], session) as Rec<'role'>;
  update('role', role.id, { funcs: [...role.funcs, { id: Features.provider.query }] }, session);
  const hidden = paperFor(logIn('13800000003'));
  expect(hidden).toMatch(/供应商: \*\*\*[\s\S]*应付 \*\*\*/);
  // The paper also has a time.
  expect(hidden.replace(/\d\d:\d\d/, '')).not.toMatch(/41|82\.00/);

  // What is owed to a supplier bill by bill would tell it: such a statement is for who may know both.
  const seen = [Generals.provider, Generals.providerBalance].map((colAlias) => ({
    colAlias,
    mode: 1,
  }));
  update('role', role.id, { cols: seen }, session);
  const clerk = logIn('13800000003');
  const statement = 'vx-printer-statementPrintWithDetails';
  const onFile = { compId: supplier.id, targetType: 'supplier', orderType: 'detail' };
  const [paper] = linesOf(boss.ask(statement, { compId: supplier.id }).content);
  expect(paper.join('\n')).toMatch(/T1 .* 41\.00/);
  const { val } = boss.ask('vx-mdm-selectedPDFNote', onFile);
  const { texts } = readPdf(findFile(new URL(val, 'http://shop.test').pathname)?.content);
  expect(texts).toEqual(expect.arrayContaining([expect.stringContaining('T1 '), '¥82.00']));
  expect(clerk.post(statement, { compId: supplier.id }).msg).toContain('权限');
  expect(clerk.post('vx-mdm-selectedPDFNote', onFile).msg).toContain('权限');
  const { rows } = clerk.ask('vx-mdm-searchSupplierBalanceNoteList', { compId: supplier.id });
  expect(rows[0].billNo).toBeTruthy();
  expect(Object.keys(rows[0]).filter((name) => /money|balance/i.test(name))).toEqual([]);
});

test.each([
  [
    'goods that come back with a debt that is paid',
    0,
    [-1],
    { favorMoney: 5 },
    195,
    ['抹零 -5.00', '· 折扣: -5.00'],
  ],
  [
    'goods that an earlier credit pays',
    500,
    [1],
    { otherCost: 10 },
    -110,
    ['其他费用 -10.00', '· 其他费用: -10.00'],
  ],
  [
    'an even exchange and a debt that is paid',
    0,
    [1, -1],
    { favorMoney: 5 },
    295,
    ['抹零 -5.00', '· 折扣: -5.00'],
  ],
  [
    'an even exchange and a credit that goes back',
    500,
    [1, -1],
    { otherCost: 10 },
    -210,
    ['其他费用 -10.00', '· 其他费用: -10.00'],
  ],
])(
  'what comes besides goes the way of the money with %s',
  (_case, paid, nums, besides, due, told) => {
    const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '郑七' });
    const former = sell({ main: { compId }, cashMoney: paid });
    const { tenantSpuId, colorId, sizeId } = skus[0];
    const piece = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100 };
    const details = nums.map((num) => ({ ...piece, num, money: num * 100 }));
    const fin = { balance: 0, verifyBillIds: String(former), verifyMoney: paid - 300 };
    const main = { compId, totalNum: sum(nums), totalMoney: due, ...besides };
    const id = sell({ details, fin, main, cashMoney: due });
    const { content } = boss.ask('vx-printer-statementPrintWithDetails', {
      compId,
      printerType: 100,
    });
    const lines = [...printSale(id)[0], ...linesOf(content)[0]];
    expect(lines).toEqual(expect.arrayContaining(told));
  },
);

test('a statement says what somebody owed, what came to it and what he owes now', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '吴二', mobile: '137' });
  // On the file, too, nothing of a long remark is cut.
  const rem = `张伟领\n${'衣'.repeat(60)}完`;
  const debt = sell({ main: { compId, rem }, cashMoney: 100 });
  sell({ main: { compId, totalMoney: 280, favorMoney: 20 }, cashMoney: 480 });
  const form = { compId, proDateGte: dateText(), proDateLte: dateText(), printerType: 100 };
  const { main, details }: Form = boss.ask('vx-rofa-getBillFull', { id: debt, isPend: 0 });
  const { billNo } = main;
  const back = details.map(({ num, money, ...line }: Form) => ({
    ...line,
    num: -num,
    money: -money,
  }));
  const fee = { compId, totalNum: -3, totalMoney: -310, otherCost: 10 };
  sell({ main: fee, details: back, cashMoney: -310 });
  const print = (name: string) =>
    linesOf(boss.ask(`vx-printer-${name}`, form).content)[0].join('\n');
  const short = print('statementPrintWithBatch');
  expect(short).toMatch(/期初余额 0\.00[\s\S]*期末余额 0\.00/);
  expect(short).toContain(`${billNo}\n300.00 100.00 -200.00\n备注: 张伟领`);
  expect(short).not.toContain('T1');
  expect(print('statementPrintWithDetails')).toMatch(/折扣: -20\.00[\s\S]*其他费用: -10\.00/);
  const { val } = boss.ask('vx-mdm-selectedPDFNote', { ...form, orderType: 'detail' });
  const { texts } = readPdf(findFile(new URL(val, 'http://shop.test').pathname)?.content);
  expect(texts).toEqual(expect.arrayContaining(['优惠金额', '-¥20.00', '备注: 张伟领']));
  expect(texts.join('')).toMatch(/衣完/);
  const asked = { ...form, printLanguage: 'EN' };
  const { content } = boss.ask('vx-printer-statementPrintWithBatch', asked, { language: 'ka' });
  const [month, day] = dateText().slice(5).split('-');
  expect(content).toContain(`${day}.${month} ${billNo}`);
  const japanese = boss.ask('vx-printer-statementPrintWithBatch', asked, { language: 'ja' });
  expect(japanese.content).toContain('吴二 様');

  // He owes it only once: of another shop's bills the paper says nothing but what they come to.
  sell({ main: { compId }, cashMoney: 0 });
  const paperOf = (shopId: number) =>
    linesOf(boss.ask('vx-printer-statementPrintWithBatch', { ...form, shopId }).content)[0].join(
      '\n',
    );
  expect(paperOf(11)).toMatch(/期末欠款 300\.00/);
  expect(paperOf(12)).toMatch(/其他单据\s+-300\.00 -300\.00[\s\S]*期末欠款 300\.00/);
  expect(paperOf(12)).not.toContain(billNo);

  // The next statement begins as this one ends.
  const tomorrow = dateText(new Date(Date.now() + 24 * 60 * 60 * 1000));
  Object.assign(form, { proDateGte: tomorrow, proDateLte: tomorrow });
  expect(paperOf(11)).toMatch(/期初欠款 300\.00[\s\S]*期末欠款 300\.00/);
});

test('a transfer between two shops says who has sent it', () => {
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 2 }];
  const { val: id } = boss.ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails });
  const [lines] = linesOf(boss.ask('vx-printer-transfersPrint', { id }).content);
  expect(lines).toEqual(expect.arrayContaining(['调入门店: 万象城店', '店员: 李木子']));
});

test('a transfer to another business names its goods and both shops, and no money', () => {
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const { val: id } = boss.ask('vx-inv-chain-move-out-bill-save', {
    otherShopId: 21,
    billDetails: [{ tenantSpuId, colorId, sizeId, commitNum: 4 }],
  });
  const { totalMoney, inShopName } = find('chainTransfer', id, session) as Rec;
  expect(totalMoney).toBeGreaterThan(0);
  for (const form of [{}, { enableSeparateLinePrint: true }]) {
    setting({ printBillType: printBillTypeOf(BillType.TRANSFERS), ...form });
    const { content } = boss.ask('vx-printer-chainTransfersPrint', { id, printerType: 280 });
    const text = linesOf(content)[0].join('\n');
    expect(text).toContain(`调出门店: 人民路店\n调入门店: ${inShopName}`);
    expect(text).toMatch(/T1 A\|B --- \{x:\\x10\}[\s\S]*合计 数量 4$/);
    expect(text).not.toMatch(/\d\.\d\d|\*\*\*/);
  }
});

test('each kind of bill has its paper, in every language', () => {
  const { id: compId } = boss.ask('vx-mdm-fetchSupplierList', { pageSize: 1 }).rows[0];
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const wanted = {
    tenantSpuId,
    colorId,
    sizeId,
    compId,
    num: 2,
    price: 41,
    realPrice: 41,
    money: 82,
  };
  boss.ask('vx-rofa-savePurchaseOrderBillBatch', { hashKey: 'order', details: [wanted] });
  boss.ask('vx-mdm-payForGiveMoney', { hashKey: 'pay', compId, accountId: cash, payMoney: 82 });
  const papers = {
    'vx-rofa-sales-order-list': ['saleOrderPrint', 'summaryPrint', 'printBoxSalesOrder'],
    'vx-trade-purBill-findBill': ['purchaseBillPrint'],
    'vx-rofa-loadPurOrderBills': ['purchaseOrderPrint'],
    'vx-mdm-payMoneyList': ['payBillPrint'],
    'vx-rofa-finInVipRechargeBill-listWithPayWays': ['rechargeBillPrint'],
    'vx-rofa-sales-bill-list': ['saleBillPrint', 'printBoxSalesBill'],
    'vx-inv-move-bill-list': ['transfersPrint'],
  };
  for (const [list, names] of Object.entries(papers)) {
    const found = boss.ask(list, {
      pageSize: 1,
      shopId: 11,
      ...(list.includes('move') && { inOutType: 1 }),
    });
    const [bill] = found.rows;
    expect(bill, list).toBeDefined();
    for (const name of names) {
      for (const printLanguage of ['zh', 'zh-TW', 'EN', 'ko', 'th', 'ru']) {
        const form = { id: bill.id, printerType: 100, printLanguage };
        const { content } = boss.ask(`vx-printer-${name}`, form);
        expect(content).not.toMatch(/undefined|NaN|null/);
        expect(content).toContain(bill.billNo);
      }
    }
  }
});

test('on every paper goods and deductions come to what is due, and payments to what is left', () => {
  const { rows } = boss.ask('vx-rofa-sales-bill-list', { pageSize: 500 });
  expect(rows.length).toBeGreaterThan(50);
  for (const { id, billNo, totalMoney, srcType } of rows) {
    if (srcType === BillRecordType.CollectionBill) continue;
    const text = printSale(id, { printerType: 280 })[0]
      .join('\n')
      .replace(/(?<=\d),/g, '');
    const sumOf = (...words: string[]) =>
      words.reduce(
        (sum, word) => sum + Number(text.match(`\n${word} ￥?(-?[\\d.]+)\n`)?.[1] ?? 0),
        0,
      );
    const goods = Number(text.match(/\n合计 数量 \S+ (-?[\d.]+)\n/)?.[1]);
    const due = sumOf('应收') - sumOf('应退');
    const paid = sumOf('实收') - sumOf('实退');
    const changed = ['活动优惠', '优惠券', '积分抵扣', '抹零', '取整', '其他费用', '核销往单'];
    const deductions = sumOf(...changed);
    expect(goods + deductions, billNo).toBeCloseTo(due, 2);
    expect(due, billNo).toBeCloseTo(totalMoney, 2);
    const over = sumOf('本单结余', '未付货款', '抵扣欠款', '找零', '其他单据转来的欠款');
    const left = sumOf('本单欠款', '后续核销') - over;
    expect(due - paid, billNo).toBeCloseTo(left, 2);
  }
});

test('the paper of a purchase says what the shop owes its supplier, where it is wanted', () => {
  const suppliers: Form[] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 41, realPrice: 41, money: 82 };
  const main = { hashKey: 'owed', compId: suppliers[0].id, totalNum: 2, totalMoney: 82 };
  const form = { isPend: 0, details: [line], payways: [], fin: { balance: -82 }, main };
  const { val: id } = boss.ask('vx-rofa-savePurchaseBill', form);
  const owed = () =>
    linesOf(boss.ask('vx-printer-purchaseBillPrint', { id, printerType: 280 }).content)[0].filter(
      (text) => text.startsWith('累计欠款'),
    );
  expect(owed()).toEqual([]);
  const printBillType = printBillTypeOf(BillType.PURCHASE);
  setting({ printBillType, ...column('printBalance', true) });
  const balance = -total('balance', suppliers[0].id);
  expect(balance).toBeGreaterThanOrEqual(82);
  expect(owed()).toEqual([`累计欠款 ${balance.toFixed(2)}`]);
  setting({ printBillType });
});

test('a customer reads what he owes, whatever he has paid for the goods of an order', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '订货客户' });
  const id = sell({ main: { compId }, cashMoney: 200 });
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const ordered = { tenantSpuId, colorId, sizeId, num: 5, price: 100, realPrice: 100, money: 500 };
  boss.ask('vx-rofa-saveSaleOrder', {
    details: [ordered],
    payways: [{ typeId: 1, accountId: cash, money: 250, payFlag: 1, tallyType: 1 }],
    main: { hashKey: 'his order', shopId: 11, compId, totalNum: 5, totalMoney: 500 },
  });
  setting(column('printBalance', true));
  expect(printSale(id)[0]).toContain('累计欠款 100.00');
  setting({});
});

test('the paper of a purchase owes neither what its supplier has got in advance nor what others owe', () => {
  const { val: compId } = boss.ask('vx-mdm-saveSupplier', { org: { name: '预付供应商' } });
  addFlows(-1, dateText(), [{ what: 'balance', a: compId, num: 60 }]);
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 41, realPrice: 41, money: 82 };
  const told = ['in advance', 'after that'].map((hashKey) => {
    const main = { hashKey, compId, totalNum: 2, totalMoney: 82 };
    const form = { isPend: 0, details: [line], payways: [], fin: { balance: -82 }, main };
    const { val: id } = boss.ask('vx-rofa-savePurchaseBill', form);
    const { content } = boss.ask('vx-printer-purchaseBillPrint', { id, printerType: 280 });
    return linesOf(content)[0].filter((text) => /欠款|核销/.test(text));
  });
  expect(told).toEqual([['后续核销 60.00', '本单欠款 22.00'], ['本单欠款 82.00']]);
});

test('accounts that the shop wants on its receipts stand below its address', () => {
  const text = () => printSale(sell())[0].join('\n');
  expect(text()).not.toContain('6222');
  const own = { name: '对公账户', bankingName: '工商银行', acctNo: '6222 0001', shopId: 11 };
  const { id } = insert('account', { ...own, chanId: 10000, printFlag: 1 }, session);
  insert('account', { ...own, acctNo: '6222 0002', shopId: 12, printFlag: 1 }, session);
  const shop = find('shop', 11, session) as Rec<'shop'>;
  expect(text()).toMatch(new RegExp(`${shop.detailAddr.slice(-4)}\n对公账户 工商银行 6222 0001\n`));
  expect(text()).not.toContain('0002');
  update('account', id, { printFlag: 0 }, session);
  expect(text()).not.toContain('6222');
});

test('a debt that is paid together with a sale stands on its paper, and is no credit', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '一起付清' });
  const main = { compId, totalNum: 1, totalMoney: 100 };
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  sell({ details: [goods], main, cashMoney: 0 });
  const id = sell({ details: [goods], main, cashMoney: 200 });
  const { content } = boss.ask('vx-printer-saleBillPrint', { id, printerType: 280 });
  const rows = linesOf(content)[0].filter((line) => /^(抵扣欠款|本单结余)/.test(line));
  expect(rows).toEqual(['抵扣欠款 100.00']);
});

test.each(['sale', 'purchase'])(
  'what nobody gives back of a return comes off a debt: %s',
  (kind) => {
    const isSale = kind === 'sale';
    const name = `欠款 ${kind}`;
    const { val: compId } = isSale
      ? boss.ask('vx-mdm-saveCustomer', { userName: name })
      : boss.ask('vx-mdm-saveSupplier', { org: { name } });
    const trade = (num: number, { tenantSpuId, colorId, sizeId }: Form): number => {
      const money = num * 100;
      const line = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money };
      const main = { compId, totalNum: num, totalMoney: money };
      if (isSale) return sell({ details: [line], main, cashMoney: 0 });
      key += 1;
      const form = { isPend: 0, details: [line], payways: [], fin: { balance: -money } };
      const head = { ...main, hashKey: `sent back ${key}` };
      return boss.ask('vx-rofa-savePurchaseBill', { ...form, main: head }).val;
    };
    const print = isSale ? 'vx-printer-saleBillPrint' : 'vx-printer-purchaseBillPrint';
    const openOf = (id: number) =>
      linesOf(boss.ask(print, { id, printerType: 280 }).content)[0].filter((line) =>
        /^(抵扣欠款|本单结余)/.test(line),
      );
    trade(1, skus[0]);
    const papers = [trade(-1, skus[1]), trade(-1, skus[1])].map(openOf);
    expect(papers).toEqual([['抵扣欠款 100.00'], ['本单结余 100.00']]);
  },
);
