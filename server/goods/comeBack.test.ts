/*
 * Checks that goods which were deleted or stopped can come back without harm to other goods or to
 * reports. The tests act as the boss through the server's own calls, and use `SESSION` to read
 * records or to set states directly. One test shop is opened for the whole file and keeps what
 * earlier tests booked, so each test makes its own coat, and the day's profit is compared with
 * what it was before. `bill` builds the form for sales, purchases, orders and returns alike.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import type { Form, Session } from '../core/people/session';
import { stockOf } from '../core/records/ledger';
import { dateText, find, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

/**
 * Unit, shop and user must fit the boss who logs in: bills are written for shop 11 and messages
 * looked up for user 101.
 */
const SESSION: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/**
 * Filled in `beforeAll`, which runs after the tables of ways are built. So those may read these
 * values only inside their functions.
 */
let boss: ReturnType<typeof logIn>;
let compId: number;
let suppId: number;
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  // Any customer and any supplier will do, so the first of each is taken.
  [{ id: compId }] = boss.ask('vx-syncdata', { table: 'sc_user_cust' }).rows;
  [{ id: suppId }] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
});
afterAll(closeTestShop);

/**
 * Gives each bill a key of its own, `back 1`, `back 2` and so on, as many of them are otherwise
 * alike.
 */
const hashKey = () => {
  key += 1;
  return `back ${key}`;
};

/** Does it once more, agreed, where the server asks. */
function agreed(apiKey: string, form: Form) {
  // The question may come in either code, and its text is sent back as the consent. Where nothing
  // is asked the same form goes out a second time, a bill with the same `hashKey`, so only forms
  // that bear repeating belong here.
  const { subCode, code, msg } = boss.post(apiKey, form);
  const isAsked = [code, subCode].includes(NEEDS_CONSENT);
  return boss.ask(apiKey, isAsked ? { ...form, consent: msg } : form);
}

interface Coat {
  id: number;
  code: string;
  barcode: string;
  sku: { tenantSpuId: number; colorId: number; sizeId: number };
}

const skuOf = (id: number) =>
  records('dres_style_detail', { tenantSpuId: id, flag: 1 }, SESSION)[0];

/**
 * `common` overrides fields of the goods themselves, while `more` goes beside them, as barcodes
 * do. Colour, size and barcode are read back from the first variant in use, since the server may
 * have chosen them.
 */
function addCoat(common: Form = {}, more: Form = {}): Coat {
  const spuCommonDto = { name: '大衣', stdprice1: 100, purPrice: 40, ...common };
  const { val: id, dresCode: code } = boss.ask('vx-dres-saveGoods', { spuCommonDto, ...more });
  const { colorId, sizeId, barcode = '' } = skuOf(id);
  return { id, code, barcode, sku: { tenantSpuId: id, colorId, sizeId } };
}

/**
 * A negative `num` makes a return: -1 at 100 gives -100. `main` and `line` are spread last and so
 * replace what was worked out here, such as the total of a sale with a discount.
 */
function bill({ sku }: Coat, num: number, price: number, main: Form = {}, line: Form = {}) {
  const money = num * price;
  return {
    isPend: 0,
    main: { hashKey: hashKey(), shopId: 11, proDate: dateText(), totalMoney: money, ...main },
    details: [{ ...sku, num, price, realPrice: price, money, ...line }],
    payways: [],
    fin: { balance: 0 },
  };
}

/**
 * Goes through `agreed`, because buying goods that are stopped raises a question.
 */
const buy = (coat: Coat, num = 1, more: Form = {}, line: Form = {}) =>
  agreed('vx-rofa-savePurchaseBill', bill(coat, num, 40, { compId: suppId, ...more }, line)).val;
const sell = (coat: Coat, num = 1) =>
  boss.ask('vx-rofa-saveBill', bill(coat, num, 100, { compId })).val as number;

/** What each way needs to be there before the goods are deleted, and what brings them back after that. */
const WAYS: [
  way: string,
  prepare: (coat: Coat) => number,
  back: (coat: Coat, bill: number) => unknown,
][] = [
  [
    'the sale’s own page',
    sell,
    ({ id, sku }, sale) => {
      // The goods are restored before the sale is loaded, and the return then names both the sale
      // and its line.
      boss.ask('vx-dres-spu-restoreInBatchSync', { tenantSpuIds: `${id}` });
      const [line] = boss.ask('vx-rofa-getBillFull', { id: sale, isPend: 0 }).details;
      const form = bill(
        { sku } as Coat,
        -1,
        100,
        { compId, relBillId: sale, srcType: 9 },
        { relBillDetId: line.id },
      );
      boss.ask('vx-rofa-saveBill', form);
    },
  ],
  ['a return without the sale', sell, (coat) => sell(coat, -1)],
  ['the sale’s cancellation', sell, (_coat, id) => boss.ask('vx-rofa-cancellationBill', { id })],
  ['a purchase', () => 0, (coat) => buy(coat)],
  [
    'an order of the shop',
    (coat) => boss.ask('vx-rofa-savePurchaseOrder', bill(coat, 1, 40, { compId: suppId })).val,
    (coat, relBillId) => {
      // The delivery is tied to the line still open on the order, as well as to the order itself.
      const [line] = boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id: relBillId }).details;
      buy(coat, 1, { relBillId, srcType: BillRecordType.OrderBill }, { relBillDetId: line.id });
    },
  ],
  [
    'a count',
    () => 0,
    ({ sku }) => boss.ask('vx-dres-adjustInv', { billDetails: [{ ...sku, commitNum: 1 }] }),
  ],
  [
    'the record of its deletion',
    () => 0,
    ({ id }) => boss.ask('vx-dres-spu-restoreInBatch', { tenantSpuIds: `${id}` }),
  ],
  [
    'an editor that was open',
    () => 0,
    ({ id, code, barcode, sku }) =>
      agreed('vx-dres-saveGoods', {
        id,
        spuCommonDto: { code, name: '大衣', stdprice1: 100 },
        spuBarcodes: [{ ...sku, barcode }],
      }),
  ],
];

test.each(WAYS)(
  'deleted goods whose code others have got come back by %s',
  (_way, prepare, back) => {
    const coat = addCoat();
    buy(coat);
    // Comes before the stock is emptied, as a sale needs the one piece just bought. What is left
    // is then sold, so that the coat is deleted with nothing in stock.
    const before = prepare(coat);
    for (const { num } of stockOf(coat.id)) if (num) sell(coat, num);
    // Now nobody deletes goods that are on order, but shops have such ones.
    update('dres_style', coat.id, { flag: -1 }, SESSION);
    const { code, barcode } = coat;
    const { colorId, sizeId } = coat.sku;
    const specs = { colorIds: `${colorId}`, sizeIds: `${sizeId}` };
    // Takes over code, barcode, colour and size of the deleted coat, so everything that could
    // clash does. The price of 199 tells the two apart.
    const newCoat = addCoat(
      { name: '新大衣', code, stdprice1: 199, ...specs },
      { spuBarcodes: [{ colorId, sizeId, barcode }] },
    );

    back(coat, before);

    // The newcomer keeps code and barcode untouched; the one that came back has to give way.
    expect(find('dres_style', newCoat.id, SESSION)).toMatchObject({
      flag: 1,
      code,
      stdprice1: 199,
    });
    expect(skuOf(newCoat.id).barcode).toBe(barcode);
    expect(find('dres_style', coat.id, SESSION)).toMatchObject({ flag: 1, code: `${code}-2` });
    const own = skuOf(coat.id).barcode;
    // The old coat must have a barcode, but a different one. Checked as a pair, a failure shows
    // which half was wrong.
    expect([own === barcode, Boolean(own)]).toEqual([false, true]);
    // Earlier ways have left messages of their own, so only the last one is looked at.
    const told = records('message', { tagOne: 'goodsRestored', userId: 101 }, SESSION);
    expect(told.at(-1)?.content).toContain(`${code}-2`);
  },
);

test('stopped goods that are bought again are in use again, if the buyer agrees', () => {
  const coat = addCoat();
  // A function, since the flag has to be read afresh after each step.
  const state = () => find('dres_style', coat.id, SESSION)?.flag;
  update('dres_style', coat.id, { flag: 0 }, SESSION);
  const form = bill(coat, 1, 40, { compId: suppId });
  // Sent without consent, the purchase must be turned down whole: the goods stay stopped and no
  // stock is booked.
  expect(boss.post('vx-rofa-savePurchaseBill', form).msg).toContain('已停用');
  expect([state(), stockOf(coat.id)]).toEqual([0, []]);
  buy(coat);
  expect(state()).toBe(1);
});

/** What reports say of the day's sales. */
function dayProfit() {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const { profitMoney, costMoney, faverMoney, money } = boss.ask(
    'vx-rofa-diary-findProfitSum',
    day,
  );
  // Only these four figures are compared; whatever else the report holds may change.
  return { profitMoney, costMoney, faverMoney, money };
}

test.each<[way: string, back: (coat: Coat, sale: number) => unknown]>([
  [
    'the sale’s own page',
    (coat, sale) => {
      // Gives back 90, what the customer paid after the discount, and not the price of 100.
      const [{ id }] = boss.ask('vx-rofa-getBillFull', { id: sale, isPend: 0 }).details;
      const main = { compId, relBillId: sale, srcType: 9 };
      boss.ask('vx-rofa-saveBill', bill(coat, -1, 90, main, { relBillDetId: id }));
    },
  ],
  [
    'a return without the sale',
    (coat) => boss.ask('vx-rofa-saveBill', bill(coat, -1, 90, { compId })),
  ],
  ['the sale’s cancellation', (_coat, id) => boss.ask('vx-rofa-cancellationBill', { id })],
])('after %s reports know nothing of the sale, though goods cost more since', (_way, back) => {
  const coat = addCoat();
  buy(coat);
  // Taken after the purchase, so that only the sale and its undoing lie between the two readings.
  const before = dayProfit();
  const form = bill(coat, 1, 100, { compId, totalMoney: 90, favorMoney: 10 });
  const sale = boss.ask('vx-rofa-saveBill', form).val as number;
  // Makes sure that the sale shows in the reports at all; otherwise the last check would pass
  // without proving anything.
  expect(dayProfit()).not.toEqual(before);
  // The piece was bought at 40. Were it taken back at the new cost of 50, the day's cost would end
  // 10 below where it began.
  boss.ask('vx-dres-saveGoods', { id: coat.id, spuCommonDto: { purPrice: 50 } });
  back(coat, sale);
  expect(dayProfit()).toEqual(before);
});
