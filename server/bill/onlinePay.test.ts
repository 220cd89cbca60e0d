/*
 * Drives online money through the bill handlers, from a saved but unpaid line to its arrival or
 * its way back. The usual path is saving a sale, launching a payment code, and looking twice with
 * checkMisPayFlag, since a first look only counts and a second one books the money. Editing the
 * sale between launch and looks shows what happens when the sum agreed to and the sum due differ.
 * Results are read as the change in the shop's online account, so every test opens a new shop and
 * notes the account's total before selling.
 */
import { beforeEach, expect, test } from 'vitest';
import type { SaleFormLine } from '../../src/bill/saleForm';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { demoSecurityCode } from '../demo/seedUnit';
import { walletOf } from '../finance/wallet';
import { logIn, openTestShop } from '../testShop';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const GIFT = 33554432;

let boss: ReturnType<typeof logIn>;
let shirt: Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;
let accountId: number;
let compId: number;
let before: number;

beforeEach(() => {
  openTestShop();
  boss = logIn();
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  shirt = { tenantSpuId, colorId, sizeId };
  accountId = walletOf(11, SESSION)?.id ?? 0;
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '扫码客户' }).val;
  before = total('account', accountId);
});

/**
 * The account may hold money from the start, so just the difference to beforeEach counts.
 */
const came = () => total('account', accountId) - before;
const online = (money: number) => ({
  typeId: 16384,
  accountId,
  money,
  payFlag: 0,
  tallyType: 2,
});

/** A sale of shirts at 100 each, all of it to be paid by scan. */
function sell(num: number, main: Form = {}) {
  // The key follows the number of shirts, so an edit to another number has a key of its own.
  // `main` is spread last: with `id` and `ver` in it the same call edits a saved sale.
  const money = num * 100;
  const head = { hashKey: `${num}`, shopId: 11, compId, proDate: dateText(), totalMoney: money };
  return boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...shirt, num, price: 100, realPrice: 100, money }],
    payways: [online(money)],
    fin: {},
    main: { ...head, totalNum: num, ...main },
  });
}

// The code was launched for 200. At 300 due, all 200 are kept and 100 still wait, so the look
// answers false until payByScan brings the rest. At 100 due, 100 are kept, the other 100 go back
// in a refunded line, and the look answers true, since no less arrived than was awaited.
test.each([
  ['more', 3, [200, 300]],
  ['less', 1, [100, 100]],
])(
  'a sale of 200 that becomes %s while the phone pays gets what the customer agreed to',
  (_what, num, sums) => {
    const { val: billId, ver } = sell(2);
    const launch = { billId, payCode: '134567890123456780' };
    const look = () => boss.ask('vx-rofa-salesbill-checkMisPayFlag', { billId }).val;
    boss.ask('vx-rofa-salesbill-launchMisOnlinePay', launch);
    sell(num, { id: billId, ver });
    // Spends the look that only counts, so the first one in the array below is the one that books
    // the money. The array is evaluated from left to right, which is why came() stands last.
    look();
    const isAll = sums[0] === sums[1];
    expect([look(), look(), came()]).toEqual([isAll, isAll, sums[0]]);
    if (!isAll) payByScan(boss.ask, billId);
    expect([look(), came()]).toEqual([true, sums[1]]);
  },
);

// Of the 200 that arrive, 100 are kept and 100 go back at once. The bill then has a paid and a
// refunded line, and the list has to show the paid one, not LISTED_AS_REFUNDED.
test('a sale that a phone has paid is paid in lists too when something of it went back at once', () => {
  const { val: billId, ver } = sell(2);
  const launch = { billId, payCode: '134567890123456780' };
  boss.ask('vx-rofa-salesbill-launchMisOnlinePay', launch);
  sell(1, { id: billId, ver });
  for (const _look of [1, 2]) boss.ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
  const [row] = boss.ask('vx-rofa-sales-bill-list', { compId }).rows;
  expect(row).toMatchObject({ id: billId, onlinePayFlag: 1, onlinePayMoney: 100 });
});

test('after a return only the rest of the online money can go back', () => {
  const { val: billId } = sell(2);
  payByScan(boss.ask, billId);
  const { details } = boss.ask('vx-rofa-getBillFull', { id: billId, isPend: 0 });
  const back = { ...shirt, relBillDetId: details[0].id, num: -1, price: 100, realPrice: 100 };
  const main = { hashKey: 'back', shopId: 11, srcType: 9, relBillId: billId, totalMoney: -100 };
  // The return gives back 100 of the 200. Its line can say payFlag 1 because withoutClaims resets
  // only positive online money to unpaid.
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...back, money: -100 }],
    payways: [{ ...online(-100), payFlag: 1 }],
    fin: {},
    main: { ...main, compId, proDate: dateText() },
    securityCode: demoSecurityCode,
  });
  expect(came()).toBe(100);
  // The first refund finds 100 left, not the 200 that the sale's own line still shows. The second
  // has a key of its own and finds nothing left: it is answered as done and moves no money.
  for (const hashKey of ['a', 'b']) {
    boss.ask('vx-rofa-salesbill-refound', { billId, hashKey, securityCode: demoSecurityCode });
    expect(came()).toBe(0);
  }
});

// The customer pays 300 and gets 200 on top. Once 100 of the gift has bought a shirt, a refund is
// refused and the 300 stay in the account.
test('a recharge whose gift is spent isn’t paid out without a word', () => {
  const main = { hashKey: 'stored', shopId: 11, compId, rechargeMoney: 300, giftsMoney: 200 };
  const { val: billId } = boss.ask('vx-mdm-payForRechargeMoney', {
    main: { ...main, proDate: dateText() },
    payways: [online(300)],
  });
  payByScan(boss.ask, billId, { kind: 'recharge' });
  const gift = { typeId: GIFT, money: 100, payFlag: 1, tallyType: 1 };
  const { val: saleId } = boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...shirt, num: 1, price: 100, realPrice: 100, money: 100 }],
    payways: [gift],
    fin: {},
    main: { hashKey: 'spent', shopId: 11, compId, proDate: dateText(), totalMoney: 100 },
  });
  // `post` hands over the whole answer with its code and message, so a refusal can be read; `ask`
  // gives just the data.
  const refund = (hashKey: string) =>
    boss.post('vx-rofa-viprecharge-refound', { billId, hashKey, securityCode: demoSecurityCode });
  expect(refund('a').msg).toContain('赠送金已用100元');
  expect(came()).toBe(300);
  // Cancelling the sale gives the spent 100 back to the gift, after which the recharge can be
  // refunded in full, and the gift ends at 0 too.
  boss.ask('vx-rofa-cancellationBill', { id: saleId });
  expect([refund('b').code, refund('c').code, came()]).toEqual([0, 0, 0]);
  expect(total('gift', compId)).toBe(0);
});

// The second launch sets the first attempt's flag to 0, so one attempt over 100 remains. The
// second look books it and closes it; the later looks find no open attempt, though 200 of the
// grown bill still wait.
test('a code that was scanned twice charges once, though the bill grew meanwhile', () => {
  const { val: billId, ver } = sell(1);
  const scan = { billId, payCode: '280000000000000001' };
  for (const _time of [1, 2]) boss.ask('vx-rofa-salesbill-launchMisOnlinePay', scan);
  sell(3, { id: billId, ver });
  for (const _look of [1, 2, 3, 4, 5]) {
    boss.ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
  }
  expect(came()).toBe(100);
});

// Unpaid online money isn't refundable, so the first request meets a waiting line with nothing
// left to give and is refused, not answered as done.
test('nothing goes back before the phone has paid, and all of it afterwards', () => {
  const { val: billId } = sell(1);
  const refund = (hashKey: string) =>
    boss.post('vx-rofa-salesbill-refound', { billId, hashKey, securityCode: demoSecurityCode });
  expect(refund('a').msg).toContain('还没有付款');
  payByScan(boss.ask, billId);
  expect(came()).toBe(100);
  expect([refund('b').code, came()]).toEqual([0, 0]);
});
