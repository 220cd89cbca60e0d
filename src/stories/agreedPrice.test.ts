// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { addFlows, total } from '../../server/core/records/ledger';
import { insert } from '../../server/core/records/record';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { switchScoreDeduction } from '../bill/paying/points/deductScore';
import { PayMode, PayType } from '../bill/StoredPayRules';
import type { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { ask, openTestShop, removeAll, setParameters } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { minus } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { OrderDeliveryStore } from '../orders/OrderDeliveryStore';

/**
 * Spied on without a replacement, so calls are just recorded; the test ends by checking that
 * nothing was asked.
 */
const asked = vi.spyOn(AppAlert, 'alert');
const NAME = 'Anna';
const VOUCHER = { code: '8804', title: '代金券', dealMarketPrice: 20, count: 99 };
let goods: GoodsItem[];

/**
 * Read at each call, because the ids are those of the shop that beforeAll opens.
 */
function session() {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
}

beforeAll(async () => {
  await openTestShop();
  // Activities and cashback rules are taken out, so that no promotion beside those of a case
  // shifts the sums.
  removeAll('activity');
  removeAll('cashBackRule');
  await stores.commonStore.loadScoreGenerateRules();
  insert('grouponCoupon', VOUCHER, session());
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 2 });
  const scoreDeductionLimit = { limit: 1, rate: 10 };
  await setParameters({
    sales_discount_mode: '3',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
    sale_bill_score_config: JSON.stringify({ scoreDeductionLimit }),
  });
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
    payMode: PayMode.SeparatePay,
    giftPayMode: PayType.CustomAmount,
    storeValuePayMode: PayType.CustomAmount,
  });
});

/**
 * One situation at the till: who buys, what they have with the shop, and the steps around the
 * payment page. before runs when the coat is on the bill but no page exists yet, beside when the
 * page is open.
 */
interface Case {
  isStranger?: boolean;
  has?: Partial<Record<'stored' | 'gift' | 'score' | 'balance', number>>;
  isPurseFirst?: boolean;
  /** So much of it pays beside what is typed, as the page has said from the beginning. */
  paysBeside?: number;
  isOrdered?: boolean;
  /** What happens before the payment. */
  before?: (store: SaleEditorStore, id: number) => unknown;
  /** What is chosen on its page. */
  beside?: (store: SaleEditorStore, page: BillPayingScreenStore) => unknown;
}

const CASES: Record<string, Case> = {
  'a stranger': { isStranger: true },
  'who has nothing': {},
  'who has money with the shop': { has: { stored: 500 } },
  'who has a little there': { has: { stored: 5 } },
  'whose money pays first': { has: { stored: 500 }, isPurseFirst: true },
  'whose little pays first': { has: { stored: 5 }, isPurseFirst: true, paysBeside: 5 },
  'who has gifts, too': { has: { stored: 500, gift: 50 } },
  'who pays an old debt, too': {
    has: { balance: -40 },
    beside: (store) => store.buyer.repayDebt(true),
  },
  'who pays with points': {
    has: { score: 10_000 },
    beside: (store) => switchScoreDeduction(store, true),
  },
  'who has a voucher': {
    beside(_store, page) {
      const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: VOUCHER.code }).rows;
      page.setPlatformCoupons([{ coupon, useCount: 1 }]);
    },
  },
  'who has a coupon': {
    async before(store, custId) {
      const plan = { execDto: { execType: 2, execNum: 15 }, spuRange: 1, shopIds: [-1] };
      const { id: coupId } = insert('coupon', plan, session());
      insert('custCoupon', { custId, coupId, effectiveDate: '2020-01-01' }, session());
      // The customer was chosen before the coupon existed and is chosen again, so that the coupon
      // can be found. It takes 15 off: 399 becomes 384.
      await store.buyer.choose({ id: custId, name: NAME });
      await store.promotions.readCoupons();
      store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
      await store.promotions.calculate();
      expect(store.totalMoney).toBe(384);
    },
  },
  'who brings something back for it': { before: (store) => store.addDetailItem(goods[1], -1) },
  'who has ordered it': { isOrdered: true },
};

/** Where the price is typed: one after the other, and the first of two gets 100. */
const WAYS = [['现金'], ['微信', '现金'], ['现金', '微信'], ['purse'], ['purse', '现金']];

function openPage(store: SaleEditorStore, type: BillType = BillType.SALE) {
  const page = new BillPayingScreenStore({ store, type }, () => true);
  return page.refresh().then(() => page);
}

/** Opens the payment of a coat for 399. */
async function open({ isStranger, has = {}, isPurseFirst, before, isOrdered }: Case) {
  // Each case begins with its own setting, an emptied store and, but for the stranger, a customer
  // saved for it.
  await setParameters({ stored_pay_first: isPurseFirst ? '1' : '0' });
  const { saleEditorStore: store } = stores;
  store.reset();
  runInAction(() => {
    store.isOrder = Boolean(isOrdered);
  });
  const id = isStranger ? 0 : ask('vx-mdm-saveCustomer', { userName: NAME }).val;
  // Money is booked in the ledger before the customer is chosen, so that the choice already finds
  // it.
  for (const [what, num] of Object.entries(has))
    addFlows(id, store.date, [{ what: what as 'stored', a: id, num }]);
  if (id) await store.buyer.choose({ id, name: NAME });
  await store.addDetailItem(GoodsItem.copy(goods[0], { price1: 399 }));
  await before?.(store, id);
  const page = await openPage(store);
  if (!isOrdered) return { store, page, id };
  // An order is first saved with 100 as deposit, then fetched: the page returned is that of the
  // delivery, not the one that took the deposit.
  page.setAmount(store.accounts.items[0], 100);
  const ordered = await page.onPayingConfirm();
  runInAction(() => {
    store.isOrder = false;
  });
  const delivery = new OrderDeliveryStore(Number(ordered?.data.val));
  await delivery.openOrder();
  delivery.delivery.counts.fillAll();
  return { store: delivery, page: await openPage(delivery, BillType.ORDER), id };
}

/** Each digit counts as it comes. */
function typeInto(page: BillPayingScreenStore, name: string, money: number) {
  // A name without an account, as purse is meant to be, leads to the stored money. Typing 389 sets
  // 3, then 38, then 389, and whatever the page works out for 3 must not linger.
  const item = page.bill.accounts.items.find(({ account }) => account.name === name);
  const [purse] = page.customPayModels;
  if (item && !item.value) page.tapAmount(item);
  const text = String(money);
  for (let end = 1; end <= text.length; end += 1) {
    const typed = Number(text.slice(0, end));
    if (item) page.setAmount(item, typed);
    else page.payStored(purse, typed);
  }
}

/**
 * Ways that begin with the purse need 500 in it. Three cases have that and run all five ways, the
 * other ten run three: 45 tests.
 */
const cases = Object.entries(CASES).flatMap(([who, one]) =>
  WAYS.filter(([first]) => first !== 'purse' || one.has?.stored === 500).map(
    (ways) => [who, ways.join(', '), one, ways] as const,
  ),
);

test.each(cases)(
  '%s, %s: "ten less will do" brings what was typed, and nothing else',
  async (_who, _ways, one, ways) => {
    const { store, page, id } = await open(one);
    await one.beside?.(store, page);
    const accounts = store.accounts.items.map(({ account }) => account);
    // Paying lowers what a customer has, so the signs of purse and gifts are turned: in every row
    // a rise means that something was paid.
    const books = () => [
      ...accounts.map((account) => [account.name, total('account', account.id)] as const),
      ['purse', -total('stored', id)] as const,
      ['gifts', -total('gift', id)] as const,
    ];
    // Taken after open, so the deposit of an order and the money a customer started with don't
    // count as paid now.
    const before = new Map(books());
    const { has, paysBeside = 0 } = one;
    // Ten less than what is to pay. With 399 due that is 389; a balance of -40 adds the debt and
    // makes 429; a purse that pays 5 beside leaves 384 to type. With two ways 389 splits into 100
    // and 289.
    const price = minus(page.payingStore.dueMoney, has?.balance ?? 0, paysBeside, 10);
    const amounts = ways.length > 1 ? [100, minus(price, 100)] : [price];
    for (const [index, way] of ways.entries()) typeInto(page, way, amounts[index]);
    // Read before confirming. With points it is 11: the money falls by ten and the points' share
    // by one, so the price falls by both.
    const off = page.restToWipe;

    // Opening an ordered case has confirmed a page already; what was asked there doesn't count.
    asked.mockClear();
    const paid = await page.onPayingConfirm(true);
    page.close();
    // Differences of zero are dropped below, so an account that moved without being named fails
    // the comparison, as does one that should have moved and didn't.
    const came = books().map(([way, money]) => [way, minus(money, before.get(way) ?? 0)] as const);
    expect(Object.fromEntries(came.filter(([, money]) => money))).toEqual({
      ...(paysBeside && { purse: paysBeside }),
      ...Object.fromEntries(ways.map((way, index) => [way, amounts[index]])),
    });
    expect(total('balance', id)).toBe(0);
    // Of a lower price points pay less.
    expect(off).toBe(has?.score ? 11 : 10);
    expect(paid?.data).toMatchObject({ favorMoney: off });
    expect(asked.mock.calls).toEqual([]);
  },
);
