import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { annotate, find, insert, records } from '../../../server/core/records/record';
import { payByScan } from '../../../server/demo/payByScan';
import { demoSecurityCode } from '../../../server/demo/seedUnit';
import type { Sku } from '../../../server/stock/openGoods';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { accountApi } from '../../finance/accountApi';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillRecordType } from '../BillRecordType';
import { BillType } from '../BillType';
import type { BillFullRecord } from '../details/BillFullRecord';
import { BillDetailsFooterOptions } from '../details/billOptions';
import { SaleBillDetailsStore } from '../details/SaleBillDetailsStore';
import { roundAmount } from '../editor/roundAmount';
import { BillHistoryStore } from '../history/BillHistoryStore';
import { ask, openTestShop, setParameters, stopElsewhere } from '../testShop';
import { agreeToLateReturn } from './lateReturn';
import { RefundSvc } from './RefundSvc';
import { refundAnew } from './refundAnew';
import { refundKey } from './refundKey';
import { SalesBillRefundInfoStore } from './SalesBillRefundInfoStore';
import { SalesBillRefundSomeStore } from './SalesBillRefundSomeStore';
import { submitRefund } from './submitRefund';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let key = 0;
let sku: Sku;
let customer: number;

beforeAll(async () => {
  await openTestShop();
  [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  customer = ask('vx-mdm-saveCustomer', { userName: '退货', mobile: '13800880088' }).val;
});

const accountOf = (name: string) =>
  stores.accountsStore.availableAccounts.find((account) => account.name === name)?.id;
const way = (typeId: number, money: number, name = '现金', tallyType = 1) => ({
  typeId,
  accountId: accountOf(name),
  money,
  payFlag: 1,
  tallyType,
});
const load = (id: number): BillFullRecord => ask('vx-rofa-getBillFull', { id, isPend: 0 });
const balanceOf = (name: string) =>
  ask('vx-fin-acct-list-by-tenantReal', { id: accountOf(name) }).rows[0].balMoney;

function sell(
  nums: number[],
  payways: object[],
  compId = 0,
  more: { main?: object; [part: string]: unknown } = {},
) {
  key += 1;
  const { tenantSpuId, colorId, sizeId } = sku;
  const details = nums.map((num) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: 100,
    realPrice: 100,
    money: num * 100,
  }));
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  const { shopId } = stores.commonStore;
  const main = { hashKey: `sold ${key}`, shopId, compId, totalMoney, ...more.main };
  const fin = { balance: 0 };
  return ask('vx-rofa-saveBill', { isPend: 0, details, payways, fin, ...more, main }).val;
}

test('“select all” brings back all that hasn’t come back yet, and nothing when it is tapped again', () => {
  const record = load(sell([3, 0.5], [way(1, 350)]));
  const [line, cloth] = record.details ?? [];
  Object.assign(line, { returnNum: 1 });
  const store = new SalesBillRefundSomeStore(record);
  store.toggleAll();
  expect([...store.refundNums.values()]).toEqual([2, 0.5]);
  store.toggleAll();
  expect(store.totalNum).toBe(0);
  store.ticked.toggle(line);
  store.ticked.toggle(cloth);
  expect([...store.refundNums.values()]).toEqual([1, 0.5]);
});

test('a whole sale goes back as it was paid, less the change', async () => {
  const before = balanceOf('现金');
  const id = sell([1, 1], [way(1, 220)]);
  expect(balanceOf('现金')).toBe(before + 200);
  const store = new SalesBillRefundInfoStore(load(id));
  expect(store).toMatchObject({ returnToOriginal: true, actualRefundMoney: 200 });
  expect(await submitRefund(store)).toBe(true);
  expect(balanceOf('现金')).toBe(before);
  expect(load(id).canRefund).toBe(false);
});

test('what comes back of a paid sale lowers what its customer owes for others, unless he wants the money', async () => {
  const debtor = ask('vx-mdm-saveCustomer', { userName: '欠着别的' }).val;
  const { tenantSpuId, colorId, sizeId } = sku;
  const details = [100, 33.33].map((price) => {
    return { tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price };
  });
  const main = { totalMoney: 133.33 };
  const id = sell([], [way(1, 133.33)], debtor, { details, main });
  sell([3], [], debtor, { fin: { balance: -300 } });
  const cash = balanceOf('现金');
  const store = new SalesBillRefundInfoStore(load(id));
  await store.loadStoredGiftDeductionRule();
  const rows = store.visibleGroups.flatMap(({ items }) => items);
  const filled = rows.filter(({ account, value }) => account && value);
  expect(filled.map(({ title, value }) => [title, value])).toEqual([['抵扣欠款', '133.33']]);
  expect(store.waysBackTexts).toEqual(['抵扣欠款 ¥133.33']);
  expect(await submitRefund(store)).toBe(true);
  const owed = plus(total('balance', debtor), total('stored', debtor));
  expect([owed, balanceOf('现金')]).toEqual([-166.67, cash]);
});

test('who had paid a part of what comes back has that again, where he owes nothing else', async () => {
  const customer = ask('vx-mdm-saveCustomer', { userName: '付了一部分' }).val;
  const id = sell([1], [way(1, 40)], customer, { fin: { balance: -60 } });
  const cash = balanceOf('现金');
  const store = new SalesBillRefundInfoStore(load(id));
  await store.loadStoredGiftDeductionRule();
  expect(await submitRefund(store)).toBe(true);
  const owed = plus(total('balance', customer), total('stored', customer));
  expect([owed, balanceOf('现金')]).toEqual([0, cash - 40]);
});

test('of goods that a voucher had paid in part the page says what it doesn’t give back', () => {
  const coupon = insert('grouponCoupon', { code: '7702', dealMarketPrice: 100, count: 1 }, boss);
  const coupons = [{ coupon, useCount: 1 }];
  const id = sell([3], [way(1, 200)], 0, { billGroupon: { deductionMoney: 100, coupons } });
  const record = load(id);
  const [line] = record.details ?? [];
  const after = (num: number) => {
    const { totalMoney, voucherMoney } = new SalesBillRefundInfoStore(
      record,
      new Map([[line.id, num]]),
    );
    return [totalMoney, voucherMoney];
  };
  expect([after(2), after(3)]).toEqual([
    [133.33, 66.67],
    [200, 0],
  ]);
});

test('the page of a sale that a voucher paid says why it can’t be edited', async () => {
  const coupon = insert('grouponCoupon', { code: '7703', dealMarketPrice: 100, count: 1 }, boss);
  const billGroupon = { deductionMoney: 100, coupons: [{ coupon, useCount: 1 }] };
  const page = new SaleBillDetailsStore(sell([3], [way(1, 200)], 0, { billGroupon }));
  await page.load();
  expect(page.footerOptions).not.toContain(BillDetailsFooterOptions.EDIT);
  expect(page.editObstacle).toBe('团购券付款的单据不能修改');
});

test('the page of a sale that no phone has paid yet says how its customer pays otherwise', async () => {
  const accountId = stores.accountsStore.onlinePayAccount?.id ?? 0;
  const phone = { typeId: 16384, accountId, money: 300, payFlag: 0, tallyType: 2 };
  const id = sell([3], [phone]);
  const page = new SaleBillDetailsStore(id);
  await page.load();
  expect(page.editObstacle).toBe(t('cancelToPayOtherwise'));
  payByScan(ask, id);
  await page.load();
  expect(page.editObstacle).toBe(t('notEditedOnline'));
});

test('what a phone didn’t pay and the customer has brought in cash since isn’t asked for again', async () => {
  const debtor = ask('vx-mdm-saveCustomer', { userName: '后来付现金' }).val;
  const accountId = stores.accountsStore.onlinePayAccount?.id ?? 0;
  const phone = { typeId: 16384, accountId, money: 200, payFlag: 0, tallyType: 2 };
  const page = new SaleBillDetailsStore(sell([3], [way(1, 100), phone], debtor));
  const look = async () => {
    await page.load();
    return [page.footerOptions.includes(BillDetailsFooterOptions.PAY), page.editObstacle];
  };
  expect(await look()).toEqual([true, t('cancelToPayOtherwise')]);
  const main = { srcType: BillRecordType.CollectionBill };
  sell([], [way(1, 200)], debtor, { main, fin: { balance: 200 } });
  expect(await look()).toEqual([false, t('notEditedSinceSettled')]);
});

test.each<[string, () => object[], number, number, string[]]>([
  ['cash', () => [way(1, 200)], 0, 0, ['退还现金 ¥200.00']],
  ['WeChat', () => [way(256, 200, '微信')], 200, 100, ['退还微信 ¥200.00']],
  [
    'both',
    () => [way(1, 50), way(256, 150, '微信')],
    150,
    100,
    ['退还现金 ¥50.00', '退还微信 ¥150.00'],
  ],
])(
  'what came in %s and goes back is named by account, and so is what the shop has to send itself',
  async (_how, ways, whole, one, back) => {
    const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
    const toast = vi.spyOn(Toast, 'success').mockReturnValue();
    const record = load(sell([1, 1], ways()));
    const store = new SalesBillRefundInfoStore(record);
    const [{ id = 0 } = {}] = record.details ?? [];
    const part = new SalesBillRefundInfoStore(record, new Map([[id, 1]]));
    if (one) part.onAccountTapped(String(accountOf('微信')));
    expect([store.moneyToSend, part.moneyToSend]).toEqual([whole, one]);
    expect(store.waysBackTexts).toEqual(back);
    await submitRefund(store);
    const told = [...back, `请自己转给顾客 ¥${whole}.00`].join('\n');
    expect(alert.mock.calls).toEqual(whole ? [['退款成功', told]] : []);
    expect(toast.mock.calls).toEqual(whole ? [] : [[`退款成功\n${back}`]]);
    alert.mockRestore();
    toast.mockRestore();
  },
);

test('who paid a part with stored money gets no more cash back than he gave, and the page says so first and last', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const store = new SalesBillRefundInfoStore(
    load(sell([2], [way(1, 7), purse(STORED, 193)], richCustomer())),
  );
  const back = ['退还现金 ¥7.00', '退还储值支付 ¥193.00'];
  expect(store.waysBackTexts).toEqual(back);
  const before = balanceOf('现金');
  await submitRefund(store);
  expect(minus(before, balanceOf('现金'))).toBe(7);
  expect(alert.mock.calls).toEqual([['退款成功', back.join('\n')]]);
  alert.mockRestore();
});

test('a return says so in the list, and so does a sale once all of its goods came back', async () => {
  const id = sell([1, 1], [way(1, 200)]);
  const list = new BillHistoryStore(BillType.SALE);
  const tagsOf = async (billId: number) => {
    await list.reload();
    const row = list.dataSource.find((one) => one.key === String(billId));
    return row?.footerTags.map(({ content }) => t(content));
  };
  for (const tags of [[], ['已全部退换']]) {
    const [{ id: lineId = 0 } = {}] = (load(id).details ?? []).filter((one) => !one.returnNum);
    const store = new SalesBillRefundInfoStore(load(id), new Map([[lineId, 1]]));
    store.onAccountTapped(String(accountOf('现金')));
    await submitRefund(store);
    expect(await tagsOf(id)).toEqual(tags);
    const [refund] = ask('vx-rofa-sales-bill-list', { pageSize: 1 }).rows;
    expect(await tagsOf(refund.id)).toEqual(['退货单']);
  }
});

test('what comes back at its discount is a sum that adds up', async () => {
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 69, realPrice: 55.2, money: 55.2 };
  const id = sell([], [way(1, 55.2)], 0, { details: [line], main: { totalMoney: 55.2 } });
  await submitRefund(new SalesBillRefundInfoStore(load(id)));
  const [refund] = ask('vx-rofa-sales-bill-list', { pageSize: 1 }).rows;
  const store = new SaleBillDetailsStore(refund.id);
  await store.load();
  const { sumItems, favorItems, realPayItem } = store;
  expect([sumItems, favorItems, realPayItem].map((block) => block?.value)).toEqual([
    '-¥69.00',
    '¥13.80',
    '¥55.20',
  ]);
  // It lowers what goes back, so it isn't shown as something saved.
  expect(favorItems).toMatchObject({ hl: false, items: [{ title: '退货扣回的优惠', hl: false }] });
});

test('two lines of the same goods are chosen apart, and the rest can follow later', async () => {
  const id = sell([1, 3], [way(1, 400)]);
  const some = new SalesBillRefundSomeStore(load(id));
  const [, second] = some.validDetails;
  some.refundNumChange(second, 2);
  expect(some).toMatchObject({ totalNum: 2, isSelectedAll: false });
  const store = new SalesBillRefundInfoStore(some.billItem, some.refundNums);
  expect(store).toMatchObject({ totalMoney: 200, enableReturnToOriginal: false });
  store.onAccountTapped(String(accountOf('现金')));
  await submitRefund(store);
  expect(load(id).details?.map(({ returnNum }) => returnNum)).toEqual([0, 2]);
  expect(new SalesBillRefundInfoStore(load(id)).totalMoney).toBe(200);
});

test('where less goes back for a piece than its bill says, the page knows why', () => {
  const givesLess = (favorMoney: number) => {
    const main = { favorMoney, totalMoney: 400 - favorMoney };
    const id = sell([1, 3], [way(1, 400 - favorMoney)], 0, { main });
    return new SalesBillRefundSomeStore(load(id)).givesLess;
  };
  expect([givesLess(0), givesLess(7)]).toEqual([false, true]);
});

test('the page takes back the cash for what was paid of the goods, not for their debt', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '赊账返现' }).val;
  const id = sell([8], [way(1, 400)], compId, { giveBilledCash: 1 });
  const bill = load(id);
  const cash = bill.billedCash?.giftsMoney as number;
  const taken: unknown[] = [];
  for (const num of [4, 5, 8]) {
    const chosen = new Map([[bill.details?.[0].id as number, num]]);
    const store = new SalesBillRefundInfoStore(bill, chosen);
    await store.loadStoredGiftDeductionRule();
    const rows = store.visibleGroups.flatMap(({ items }) => items);
    taken.push(rows.find(({ key: name }) => name === 'deleteBilledCash')?.title);
  }
  const title = (money: number) => t('takeBackCash', { money: moneyText(money) });
  expect(taken).toEqual([undefined, title(cash / 4), title(cash)]);
});

const pieces = (num: number, money: number, style = sku) => {
  const { tenantSpuId, colorId, sizeId } = style;
  return { tenantSpuId, colorId, sizeId, num, price: 500, realPrice: 500, money };
};

/** Three pieces for 32.95 and one of another style for 4.99, which the shop rounds to 37.95. */
test.each([
  ['one by one', [[1], [1], [1, 1]]],
  ['the other style between them', [[1], [0, 1], [2]]],
  ['the dear ones first', [[2], [1], [0, 1]]],
])(
  'without cents what comes back can be paid in coins, and all of it was paid: %s',
  async (...row) => {
    const [, portions] = row;
    await setParameters({ sales_roundoff_mode: '4' });
    const skus: Sku[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 }).rows;
    const other = skus.find(({ tenantSpuId }) => tenantSpuId !== sku.tenantSpuId) ?? sku;
    const line = (num: number, realPrice: number, style: Sku) => ({
      ...pieces(num, times(num, realPrice), style),
      price: realPrice,
      realPrice,
    });
    const details = [line(3, 10.99, sku), line(1, 4.99, other)];
    const id = sell([], [way(1, 37.95)], 0, { details, main: { totalMoney: 37.95 } });
    const paidOut: number[] = [];
    for (const nums of portions) {
      const bill = load(id);
      const chosen = new Map(nums.map((num, index) => [bill.details?.[index].id as number, num]));
      const store = new SalesBillRefundInfoStore(bill, chosen);
      paidOut.push(store.actualRefundMoney);
      expect(store.givesTooLittle).toBe(false);
      expect(await submitRefund(store)).toBe(true);
    }
    await setParameters({ sales_roundoff_mode: '0' });
    expect(paidOut.map((money) => minus(money, roundAmount(money, 4, 2)))).toEqual([0, 0, 0]);
    expect(plus(0, ...paidOut)).toBe(37.95);
  },
);

const BUY_2_GET_1 = { actType: 15, execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } };
const TWENTY_OFF = {
  actType: 8,
  ruleType: 3,
  execVal: { execType: 21, execOther: [{ num: 1, value: 8 }] },
};

test.each([
  ['the free piece', BUY_2_GET_1, 558, [0, 1], '留下的2件按原活动应付¥558.00，现在只算¥422.47'],
  ['a paid one', BUY_2_GET_1, 558, [1, 0], '留下的2件按原活动应付¥458.00，现在只算¥346.76'],
  ['one of each', BUY_2_GET_1, 558, [1, 1], '留下的1件按原活动应付¥279.00，现在只算¥211.23'],
  ['all of them', BUY_2_GET_1, 558, [2, 1], undefined],
  ['one that was cheaper by itself', TWENTY_OFF, 589.6, [0, 1], undefined],
  ['all but one of many', TWENTY_OFF, 1259.2, [4, 1], undefined, 5],
])('the page says what offers leave with the goods that stay: %s', async (...row) => {
  const [, offer, totalMoney, nums, note, sold = 2] = row;
  const { id: actId } = insert('activity', { ...offer, flag: 1, spuRange: 1, shopIds: '-1' }, boss);
  const skus: Sku[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 }).rows;
  const other = skus.find(({ tenantSpuId }) => tenantSpuId !== sku.tenantSpuId);
  const line = (num: number, price: number, style?: Sku) => ({
    ...pieces(num, times(num, price), style),
    price,
    realPrice: price,
  });
  const more = { details: [line(sold, 279), line(1, 179, other)], actIds: [actId] };
  const bill = load(sell([], [way(1, totalMoney)], 0, { ...more, main: { totalMoney } }));
  annotate('activity', actId, { flag: 0 }, boss);
  const chosen = new Map(nums.map((num, index) => [bill.details?.[index].id as number, num]));
  const store = new SalesBillRefundInfoStore(bill, chosen);
  await store.loadStoredGiftDeductionRule();
  expect(store.keptNote).toBe(note);
});

test('who brings all goods back piece by piece keeps no cash, though nothing was asked at first', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '分次退货' }).val;
  const more = { details: [pieces(2, 1000)], main: { totalMoney: 1000 }, giveBilledCash: 1 };
  const id = sell([], [way(1, 500)], compId, more);
  const purse = () => ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  const held = [purse().giftBalance];
  for (const _piece of [1, 2]) {
    const bill = load(id);
    const chosen = new Map([[bill.details?.[0].id as number, 1]]);
    expect(await submitRefund(new SalesBillRefundInfoStore(bill, chosen))).toBe(true);
    held.push(purse().giftBalance);
  }
  expect(held).toEqual([held[0], held[0], 0]);
  expect(held[0]).toBeGreaterThan(0);
});

test('the page names the cash that goes, also where an offer made some of the goods cheaper', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '优惠返现' }).val;
  const skus: Sku[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 }).rows;
  const other = skus.find(({ tenantSpuId }) => tenantSpuId !== sku.tenantSpuId);
  const own = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const offer = { execDto: { execType: 2, execNum: 300 }, spuRange: 3 };
  const coupon = { ...offer, spuList: [{ spuId: other?.tenantSpuId }] };
  const { id: coupId } = insert('coupon', coupon, own);
  const held = { custId: compId, coupId, flag: 1, effectiveDate: '2020-01-01' };
  const { id: mineId } = insert('custCoupon', held, own);
  const details = [pieces(1, 500), pieces(1, 500, other)];
  const more = { details, couponKeys: [{ coupId, mineId }], giveBilledCash: 1 };
  const id = sell([], [way(1, 700)], compId, { ...more, main: { totalMoney: 700 } });
  const bill = load(id);
  const chosen = new Map([[bill.details?.[0].id as number, 1]]);
  const store = new SalesBillRefundInfoStore(bill, chosen);
  await store.loadStoredGiftDeductionRule();
  const row = store.visibleGroups
    .flatMap(({ items }) => items)
    .find((one) => one.key === 'deleteBilledCash');
  await submitRefund(store);
  const went = minus(bill.billedCash?.giftsMoney ?? 0, load(id).billedCash?.giftsMoney ?? 0);
  expect([bill.details?.[0].moneyForReturn, row?.title]).toEqual([
    500,
    t('takeBackCash', { money: moneyText(went) }),
  ]);
});

/** Confirms a refund as its page does: whoever is refused has the sale before him as it is now. */
function refundPage(store: SalesBillRefundInfoStore) {
  return () =>
    asSeen(
      () => submitRefund(store),
      async () => {
        const { now, parts } = await refundAnew(store);
        store = now;
        return parts;
      },
    );
}

test('a piece that another device took back isn’t paid again before somebody has looked', async () => {
  const id = sell([3], [way(1, 300)]);
  const bill = load(id);
  const one = new Map([[bill.details?.[0].id as number, 1]]);
  const [first, second] = [1, 2].map(() => refundPage(new SalesBillRefundInfoStore(bill, one)));
  const cash = balanceOf('现金');
  expect(await first()).toBe(true);
  await expect(second()).rejects.toThrow(/退货数量：.* 0 → 1。/);
  expect(balanceOf('现金')).toBe(cash - 100);
  // It is another piece.
  expect(await second()).toBe(true);
  expect(balanceOf('现金')).toBe(cash - 200);
});

test.each<[string, { price?: number; money?: number; payways?: object[] }, RegExp]>([
  ['to another price', { price: 150, money: 150 }, /¥100.*→ ¥150/],
  ['into a debt', { payways: [] }, /最新内容/],
])('a sale that somebody changed %s goes back as it is now', async (_how, change, message) => {
  const id = sell([1], [way(1, 100)], customer);
  const refund = refundPage(new SalesBillRefundInfoStore(load(id)));
  const { main, details = [] } = load(id);
  const { price = 100, payways = [way(1, price)] } = change;
  const [line] = details;
  ask('vx-rofa-saveBill', {
    isPend: 0,
    payways,
    fin: { balance: 0 },
    main: { ...main, totalMoney: price },
    details: [{ ...line, price, realPrice: price, money: price }],
  });
  const cash = balanceOf('现金');
  await expect(refund()).rejects.toThrow(message);
  expect(balanceOf('现金')).toBe(cash);
  expect(await refund()).toBe(true);
  expect(balanceOf('现金')).toBe(cash - (payways.length ? price : 0));
});

test('what a customer never paid leaves his debt', async () => {
  const id = sell([1], [way(1, 60)], customer);
  const store = new SalesBillRefundInfoStore(load(id));
  expect(store.actualRefundMoney).toBe(60);
  await submitRefund(store);
  const party = { traderKind: 2, traderId: customer };
  expect(ask('vx-acct-get-balanceAndScore', party).balance).toBe(0);
});

test('a sale of which only a fee was paid comes back whole the way it was paid', async () => {
  const before = balanceOf('现金');
  const { tenantSpuId, colorId, sizeId } = sku;
  const free = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 0, money: 0 };
  const main = { otherCost: 20, totalMoney: 20 };
  const id = sell([], [way(1, 20)], 0, { details: [free], main });
  const store = new SalesBillRefundInfoStore(load(id));
  expect(store).toMatchObject({ returnToOriginal: true, actualRefundMoney: 0 });
  expect(await submitRefund(store)).toBe(true);
  expect(balanceOf('现金')).toBe(before + 20);
});

test('goods whose debt a later bill settled bring back all that they cost, not only what was paid first', async () => {
  const id = sell([1], [way(1, 60)], customer);
  const fin = { balance: 0, verifyBillIds: String(id), verifyMoney: -40 };
  sell([1], [way(1, 140)], customer, { fin, main: { totalMoney: 140 } });
  const before = balanceOf('现金');
  const store = new SalesBillRefundInfoStore(load(id));
  expect(store).toMatchObject({ enableReturnToOriginal: false, payableMoney: 100 });
  store.onAccountTapped(String(accountOf('现金')));
  await submitRefund(store);
  expect(balanceOf('现金')).toBe(before - 100);
});

test('cents of what goes back stand in their field with two digits', () => {
  const store = new SalesBillRefundInfoStore(
    load(sell([1], [way(1, 60.5), way(4, 39.5, '银行卡')])),
  );
  store.onToggle('refundMethod', 'returnToAccounts');
  const values = store.visibleGroups.flatMap(({ items }) => items.map(({ value }) => value));
  expect(values).toEqual(expect.arrayContaining(['60.50', '39.50']));
});

const STORED = 16;
const GIFT = 33554432;
const purse = (typeId: number, money: number) => ({ typeId, money, payFlag: 1, tallyType: 1 });

/** A customer with 500 that he paid in, and 500 on top of it. */
function richCustomer() {
  key += 1;
  const compId = ask('vx-mdm-saveCustomer', { userName: `储值${key}` }).val;
  const { shopId } = stores.commonStore;
  const main = { hashKey: `purse ${key}`, shopId, compId, rechargeMoney: 500, giftsMoney: 500 };
  ask('vx-mdm-payForRechargeMoney', { main, details: [], payways: [way(1, 500)], fin: {} });
  return compId;
}

const proposed = (store: SalesBillRefundInfoStore) =>
  Object.fromEntries(
    store.visibleGroups
      .filter(({ key: name }) => name === 'refundAccount')
      .flatMap(({ items }) => items.filter(({ value }) => value))
      .map(({ title, value }) => [title, Number(value)]),
  );

test.each<[string, boolean, number, Record<string, number>, Record<string, number>]>([
  ['a piece, its share', true, 1, { 现金: 40, 储值赠送金: 60 }, { 银行卡: 40, 储值赠送金: 60 }],
  ['all, all of it', true, 2, { 现金: 80, 储值赠送金: 120 }, { 银行卡: 80, 储值赠送金: 120 }],
  ['one purse takes both', false, 1, { 现金: 40, 储值支付: 60 }, { 银行卡: 40, 储值支付: 60 }],
])('gift money stays gift money, wherever the rest goes: of %s', async (...row) => {
  const [, isApart, num, first, tapped] = row;
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: isApart ? 2 : 0 });
  const bill = load(sell([2], [way(1, 80), purse(GIFT, 120)], richCustomer()));
  const nums = new Map([[bill.details?.[0].id as number, num]]);
  const store = new SalesBillRefundInfoStore(bill, nums);
  await store.loadStoredGiftDeductionRule();
  if (store.returnToOriginal) store.onToggle('refundMethod', 'returnToAccounts');
  expect(proposed(store)).toEqual(first);
  store.onAccountTapped(String(accountOf('银行卡')));
  expect(proposed(store)).toEqual(tapped);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  expect(await submitRefund(store)).toBe(true);
  expect(alert).toHaveBeenCalledWith(
    '退款成功',
    expect.stringMatching(`请自己转给顾客 ¥${tapped.银行卡}.00$`),
  );
  alert.mockRestore();
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 0 });
});

test.each([
  ['储值赠送金', '', '储值赠送金', { 现金: 80, 储值赠送金: 120 }],
  ['现金', '', '现金', { 现金: 80, 储值赠送金: 120 }],
  ['现金', '', '银行卡', { 银行卡: 80, 储值赠送金: 120 }],
  ['储值赠送金', '', '银行卡', { 银行卡: 80 }],
  ['现金', '50', '银行卡', { 现金: 50, 银行卡: 30, 储值赠送金: 120 }],
])(
  'gift money keeps its amount beside other money: %s “%s”, then a tap on %s',
  async (typedOn, text, tapped, expected) => {
    ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 2 });
    const store = new SalesBillRefundInfoStore(
      load(sell([2], [way(1, 80), purse(GIFT, 120)], richCustomer())),
    );
    await store.loadStoredGiftDeductionRule();
    store.onToggle('refundMethod', 'returnToAccounts');
    const rows = store.visibleGroups.flatMap(({ items }) => items);
    const keyOf = (title: string) => rows.find((row) => row.title === title)?.key ?? '';
    store.typeAmount(keyOf(typedOn), Number(text));
    store.tapAmount(keyOf(tapped));
    expect(proposed(store)).toEqual(expected);
    ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 0 });
  },
);

test('what came from one purse goes back to both that the shop has since', async () => {
  const compId = richCustomer();
  const id = sell([6], [purse(STORED, 600)], compId);
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 2 });
  const store = new SalesBillRefundInfoStore(load(id));
  expect(store.returnToOriginal).toBe(true);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  onTestFinished(() => alert.mockRestore());
  expect(await submitRefund(store)).toBe(true);
  expect(alert.mock.lastCall?.[1]?.split('\n')).toHaveLength(2);
  const party = { traderKind: 2, traderId: compId };
  const had = { balance: 500, giftBalance: 500 };
  expect(ask('vx-acct-get-balanceAndScore', party)).toMatchObject(had);
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 0 });
});

test('a sale that settled an older debt with stored money brings back its own part only', async () => {
  // In one purse with his debts, his money would have paid the first sale at once.
  await setParameters({ rofa_enable_verification: '1' });
  onTestFinished(() => setParameters({ rofa_enable_verification: '0' }));
  const compId = richCustomer();
  const debt = sell([1], [], compId);
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -100 };
  const id = sell([1], [purse(STORED, 200)], compId, { fin, main: { totalMoney: 200 } });
  const store = new SalesBillRefundInfoStore(load(id));
  await store.loadStoredGiftDeductionRule();
  expect(store).toMatchObject({ returnToOriginal: false, actualRefundMoney: 100 });
  expect(await submitRefund(store)).toBe(true);
});

const wechatAnd = (money: number) => [way(1, 100 - money), way(256, money, '微信')];

test.each<[string, () => object[], (store: SalesBillRefundInfoStore) => void, number]>([
  ['all of it, on its way back', () => [way(1, 100)], () => undefined, 100],
  ['a part, on its way back', () => wechatAnd(40), () => undefined, 60],
  [
    'what was typed there',
    () => wechatAnd(40),
    (store) => {
      store.onToggle('refundMethod', 'returnToAccounts');
      store.typeAmount(String(accountOf('现金')), 70);
      store.typeAmount(String(accountOf('微信')), 30);
    },
    70,
  ],
])(
  'an account that is stopped beside a refund gives nothing back, and its money waits: %s',
  async (_what, payways, enter, waiting) => {
    const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
    onTestFinished(() => told.mockRestore());
    const id = sell([1], payways());
    const [cash, card] = ['现金', '银行卡'].map((name) => Number(accountOf(name)));
    const store = new SalesBillRefundInfoStore(load(id));
    onTestFinished(store.accounts.watchStopped());
    enter(store);
    const before = balanceOf('微信');
    await stopElsewhere(cash);
    const note = `“现金”已停用，请将 ¥${waiting}.00 改到其他账户`;
    expect(told.mock.calls.map(([, message]) => message)).toEqual([expect.stringContaining(note)]);
    await expect(submitRefund(store)).rejects.toThrow(note);
    // Whoever comes back to the sale hears the same.
    expect(new SalesBillRefundInfoStore(load(id)).refusal()).toContain('“现金”已停用');

    store.onAccountTapped(String(card));
    expect(await submitRefund(store)).toBe(true);
    const [refund] = ask('vx-rofa-sales-bill-list', { relBillId: id }).rows;
    const onCard = load(refund.id).payways?.find(({ accountId }) => accountId === card);
    expect([onCard?.money, balanceOf('微信') - before]).toEqual([-waiting, waiting - 100]);
  },
);

test('of what a stopped account would have given back, less can be given elsewhere once that is meant', async () => {
  const store = new SalesBillRefundInfoStore(load(sell([1], [way(1, 100)])));
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
  onTestFinished(() => alert.mockRestore());
  onTestFinished(store.accounts.watchStopped());
  await stopElsewhere(Number(accountOf('现金')));
  store.typeAmount(String(accountOf('银行卡')), 80);
  expect(await submitRefund(store)).toBe(true);
  expect(alert.mock.lastCall?.join()).toContain('¥80.00');
});

test('who is told of no accounts gives money back on its way nevertheless', async () => {
  const id = sell([1], [way(1, 100)]);
  const store = new SalesBillRefundInfoStore(load(id));
  onTestFinished(store.accounts.watchStopped());
  const none = { code: 0, data: { rows: [] } } as never;
  const list = vi.spyOn(accountApi, 'getAccountsList').mockResolvedValue(none);
  onTestFinished(async () => {
    list.mockRestore();
    await stores.accountsStore.refresh();
  });
  await stores.accountsStore.refresh();
  for (const page of [store, new SalesBillRefundInfoStore(load(id))]) {
    expect([page.returnToOriginal, page.refusal()]).toEqual([true, undefined]);
  }
  expect(await submitRefund(store)).toBe(true);
});

test('a refund without an answer is repeated as it was sent, though its account is stopped since', async () => {
  const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  onTestFinished(() => told.mockRestore());
  const id = sell([1], [way(1, 100)]);
  const store = new SalesBillRefundInfoStore(load(id));
  onTestFinished(store.accounts.watchStopped());
  const { save } = RefundSvc;
  const lost = vi.spyOn(RefundSvc, 'save').mockImplementationOnce(async (form) => {
    await save(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  onTestFinished(() => lost.mockRestore());
  await expect(submitRefund(store)).rejects.toThrow('可能已经保存');
  await stopElsewhere(Number(accountOf('现金')));
  expect(await submitRefund(store)).toBe(true);
  expect(told).not.toHaveBeenCalled();
  expect(ask('vx-rofa-sales-bill-list', { relBillId: id }).rows).toHaveLength(1);
});

test('online goes no more than came there, also of what a stopped account would have given back', async () => {
  const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  onTestFinished(() => told.mockRestore());
  const id = payByScan(ask, sell([2], [way(16384, 50, '扫码收款', 2), way(1, 150)]));
  const store = new SalesBillRefundInfoStore(load(id));
  onTestFinished(store.accounts.watchStopped());
  store.setText('security', demoSecurityCode);
  await stopElsewhere(Number(accountOf('现金')));
  store.onAccountTapped(String(accountOf('扫码收款')));
  expect(store.actualRefundMoney).toBe(50);
  expect(store.stoppedNote).toContain('¥150.00');
  store.onAccountTapped(String(accountOf('银行卡')));
  expect([store.actualRefundMoney, store.refusal()]).toEqual([200, undefined]);
});

test('what nobody typed gives way to a typed amount, and a typed one stays', () => {
  const [cash, card, wechat] = ['现金', '银行卡', '微信'].map((name) => String(accountOf(name)));
  const store = new SalesBillRefundInfoStore(
    load(sell([1], [way(256, 60, '微信'), way(64, 40, '银行卡')])),
  );
  const amounts = () => {
    const rows = store.visibleGroups.flatMap(({ items }) => items);
    return [cash, card, wechat].map((key) => Number(rows.find((row) => row.key === key)?.value));
  };
  store.onToggle('refundMethod', 'returnToAccounts');
  expect(amounts()).toEqual([0, 40, 60]);
  for (const [key, text, expected] of [
    [cash, '7', [7, 33, 60]],
    [cash, '70', [70, 0, 30]],
    [cash, '', [0, 40, 60]],
    [cash, '100', [100, 0, 0]],
    [card, '5', [100, 5, 0]],
    [cash, '50', [50, 5, 45]],
  ] as const) {
    store.typeAmount(key, Number(text));
    expect(amounts(), `${text} typed`).toEqual(expected);
  }
});

test('taps on empty amounts there and back leave a typed amount beside what went another way', () => {
  const [cash, card] = ['现金', '银行卡'].map((name) => String(accountOf(name)));
  const store = new SalesBillRefundInfoStore(
    load(sell([1], [way(256, 60, '微信'), way(64, 40, '银行卡')])),
  );
  store.onToggle('refundMethod', 'returnToAccounts');
  for (const key of [cash, card]) store.tapAmount(key);
  expect(proposed(store)).toEqual({ 银行卡: 100 });
  store.typeAmount(card, 5);
  expect(proposed(store)).toEqual({ 微信: 60, 银行卡: 5 });
});

test('a tap on an empty amount brings all that goes back; what is typed there leaves the rest where it was', () => {
  const [cash, card] = ['现金', '银行卡'].map((name) => String(accountOf(name)));
  const bill = load(sell([2], [way(1, 200)]));
  const store = new SalesBillRefundInfoStore(bill, new Map([[bill.details?.[0].id as number, 1]]));
  const amounts = () => {
    const rows = store.visibleGroups.flatMap(({ items }) => items);
    return [cash, card].map((key) => Number(rows.find((row) => row.key === key)?.value));
  };
  store.tapAmount(card);
  expect(amounts()).toEqual([0, 100]);
  store.typeAmount(card, 3);
  store.typeAmount(card, 30);
  expect(amounts()).toEqual([70, 30]);
  store.typeAmount(card, 0);
  store.tapAmount(card);
  store.onAccountTapped(cash);
  store.typeAmount(card, 40);
  expect(amounts()).toEqual([60, 40]);
  // Back where it was, a smaller amount leaves nothing where the tap had brought it.
  store.typeAmount(card, 0);
  store.typeAmount(cash, 30);
  store.tapAmount(card);
  store.tapAmount(cash);
  store.typeAmount(cash, 25);
  expect(amounts()).toEqual([25, 0]);
});

test('online no more is offered than is left there, and only with the security code', () => {
  const id = payByScan(ask, sell([2], [way(16384, 50, '扫码收款', 2), way(1, 150)]));
  const store = new SalesBillRefundInfoStore(
    load(id),
    new Map([[load(id).details?.[0].id as number, 1]]),
  );
  const online = String(accountOf('扫码收款'));
  store.onAccountTapped(online);
  expect(store.actualRefundMoney).toBe(50);
  expect(store.checkAmount(online, 60)).toBeTruthy();
  expect([3.45, 3.456].map((amount) => store.checkAmount(online, amount))).toEqual([
    undefined,
    t('numberInputDecimalLimit', { maxDecimalLength: 2 }),
  ]);
  store.typeAmount(online, 60);
  expect(store.actualRefundMoney).toBe(50);
  store.typeAmount(online, 40);
  expect(store.actualRefundMoney).toBe(40);
  expect(store.refusal()).toBeTruthy();
  store.setText('security', demoSecurityCode);
  expect(store.refusal()).toBeUndefined();
});

test('with all the goods the coupons go back that the sale gave, and come again with it', async () => {
  const id = sell([2], [way(1, 200)], customer);
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const own = { custId: customer, givenBillId: id, execDto: { execType: 5, execNum: 50 } };
  const { id: coupon } = insert('custCoupon', own, session);
  annotate('sale', id, { terms: { coupons: { isGiven: true } }, settledAs: '' }, session);
  const state = () => find('custCoupon', coupon, session)?.flag;
  const bill = load(id);
  const row = (store: SalesBillRefundInfoStore) =>
    store.visibleGroups
      .flatMap(({ items }) => items)
      .find(({ key: name }) => name === 'deleteGrantCoupons');
  const one = new Map([[bill.details?.[0].id as number, 1]]);
  expect(row(new SalesBillRefundInfoStore(bill, one))?.value).toBe(false);
  await submitRefund(new SalesBillRefundInfoStore(bill));
  expect(state()).toBe(-1);
  const [refund] = records('sale', { relBillId: id }, session);
  ask('vx-rofa-cancellationBill', { id: refund.id });
  expect(state()).toBe(1);
});

test('after a lost answer another amount is neither refunded again nor said to be', async () => {
  const toast = vi.spyOn(Toast, 'success').mockReturnValue();
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _text, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
  const id = sell([1], [way(1, 100)]);
  const store = new SalesBillRefundInfoStore(load(id));
  const { save } = RefundSvc;
  const lost = vi.spyOn(RefundSvc, 'save').mockImplementationOnce(async (form) => {
    await save(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(submitRefund(store)).rejects.toThrow();
  store.onToggle('refundMethod', 'returnToAccounts');
  store.typeAmount(String(accountOf('现金')), 90);
  expect(await submitRefund(store)).toBe(true);
  expect(alert.mock.lastCall?.join()).toContain('已保存');
  expect(toast).not.toHaveBeenCalled();
  expect(load(id).details?.[0].returnNum).toBe(1);
  lost.mockRestore();
  toast.mockRestore();
  alert.mockRestore();
});

test('who comes back to the sale after a lost answer learns of the refund', async () => {
  const id = sell([3], [way(1, 300)]);
  const bill = load(id);
  const one = new Map([[bill.details?.[0].id as number, 1]]);
  const refundOne = () => {
    const store = new SalesBillRefundInfoStore(load(id), one);
    store.onAccountTapped(String(accountOf('现金')));
    return submitRefund(store);
  };
  const { save } = RefundSvc;
  const lost = vi.spyOn(RefundSvc, 'save').mockImplementation(async (form) => {
    await save(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(refundOne()).rejects.toThrow();
  lost.mockRestore();
  await expect(refundKey(bill.main).checkFormer()).rejects.toThrow(/¥100.*已保存/s);
  expect(load(id).details?.[0].returnNum).toBe(1);
  // He knows now, so that another piece is another refund.
  expect(await refundOne()).toBe(true);
  expect(load(id).details?.[0].returnNum).toBe(2);
});

const main = { id: 1, flag: 1, srcType: 1, compId: 5, returnFlag: 0, totalMoney: 100 };
const details = [{ id: 1, num: 1, returnNum: 0 }];
const online = { tallyType: 2, payFlag: 0, money: 5 };

test.each<[string, { main?: object; [part: string]: unknown }, string, string]>([
  [
    'in force',
    {},
    'share copy invalid modifyRecord printTag previewBill expressShipping',
    'refund exchange print edit',
  ],
  [
    'whose debt was settled with another one',
    { main: { verifiedBy: 2 } },
    'share copy invalid modifyRecord printTag previewBill expressShipping',
    'refund exchange print',
  ],
  [
    'whose goods were all deleted',
    { details: [{ id: 1, num: 1, shopSpuFlag: -1 }] },
    'share invalid modifyRecord previewBill expressShipping',
    'refund print edit',
  ],
  ['void', { main: { flag: -1 } }, 'copy modifyRecord printTag previewBill expressShipping', ''],
  ['paid in advance', { main: { srcType: 5 } }, '', 'refund print'],
  ['of the online mall', { main: { srcType: 10 } }, 'share', 'refund print'],
  ['with a times card', { main: { hasTimesCardDeduction: 1 } }, 'invalid', 'refund print'],
  [
    'a return',
    { main: { srcType: 9 }, canRefund: false },
    'share copy invalid modifyRecord printTag previewBill expressShipping',
    'print',
  ],
  [
    'not paid online',
    { payways: [online], details: [], main: { compId: 0 }, canRefund: false },
    'share copy invalid modifyRecord previewBill',
    'pay print',
  ],
  [
    'that a phone has paid for older ones',
    { payways: [{ ...online, payFlag: 1 }], details: [], main: { compId: 0 }, canRefund: false },
    'share copy invalid modifyRecord previewBill',
    'refund print',
  ],
  [
    'whose online money went back',
    { payways: [{ ...online, payFlag: 2 }] },
    'share copy invalid modifyRecord printTag previewBill expressShipping',
    'refund exchange print',
  ],
])('a bill %s offers what can be done with it', (_kind, parts, menu, footer) => {
  const store = new SaleBillDetailsStore(1);
  const bill = { details, canRefund: true, ...parts, main: { ...main, ...parts.main } };
  store.setBillItem(bill as BillFullRecord);
  expect(store.navOptions.join(' ')).toBe(menu);
  expect(store.footerOptions.filter((option) => option !== 'ticket').join(' ')).toBe(footer);
});

test.each([
  ['2', '已超过7天的退货期限，不能退货'],
  ['1', '已超过7天的退货期限，是否继续？'],
])(
  'what was sold too long ago is told of before goods are chosen: level %s',
  async (level, words) => {
    const limit = { sales_backmat_expiredays: '7', sales_back_expiredays_level: level };
    await setParameters(limit);
    const daysAgo = (days: number) => DateUtl.dateStr(new Date(Date.now() - days * 86_400_000));
    const soldOn = (days: number) =>
      load(sell([1], [way(1, 100)], 0, { main: { proDate: daysAgo(days) } }));
    await agreeToLateReturn(soldOn(7).main);
    const late = soldOn(8);
    const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
      buttons?.at(-1)?.onPress?.();
    });
    const told = await agreeToLateReturn(late.main).catch((error) => error.message);
    expect(told ?? alert.mock.lastCall?.[1]).toBe(words);
    alert.mockReset();
    if (level === '1') {
      const store = new SalesBillRefundInfoStore(late);
      store.onAccountTapped(String(accountOf('现金')));
      expect(await submitRefund(store)).toBe(true);
      expect(alert).not.toHaveBeenCalled();
    }
    await setParameters({ sales_backmat_expiredays: '0' });
  },
);
