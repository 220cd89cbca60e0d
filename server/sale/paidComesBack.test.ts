import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { divide, minus, round, times } from '../../src/core/numbers/DecimalMath';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText, find, insert } from '../core/records/record';
import { demoSecurityCode } from '../demo/seedUnit';
import { POINTS_GOODS } from '../points/points';
import { sumOf } from '../standing/stories/holdings';
import {
  COUPON_MONEY,
  HERE,
  openStoryShop,
  SCORE_FOR_ONE,
  SESSION,
  type StoryShop,
} from '../standing/stories/storyShop';
import { closeTestShop } from '../testShop';

const SAVE = 'vx-rofa-saveBill';
const VOUCHER_MONEY = 50;

let shop: StoryShop;
/** A shirt in another size, and other goods. */
let shirt: Form;
let otherSize: Form;
let trousers: Form;
let compId: number;
let voucher: Form;

beforeAll(() => {
  shop = openStoryShop(demoSecurityCode);
  const all: Form[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 0 }).rows;
  shirt = shop.skus[0];
  otherSize = all.find(
    ({ id, tenantSpuId }) => id !== shirt.id && tenantSpuId === shirt.tenantSpuId,
  ) as Form;
  trousers = shop.skus[1];
});
afterAll(closeTestShop);

const ask = (method: string, form: Form): Form => shop.tills[HERE].ask(method, form);

const way = (typeId: number, money: number) => ({ typeId, money, payFlag: 1, tallyType: 1 });
const cash = (money: number) => (money ? [{ ...way(1, money), accountId: shop.cashIn(HERE) }] : []);

const pieces = ({ tenantSpuId, colorId, sizeId }: Form, num: number, realPrice = 100): Form => ({
  tenantSpuId,
  colorId,
  sizeId,
  num,
  price: 100,
  realPrice,
  money: round(times(num, realPrice), 2),
});

/** Saves a sale whose rest is paid in cash, or given back so. */
function save(details: Form[], { main, payways = [], off = 0, ...more }: Form = {}): number {
  const byVoucher = more.billGroupon?.deductionMoney ?? 0;
  const totalMoney = minus(sumOf(details, 'money'), off);
  const rest = minus(totalMoney, byVoucher, sumOf(payways, 'money'));
  const head = { hashKey: randomUUID(), shopId: HERE, proDate: dateText(), compId, totalMoney };
  return ask(SAVE, {
    isPend: 0,
    fin: {},
    ...more,
    main: { ...head, ...main },
    details,
    payways: [...payways, ...cash(rest)],
  }).val;
}

/** What goods bring that come back on a bill of their own. */
const backFor = (sku: Form, num: number): Form =>
  pieces(sku, -num, ask('vx-config-loadReturnPrice', { ...pieces(sku, -num), compId }).val);

function takeBack(sale: number, num: number) {
  const { main, details, waysBack } = ask('vx-rofa-getBillFull', { id: sale });
  const [line] = details;
  const left = minus(line.num, line.returnNum);
  const back = pieces(line, -num, divide(line.moneyForReturn, left));
  let open = -back.money;
  const payways = waysBack.flatMap(({ vxCaption: _caption, ...one }: Form) => {
    const money = Math.min(open, one.money);
    open = minus(open, money);
    return money ? { ...one, money: -money } : [];
  });
  ask(SAVE, {
    main: {
      hashKey: randomUUID(),
      shopId: HERE,
      proDate: dateText(),
      compId: main.compId,
      srcType: BillRecordType.SaleReturnBill,
      relBillId: sale,
      totalMoney: back.money,
    },
    details: [{ ...back, relBillDetId: line.id }],
    payways,
    returnUsedCoupons: left === num,
    fin: {},
  });
}

const cancel = (id: number) => ask('vx-rofa-cancellationBill', { id });

/** What paid two shirts of 100, beside cash. */
const PAID: Record<string, () => Form> = {
  cash: () => ({}),
  'stored money': () => ({ payways: [way(BillCustomPayModelType.balancePay, 150)] }),
  points: () => ({
    off: 20,
    main: { usedScore: 20 * SCORE_FOR_ONE },
    specials: [{ matId: 0, matCode: POINTS_GOODS, num: -1, price: 20, money: -20 }],
  }),
  'a voucher': () => ({
    billGroupon: { deductionMoney: VOUCHER_MONEY, coupons: [{ coupon: voucher, useCount: 1 }] },
  }),
  'a coupon': () => {
    const { usableCoups } = ask('vx-rofa-salesbill-usableCoups', { main: { compId }, details: [] });
    const [{ coupId, mineId }] = usableCoups;
    return { off: COUPON_MONEY, couponKeys: [{ coupId, mineId }] };
  },
};

/** All ways on which both come back. */
const WAYS: Record<string, (sale: number) => void> = {
  'on the page of the sale': (sale) => takeBack(sale, 2),
  'one by one on its page': (sale) => {
    takeBack(sale, 1);
    takeBack(sale, 1);
  },
  'on a new bill': () => save([backFor(shirt, 2)]),
  'one by one on new bills': () => {
    save([backFor(shirt, 1)]);
    save([backFor(shirt, 1)]);
  },
  'on its page, then on a new bill': (sale) => {
    takeBack(sale, 1);
    save([backFor(shirt, 1)]);
  },
  'on a new bill, then on its page': (sale) => {
    save([backFor(shirt, 1)]);
    takeBack(sale, 1);
  },
  'for other goods, which come back': () => {
    save([pieces(trousers, 2), backFor(shirt, 2)]);
    save([backFor(trousers, 2)]);
  },
  'for another size at the same price, which comes back': () => {
    const back = backFor(shirt, 2);
    save([pieces(otherSize, 2, back.realPrice), back]);
    save([backFor(otherSize, 2)]);
  },
  'by cancelling the sale': cancel,
  'by cancelling the sale after a return that was cancelled, too': (sale) => {
    cancel(save([backFor(shirt, 2)]));
    cancel(sale);
  },
};

function holdings() {
  const { balance, giftBalance, score } = ask('vx-acct-get-balanceAndScore', {
    traderKind: 2,
    traderId: compId,
  });
  const { usableCoups } = ask('vx-rofa-salesbill-usableCoups', { main: { compId }, details: [] });
  return {
    // Stored money may come back in cash.
    money: minus(balance, total('account', shop.cashIn(HERE))),
    giftBalance,
    score,
    coupons: usableCoups.length,
    vouchers: find('grouponCoupon', voucher.id, SESSION)?.count,
  };
}

/** A customer with stored money, points, a coupon and a voucher. */
function openPurse() {
  compId = ask('vx-mdm-saveCustomer', { userName: '老顾客' }).val;
  const code = `V${compId}`;
  voucher = insert('grouponCoupon', { code, dealMarketPrice: VOUCHER_MONEY, count: 1 }, SESSION);
  ask('vx-mdm-payForRechargeMoney', {
    main: { hashKey: randomUUID(), shopId: HERE, compId, rechargeMoney: 500, giftsMoney: 0 },
    payways: cash(500),
    details: [],
    fin: {},
  });
  // Brings him a coupon and points.
  save([pieces(shop.skus[2], 5)], { giveCoupons: 1 });
}

const CASES = Object.keys(PAID).flatMap((by) => Object.keys(WAYS).map((how) => [by, how]));

const NAMES_SALE = /团购券支付，请打开该单据退货/;

test('a voucher isn’t paid out by a higher price, neither in money nor in other goods', () => {
  openPurse();
  const before = holdings();
  const sale = save([pieces(shirt, 1)], PAID['a voucher']());
  expect(() => save([pieces(shirt, -1)])).toThrow(NAMES_SALE);
  // Nor beside one that was paid in cash.
  const other = save([pieces(shirt, 1)]);
  expect(() => save([pieces(shirt, -1), pieces(shirt, -1)])).toThrow(NAMES_SALE);
  cancel(other);
  // They could be brought back for money.
  expect(() => save([pieces(trousers, 1), pieces(shirt, -1)])).toThrow(NAMES_SALE);
  const back = save([pieces(shirt, -1, 50)]);
  const { main, details } = ask('vx-rofa-getBillFull', { id: back });
  const dearer = details.map((line: Form) => ({ ...line, realPrice: 100, money: -100 }));
  expect(() => save(dearer, { main: { id: back, ver: main.ver } })).toThrow(NAMES_SALE);
  expect(holdings()).toEqual(before);
  expect(ask('vx-rofa-getBillFull', { id: sale }).main.returnFlag).toBe(2);
});

test('a voucher comes back once other goods come for those that it paid, at their own price', () => {
  openPurse();
  const before = holdings();
  save([pieces(shirt, 2)], PAID['a voucher']());
  save([pieces(trousers, 2), backFor(shirt, 2)]);
  expect(holdings()).toMatchObject({ money: minus(before.money, 200), vouchers: 1 });
});

test.each([
  ['a voucher', VOUCHER_MONEY],
  ['points', 20],
])('%s that paid all of some goods pays another size of them, too', (by, price) => {
  openPurse();
  const before = holdings();
  save([pieces(shirt, 1, price)], PAID[by]());
  const paid = holdings();
  expect(paid.money).toBe(before.money);
  save([backFor(shirt, 1), pieces(otherSize, 1, 0)]);
  expect(holdings()).toEqual(paid);
  save([backFor(otherSize, 1)]);
  expect(holdings()).toEqual(before);
});

test('each piece of an exchange that points have paid, too, brings its share of them back', () => {
  openPurse();
  save([pieces(shirt, 2)]);
  save([pieces(trousers, 4), backFor(shirt, 2)], PAID.points());
  const { score } = holdings();
  const [back, brought] = [backFor(trousers, 1), 95];
  expect(back.money).toBe(-brought);
  save([back]);
  expect(holdings().score).toBe(score + 5 * SCORE_FOR_ONE - brought);
});

test('a voucher comes back with pieces that bring the average of what all had cost', () => {
  openPurse();
  const before = holdings();
  save([pieces(shirt, 5)], PAID['a voucher']());
  save([pieces(shirt, 2)]);
  save([backFor(shirt, 7)]);
  const { money, ...others } = holdings();
  expect({ ...others, money: round(money, 0) }).toEqual(before);
});

test('who bought with a voucher without his name has it back on the page of the sale', () => {
  openPurse();
  const customer = compId;
  // Of these only he has any.
  const all: Form[] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 0 }).rows;
  const place = all.findLastIndex((sku, at) => sku.tenantSpuId === all[at - 1]?.tenantSpuId);
  const [otherRare, rare] = all.slice(place - 1);
  const before = holdings();
  const withoutName = { main: { compId: 0 } };
  const sale = save([pieces(rare, 1)], { ...PAID['a voucher'](), ...withoutName });
  for (const name of [0, customer]) {
    const main = { compId: name };
    expect(() => save([pieces(rare, -1)], { main })).toThrow(NAMES_SALE);
    expect(() => save([pieces(rare, -1, 50)], { main })).toThrow(NAMES_SALE);
    expect(() => save([pieces(trousers, 1), pieces(rare, -1)], { main })).toThrow(NAMES_SALE);
  }
  // Another size costs him what he had paid beside it. With other goods his voucher comes back, and nobody knows whose it is.
  const size = save([pieces(otherRare, 1, 50), pieces(rare, -1, 50)], withoutName);
  cancel(size);
  const forOthers = [pieces(trousers, 1), pieces(rare, -1, 50)];
  expect(() => save(forOthers, withoutName)).toThrow(NAMES_SALE);
  // Somebody else has paid for his in cash.
  save([pieces(rare, 1)], withoutName);
  save([pieces(rare, -1)], withoutName);
  takeBack(sale, 1);
  expect(holdings()).toEqual(before);
});

test('what a pass has paid brings what it had cost there', () => {
  openPurse();
  const [service]: Form[] = ask('vx-dres-spu-list', { servFlag: 1 }).rows;
  const details = [{ timesCardId: shop.pass, price: 100, num: 1, money: 100 }];
  const main = {
    hashKey: randomUUID(),
    shopId: HERE,
    compId,
    proDate: dateText(),
    totalMoney: 100,
  };
  const { val: id } = ask('vx-rofa-timesCardRecharge-saveBill', {
    main,
    details,
    payways: cash(100),
    fin: {},
  });
  const { val: use } = ask('vx-rofa-timesCard-use', { id, useTimes: 1 });
  const [line] = ask('vx-rofa-getBillFull', { id: use }).details;
  expect(line.tenantSpuId).toBe(service.id);
  expect(backFor(line, 1).realPrice).toBe(33.33);
});

test.each(CASES)('%s comes back as it was with goods that come %s', (by, how) => {
  openPurse();
  const before = holdings();
  const sale = save([pieces(shirt, 2)], PAID[by]());
  WAYS[how](sale);
  expect(holdings()).toEqual(before);
});
