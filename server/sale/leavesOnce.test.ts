/*
 * Checks that sold goods leave the shop once, either handed over or in a parcel, and that the
 * bill, the list for sending and the parcel records agree on how many are left. `save` builds a
 * form that `sell` turns into a sale; `takeAlong`, `giveBack` and `send` then act on the id of
 * that sale. The table runs each kind of sale through the same steps: count, send, count again.
 * The last test follows a single sale while its parcel exists and after it is cancelled, so its
 * steps depend on each other.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { records } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { walletOf } from '../finance/wallet';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const RECEIVER = {
  receiverName: '林女士',
  receiverMobile: '13900000001',
  receiverProvince: '浙江省',
  receiverCity: '杭州市',
  receiverArea: '西湖区',
  receiverAddress: '文三路 90 号',
};
const SENDER = {
  senderProvince: '浙江省',
  senderCity: '杭州市',
  senderArea: '上城区',
  senderAddress: '人民路 168 号',
};

let boss: ReturnType<typeof logIn>;
let skus: Form[];
let customers: number[];
let cash: number;
let phone: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 2 }).rows;
  customers = ['林女士', '陈先生'].map(
    (userName) => boss.ask('vx-mdm-saveCustomer', { userName }).val,
  );
  cash = records('account', { shopId: 11, name: '现金' }, SESSION)[0].id;
  // Where there is no wallet, the account id is 0.
  phone = walletOf(11, SESSION)?.id ?? 0;
});
afterAll(closeTestShop);

const lineOf = (num: number, index = 0) => {
  const { tenantSpuId, colorId, sizeId } = skus[index];
  const goods = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100 };
  return { ...goods, money: num * 100 };
};

/** So many of the first and of the second goods at 100 each, paid in cash unless something else is said. */
function save(nums: number[], main: Form = {}, more: Form = {}) {
  // `map` hands `lineOf` the index as well, so the second number is for the second goods. Only two
  // are loaded, so `nums` can't be longer than that.
  const details: Form[] = nums.map(lineOf);
  const money = details.reduce((sum, line) => sum + line.money, 0);
  const payway = { typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 };
  const head = { hashKey: randomUUID(), shopId: 11, compId: customers[0], totalMoney: money };
  // An exchange such as [3, -3] comes to 300 - 300 = 0 and has no payment at all.
  const payways = money ? [payway] : [];
  // `main` is merged into the head field by field, while `more` replaces whole parts such as
  // `details` or `payways`. The total still comes from `nums`, so whoever passes lines of his own
  // has to pass numbers that match them.
  return { isPend: 0, details, payways, fin: {}, main: { ...head, ...main }, ...more };
}

const sell = (...sale: Parameters<typeof save>): number =>
  boss.ask('vx-rofa-saveBill', save(...sale)).val;
/**
 * `payFlag` is 0 here and 1 for cash: the money is still awaited until `payByScan` has run.
 */
const byPhone = (money: number) => ({
  payways: [{ typeId: 16384, accountId: phone, money, payFlag: 0, tallyType: 2 }],
});
const full = (id: number) => boss.ask('vx-rofa-getBillFull', { id, isPend: 0 });
const takeAlong = (id: number, num: number) => {
  const { num: _num, ...sku } = lineOf(num);
  return boss.ask('vx-rofa-salesbill-handOut', { id, goods: [{ ...sku, num }] });
};
/**
 * The return names both the sale and its first line, whose id is read from the saved bill. [-num]
 * goes along only for the total, as the line given here replaces the one made from it.
 */
const giveBack = (id: number, num: number) => {
  const line = { ...lineOf(-num), relBillDetId: full(id).details[0].id };
  const main = { srcType: BillRecordType.SaleReturnBill, relBillId: id };
  return sell([-num], main, { details: [line] });
};

const sumOf = (goods: Form[] = []) => goods.reduce((sum, { num }) => sum + num, 0);
/** How many pieces of it the page says on which one chooses what to send. */
const offered = (id: number) =>
  boss.ask('ql-142217', { pageSize: 999 }).rows.find((row: Form) => row.id === id)?.totalnum ?? 0;
const send = (id: number) => {
  const form = { ...RECEIVER, ...SENDER, providerId: 1, productName: '商品', weight: 1 };
  return boss.post('vx-amkt-logis-createOrder', form, { id: String(id) });
};
/**
 * One entry for each parcel with `flag` 1, so [3] means a single parcel of three pieces.
 */
const sentPieces = (id: number) =>
  records('parcel', { relBillId: id, flag: 1 }, SESSION).map(({ quantity }) => quantity);
const stock = () => {
  const { tenantSpuId, colorId, sizeId } = skus[0];
  return total('stock', 11, tenantSpuId, colorId, sizeId);
};

/** An order whose goods have come, and the sale that brought them. */
function deliver() {
  const order = boss.ask('vx-rofa-saveSaleOrder', save([3])).val;
  const { main, details } = boss.ask('vx-rofa-loadUnDeliveryData', { id: order });
  // The lines keep what the server loaded for the order and get only number and money set. Nothing
  // is paid here, since `save` had the 300 paid with the order.
  const lines = details.map((line: Form) => ({ ...line, num: 3, money: 300 }));
  return sell(
    [3],
    { ...main, compId: customers[0], totalMoney: 300 },
    { details: lines, payways: [] },
  );
}

// The two numbers differ only for the delivered order: nothing is left to hand out, yet its three
// pieces may still go in a parcel.
test.each<[string, () => number, handOut: number, parcel: number]>([
  ['a sale', () => sell([3]), 3, 3],
  ['one that a phone was to pay, and hasn’t', () => sell([3], {}, byPhone(300)), 0, 0],
  [
    'one that a phone has paid',
    () => {
      const id = sell([3], {}, byPhone(300));
      payByScan(boss.ask, id);
      return id;
    },
    3,
    3,
  ],
  ['an exchange', () => sell([3, -3]), 3, 3],
  [
    'goods of which some were taken along',
    () => {
      const id = sell([3]);
      takeAlong(id, 2);
      return id;
    },
    1,
    1,
  ],
  [
    'goods that were all taken along',
    () => {
      const id = sell([3]);
      takeAlong(id, 3);
      return id;
    },
    0,
    0,
  ],
  [
    'goods of which some came back',
    () => {
      const id = sell([3]);
      giveBack(id, 1);
      return id;
    },
    2,
    2,
  ],
  [
    'goods that all came back',
    () => {
      const id = sell([3]);
      giveBack(id, 3);
      return id;
    },
    0,
    0,
  ],
  ['what came of an order, which leaves at once or in a parcel', deliver, 0, 3],
])('of %s goes out what is sold and still here', (_what, make, handOut, parcel) => {
  const id = make();
  // Read after the sale has been made, so that an equal number at the end shows that sending takes
  // nothing more off the stock.
  const before = stock();
  const { goodsToHandOut, goodsHere } = full(id);
  expect([sumOf(goodsToHandOut), sumOf(goodsHere)]).toEqual([handOut, parcel]);
  expect(offered(id)).toBe(parcel);
  const { code } = send(id);
  // Where nothing is left to send, the call has to fail and leave no parcel behind.
  expect([code === 0, sentPieces(id)]).toEqual([parcel > 0, parcel ? [parcel] : []]);
  // It has gone out, on whichever way, and left the stock when it was sold.
  expect([full(id).goodsToHandOut, full(id).goodsHere, stock()]).toEqual([[], [], before]);
});

test('who would send what a phone is still to pay hears that it isn’t paid', () => {
  const id = sell([3], {}, byPhone(300));
  expect(send(id).msg).toBe('单据还未付款，不能发货');
});

test('who changes a sale hears of its parcel, and what isn’t in there is still here', () => {
  const id = sell([3]);
  send(id);
  // `ver` is read anew for each try, as a change that went through may have raised it.
  const change = (nums: number[], main: Form = {}, more: Form = {}) =>
    boss.post('vx-rofa-saveBill', save(nums, { id, ver: full(id).main.ver, ...main }, more));
  const { logisNo } = full(id).main;
  const isListedAsSent = () =>
    boss.ask('vx-rofa-sales-bill-list', {}).rows.find((row: Form) => row.id === id).hasDelivery;
  expect(isListedAsSent()).toBe(true);
  const asked = change([3], { compId: customers[1] });
  expect(asked).toMatchObject({ code: NEEDS_CONSENT, msg: expect.stringContaining(logisNo) });
  // Neither another customer nor more pieces go through while the parcel exists, unless somebody
  // consents.
  expect(change([5]).code).toBe(NEEDS_CONSENT);
  // What the parcel holds stays as it is.
  expect(change([3], { rem: '周末送' }).code).toBe(0);

  // The inner call is made first and refused; its message, sent back as `consent`, lets the same
  // change pass.
  expect(change([5], {}, { consent: change([5]).msg }).code).toBe(0);
  // Five are sold and three are in the parcel, so two are here.
  expect(sumOf(full(id).goodsToHandOut)).toBe(2);
  takeAlong(id, 2);
  expect(full(id).goodsHere).toEqual([]);

  boss.ask('vx-amkt-logis-cancelOrder', { billId: id });
  expect(isListedAsSent()).toBe(false);
  // The two that were taken along stay gone: 5 - 2 = 3.
  expect(sumOf(full(id).goodsHere)).toBe(3);
  // Without a parcel the change of customer that was refused above needs no consent.
  expect(change([5], { compId: customers[1] }).code).toBe(0);
});
