import { beforeAll, expect, test, vi } from 'vitest';
import { type Counted, post, total } from '../../../server/core/records/ledger';
import { insert } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillType } from '../BillType';
import { PayMode, PayType } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ordersOf } from '../testOrders';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';

const { balancePay, storedGiftPay } = BillCustomPayModelType;
const OF_CUSTOMER = ['balance', 'stored', 'gift', 'score'] as const satisfies Counted[];

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;
let funded = 0;

vi.spyOn(AppAlert, 'alert').mockReturnValue();

function account(name: string) {
  const item = store.accounts.items.find((one) => one.account.name === name);
  if (!item) throw new Error(`No account ${name}`);
  return item;
}

function openPage() {
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  return page.refresh();
}

/** One step back, and on again. */
async function leaveAndReturn(change?: () => unknown) {
  page.close();
  await change?.();
  await openPage();
}

/** As on the page, where a touch of an empty field comes first. */
const type = (name: string, amount: number) => () => {
  const item = account(name);
  if (!item.value) page.tapAmount(item);
  page.setAmount(item, amount);
};
const tap = (name: string) => () => page.moveTo(account(name));
const tapStored = (type: BillCustomPayModelType) => () => {
  const model = page.customPayModels.find((one) => one.type === type);
  if (!model) throw new Error(`No stored money ${type}`);
  page.fillStoredMoney(model);
};

/** What a cashier does while somebody pays a shirt for 80.00, and what he sets by it. */
type Deeds = Record<string, { sets?: string; run: () => unknown }>;

const COMMON: Deeds = {
  再加一件: { sets: 'goods', run: () => leaveAndReturn(() => store.addDetailItem(shirt)) },
  返回再来: { run: () => leaveAndReturn() },
  抹零: { sets: 'change', run: () => page.changeFavorMoney('2') },
  '现金 20': { sets: 'cash', run: type('现金', 20) },
  '现金 200': { sets: 'cash', run: type('现金', 200) },
  '微信 30': { sets: 'WeChat', run: type('微信', 30) },
  银行卡: { sets: 'the rest', run: tap('银行卡') },
};

const WITH_DEBT: Deeds = {
  ...COMMON,
  还款: { sets: 'debt', run: () => store.buyer.repayDebt(true) },
};

const WITH_MONEY: Deeds = {
  ...COMMON,
  支付宝: { sets: 'the rest', run: tap('支付宝') },
  储值支付: { sets: 'purse', run: tapStored(balancePay) },
  赠送金支付: { sets: 'gift money', run: tapStored(storedGiftPay) },
  积分: { sets: 'points', run: () => switchScoreDeduction(store, true) },
  优惠券: {
    sets: 'coupon',
    async run() {
      store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
      await store.promotions.settle();
    },
  },
  团购券: {
    sets: 'voucher',
    run() {
      const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: '8802' }).rows;
      page.setPlatformCoupons([{ coupon, useCount: 1 }]);
    },
  },
};

/** Where more is typed than is due, a tap on another way to pay takes all of it: both say who pays. */
const TAKE_ALL = ['银行卡', '支付宝'];
const isAboutOneThing = (order: string[]) =>
  order.includes('现金 200') && order.some((name) => TAKE_ALL.includes(name));

async function begin(funds: Partial<Record<(typeof OF_CUSTOMER)[number], number>>) {
  page?.close();
  funded += 1;
  const flows = OF_CUSTOMER.map((what) => {
    return { what, a: customer.id, num: minus(funds[what] ?? 0, total(what, customer.id)) };
  });
  post(-funded, store.date, flows);
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  await openPage();
}

/** What the page says about the payment. */
const shown = () => ({
  due: store.totalMoney,
  repaid: store.buyer.repaidMoney,
  paid: store.payTexts,
  open: page.payingStore.owe,
});

/** Of two that set the same thing, the later one holds. */
function inForce(order: string[], deeds: Deeds) {
  const last = new Map(order.map((name) => [deeds[name].sets, name]));
  last.delete(undefined);
  return [...last.values()].sort().join();
}

beforeAll(async () => {
  store = await openTestShop();
  await stores.commonStore.loadScoreGenerateRules();
  removeAll('activity');
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 80 });
  const { val } = ask('vx-mdm-saveCustomer', { userName: '先后都一样' });
  customer = { id: val, name: '先后都一样' };
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const voucher = { code: '8802', title: '代金券', dealMarketPrice: 10, count: 10_000 };
  insert('grouponCoupon', voucher, session);
  const off = { title: '减15', shopIds: [-1], execDto: { execType: 5, execNum: 15 } };
  const { id: coupId } = insert('coupon', { ...off, spuRange: 1 }, session);
  insert('custCoupon', { custId: val, coupId, effectiveDate: '2020-01-01' }, session);
  await setParameters({
    sales_discount_mode: '3',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
    stored_pay_first: '0',
  });
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
    payMode: PayMode.SeparatePay,
    giftPayMode: PayType.CustomAmount,
    storeValuePayMode: PayType.CustomAmount,
  });
});

test.each<[string, Parameters<typeof begin>[0], Deeds]>([
  ['a debt', { balance: -40 }, WITH_DEBT],
  ['money and points with the shop', { stored: 30, gift: 10, score: 1000 }, WITH_MONEY],
])('for a customer with %s, the order of taps changes no sum', async (_what, funds, deeds) => {
  const bills = new Map<string, { order: string[]; bill: ReturnType<typeof shown> }>();
  const orders = [1, 2, 3].flatMap((num) => ordersOf(Object.keys(deeds), num));
  for (const order of orders.filter((one) => !isAboutOneThing(one))) {
    await begin(funds);
    for (const name of order) await deeds[name].run();
    const bill = shown();
    const key = inForce(order, deeds);
    const first = bills.get(key) ?? { order, bill };
    bills.set(key, first);
    expect(bill, `${order.join(', ')} / ${first.order.join(', ')}`).toEqual(first.bill);
  }
});
