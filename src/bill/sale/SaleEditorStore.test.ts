import dayjs from 'dayjs';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/records/ledger';
import { insert, update } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import { AppAlert } from '../../components/popup/AppAlert';
import type { Activity } from '../../core/Activity';
import { ActivitySvc } from '../../core/ActivitySvc';
import { CommonSvc } from '../../core/CommonSvc';
import { ParameterOwner } from '../../core/parameters/parameters';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { customerMoney } from '../../customer/customerMoney';
import { CustomerQuery } from '../../db/CustomerQuery';
import { DbSyncCore } from '../../db/DbSyncCore';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { CHANGED_MEANWHILE } from '../../net/changedMeanwhile';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillType } from '../BillType';
import type { BillFullMain } from '../details/BillFullRecord';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import { BillDetailItem } from '../editor/BillDetailItem';
import { BillModel } from '../editor/BillModel';
import type { LoadedBill } from '../editor/LoadedBill';
import { StaffItem } from '../editor/StaffItem';
import { saveWithConsent } from '../paying/settle/saveWithConsent';
import { BillPendingStore } from '../pending/BillPendingStore';
import type { PendingBill } from '../pending/PendingBillSvc';
import { RoundMode } from '../RoundMode';
import { PayMode, PayMoneyRoundMode, PayPriority, PayType } from '../StoredPayRules';
import { PRICE_HAS_CHANGED } from '../saveRefusals';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import { SaleEditorStore } from './SaleEditorStore';
import { billDiscount } from './screen/billDiscount';
import { lineMarks } from './screen/lineMarks';

let store: SaleEditorStore;
/** 100.00 and 80.00 a piece, with stock. */
let shirt: GoodsItem;
let trousers: GoodsItem;
let customer: BillCustomer;

const cash = () =>
  stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0)?.id ?? 0;

/** What the server has booked so far. */
function books() {
  const stock = ({ spuID, colorID, sizeID }: GoodsItem) =>
    total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
  const { id } = customer;
  return {
    shirts: stock(shirt),
    trousers: stock(trousers),
    cash: total('account', cash()),
    balance: total('balance', id),
    stored: total('stored', id),
    gift: total('gift', id),
    score: total('score', id),
  };
}

type Books = ReturnType<typeof books>;

/** What changed; what stayed isn't named. */
function changes(before: Books) {
  const after = Object.entries(books()) as [keyof Books, number][];
  const changed = after.map(([name, num]) => [name, Math.round((num - before[name]) * 100) / 100]);
  return Object.fromEntries(changed.filter(([, num]) => num));
}

beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  const stocked = goods.filter(
    ({ special, spuID, colorID, sizeID }) =>
      !special && total('stock', stores.commonStore.shopId, spuID, colorID, sizeID) > 3,
  );
  shirt = GoodsItem.copy(stocked[0], { price1: 100 });
  const other = stocked.find(({ spuID }) => spuID !== shirt.spuID) as GoodsItem;
  trousers = GoodsItem.copy(other, { price1: 80 });
  for (const { spuID, price1 } of [shirt, trousers]) {
    update('dres_style', spuID, { stdprice1: price1, priceBySku: 0 }, session());
  }
  await DbSyncSvc.execTasks(['dres_style'], true);
  // The newest ones have orders and coupons of their own.
  const buyer = (await CustomerQuery.getCustomerItems())[9];
  customer = { id: buyer.id, name: buyer.userName };
});

beforeEach(async () => {
  await setParameters({
    // Nobody has a discount of his own.
    sales_discount_mode: '3',
    sales_roundoff_mode: String(RoundMode.None),
    sales_detail_roundoff_mode: String(RoundMode.None),
    price_scale: '2',
    rofa_sales_auto_favor_config: '',
    stored_pay_first: '0',
    sales_use_lastsaleprice: '0',
    rofa_return_price_mode: '0',
  });
  runInAction(() => {
    store.isOrder = false;
  });
  store.reset();
});

test('a bill that is open before the price types are there gets the name of its own', async () => {
  stores.priceTypeStore.endSession();
  store.reset();
  expect(store.billPriceType.name).toBe('');
  await stores.priceTypeStore.getPriceItems();
  expect(store.billPriceType.name).toBe('零售价');
});

let endowments = 0;

/** Gives the customer so much stored money, gift money or points to spend. */
function endow(funds: Partial<Record<'stored' | 'gift' | 'score' | 'balance', number>>) {
  endowments += 1;
  const flows = Object.entries(funds) as [keyof typeof funds, number][];
  post(
    -endowments,
    store.date,
    flows.map(([what, num]) => ({ what, a: customer.id, num: num - total(what, customer.id) })),
  );
}

const payCash = (money: number) => store.accounts.setAmount(store.accounts.items[0].account, money);

/** Does what the paying screen does when it opens. */
/** A shirt that the customer takes along without paying it. */
async function buyOnCredit() {
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  await startPaying();
  store.payNothing();
  const { data } = await store.save();
  store.reset();
  return String(data.val);
}

async function startPaying() {
  store.setPayAccounts();
  store.wipeChangeOff();
  store.scorePayment.fit();
  await store.storedPayment.loadStoredGiftDeductionRule();
}

async function pay() {
  await startPaying();
  return store.save();
}

function session() {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
}

/** Puts a record on the server. */
function record(kind: Kind, fields: object) {
  return insert(kind, fields, session());
}

function startActivity(fields: object) {
  const dates = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
  return record('activity', { shopIds: '-1', ...dates, ...fields }).id;
}

const fullReduction = (num: number, value: number) => ({
  actType: 8,
  spuRange: 1,
  ruleType: 2,
  execVal: { execType: 22, execOther: [{ num, value }] },
});

const endActivity = (id: number) => ask('vx-act-disable', { id });

/** Gives the customer a coupon of 15.00. */
function giveCoupon() {
  const coupon = record('coupon', { execDto: { execType: 2, execNum: 15 }, spuRange: 1 });
  record('custCoupon', { custId: customer.id, coupId: coupon.id, effectiveDate: '2020-01-01' });
}

const chooseCoupons = () =>
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups?.slice() ?? [];
  });

/** Lets points pay what they can. */
const payWithScore = () => store.scorePayment.pay(store.scorePayment.optimalDeductionRule);

/** The bill as the history hands it to the editor. */
function load(id: number, isPend = 0) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  return bill;
}

interface Sale {
  name: string;
  prepare?(): unknown;
  make(): Promise<unknown>;
  due: number;
  booked: Partial<Books>;
}

const sales: Sale[] = [
  {
    name: 'a cash sale',
    async make() {
      await store.addDetailItem(shirt, 2);
      await pay();
    },
    due: 200,
    booked: { shirts: -2, cash: 200 },
  },
  {
    name: 'a sale on debt',
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      await startPaying();
      payCash(30);
      const result = store.billResult(await store.save());
      expect(result).toMatchObject({ payway: '现金 ¥30.00, 欠款 ¥70.00', balance: '-70' });
    },
    due: 100,
    booked: { shirts: -1, cash: 30, balance: -70, score: 100 },
  },
  {
    name: 'a return that pays the debt',
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(trousers, -1);
      await startPaying();
      payCash(10);
      await store.save();
    },
    due: 80,
    // He had no points for them: nobody knows that he has bought them.
    booked: { trousers: 1, cash: -10, balance: 70 },
  },
  {
    name: 'an exchange for something dearer',
    async make() {
      await store.addDetailItem(shirt);
      await store.addDetailItem(trousers, -1);
      await pay();
    },
    due: 20,
    booked: { shirts: -1, trousers: 1, cash: 20 },
  },
  {
    name: 'gift money, then principal, then cash',
    async prepare() {
      endow({ stored: 50, gift: 30 });
      await setParameters({ stored_pay_first: '1' });
      ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
        payMode: PayMode.SeparatePay,
        payPriority: PayPriority.Gift,
        giftPayMode: PayType.ByReceivableRatio,
        giftPayValue: 25.9,
        giftPayMoneyRoundMode: PayMoneyRoundMode.Floor,
        storeValuePayMode: PayType.CustomAmount,
      });
    },
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      await pay();
    },
    due: 100,
    booked: { shirts: -1, stored: -50, gift: -25, cash: 25, score: 75 },
  },
  {
    name: 'both kinds of stored money from one purse',
    async prepare() {
      endow({ stored: 50, gift: 70 });
      await setParameters({ stored_pay_first: '1' });
      ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.MergePay });
    },
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      await pay();
    },
    due: 100,
    booked: { shirts: -1, stored: -50, gift: -50, score: 50 },
  },
  {
    name: 'points, 100 for 1.00',
    prepare: () => endow({ stored: 0, gift: 0, score: 250 }),
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      await startPaying();
      payWithScore();
      await store.save();
    },
    due: 98,
    booked: { shirts: -1, cash: 98, score: 98 - 200 },
  },
  {
    name: 'a time-limited discount of 20%',
    prepare: () =>
      startActivity({
        actType: 9,
        spuRange: 3,
        spuList: [{ spuId: shirt.spuID, execVal: { execType: 1, execNum: 8 } }],
      }),
    async make() {
      await store.promotions.load('timeLimit');
      await store.addDetailItem(shirt, 2);
      expect(store.totalMoney).toBe(160);
      const { data } = await pay();
      const { timeLimitDiscountActId } = load(data.val).details[0];
      expect(store.promotions.acts.timeLimit.map(({ id }) => id)).toContain(timeLimitDiscountActId);
    },
    due: 160,
    booked: { shirts: -2, cash: 160 },
  },
  {
    name: 'every third piece free, beside a gift',
    async make() {
      const id = startActivity({
        actType: 15,
        spuRange: 1,
        execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 },
      });
      await store.promotions.load('buyXFreeY');
      await store.addDetailItem(shirt, 2);
      await store.addDetailItem(trousers);
      await store.addDetailItem(trousers, 1, true);
      await store.promotions.match();
      await pay();
      endActivity(id);
    },
    due: 200,
    booked: { shirts: -2, trousers: -2, cash: 200 },
  },
  {
    name: '15% off lines in whole units, where 0.10 is the smallest coin',
    prepare: () =>
      setParameters({ sales_detail_roundoff_mode: String(RoundMode.Floor), price_scale: '1' }),
    async make() {
      const execVal = { execType: 21, execOther: [{ num: 3, value: 8.5 }] };
      const id = startActivity({ actType: 8, spuRange: 1, ruleType: 3, execVal });
      await store.promotions.load('fullReduction');
      await store.addDetailItem(GoodsItem.copy(shirt, { price1: 99.9 }), 3);
      await store.promotions.match();
      await pay();
      endActivity(id);
    },
    due: 254,
    booked: { shirts: -3, cash: 254 },
  },
  {
    name: 'goods for a customer who paid less the last time, which the shop disregards',
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(GoodsItem.copy(shirt, { price1: 90 }));
      await pay();
      store.reset();
      await store.addDetailItem(shirt);
      await store.buyer.choose(customer);
      await pay();
    },
    due: 100,
    booked: { shirts: -2, cash: 190, score: 190 },
  },
  {
    name: '30.00 off from 150.00 on',
    prepare: () =>
      startActivity({
        actType: 8,
        spuRange: 1,
        ruleType: 2,
        execVal: { execType: 22, execOther: [{ num: 150, value: 30 }] },
      }),
    async make() {
      await store.promotions.load('fullReduction');
      await store.addDetailItem(shirt);
      await store.addDetailItem(trousers);
      await store.promotions.match();
      await pay();
    },
    due: 150,
    booked: { shirts: -1, trousers: -1, cash: 150 },
  },
  {
    name: 'the same activity, switched off for this bill',
    async make() {
      await store.promotions.load('fullReduction');
      await store.addDetailItem(shirt);
      await store.addDetailItem(trousers);
      await store.promotions.match();
      const [act] = store.promotions.matchActs;
      store.promotions.switch(act, false);
      const { data } = await pay();
      store.reset();
      await store.promotions.load('fullReduction');
      await store.loadEditor(load(data.val), 'edit');
    },
    due: 180,
    booked: { shirts: -1, trousers: -1, cash: 180 },
  },
  {
    name: 'a return in whole units of money',
    prepare: () => setParameters({ sales_roundoff_mode: String(RoundMode.Ceil) }),
    async make() {
      await store.addDetailItem(GoodsItem.copy(trousers, { price1: 79.1 }), -1);
      await pay();
    },
    due: 80,
    booked: { trousers: 1, cash: -80 },
  },
  {
    name: 'wiped-off change and a fee for alterations',
    prepare: () => setParameters({ rofa_sales_auto_favor_config: '{"enable":true,"rule":1}' }),
    async make() {
      await store.addDetailItem(GoodsItem.copy(shirt, { price1: 128.5 }));
      await startPaying();
      runInAction(() => {
        store.otherCost = 15;
      });
      await store.save();
    },
    due: 135,
    booked: { shirts: -1, cash: 135 },
  },
  {
    name: 'the debt of an earlier bill, settled with this one',
    async make() {
      const debt = await buyOnCredit();
      await store.buyer.choose(customer);
      await store.addDetailItem(trousers);
      runInAction(() => {
        store.verifySaleInfo = { billIds: debt, balance: -100 };
      });
      await pay();
    },
    due: 180,
    booked: { shirts: -1, trousers: -1, cash: 180, score: 180 },
  },
  {
    name: 'the debt of an earlier bill, settled without any goods',
    async make() {
      const debt = await buyOnCredit();
      await store.buyer.choose(customer);
      expect(store.isEmpty).toBe(true);
      runInAction(() => {
        store.verifySaleInfo = { billIds: debt, balance: -100 };
      });
      expect(store.isEmpty).toBe(false);
      await pay();
    },
    due: 100,
    booked: { shirts: -1, cash: 100, score: 100 },
  },
  {
    name: 'the whole debt, repaid beside the goods',
    prepare: () => endow({ balance: -80 }),
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      await startPaying();
      store.buyer.repayDebt(true);
      expect(store.buyer.repaidMoney).toBe(80);
      store.buyer.repayDebt(false);
      expect(store.totalSum).toBe(100);
      store.buyer.repayDebt(true);
      await store.save();
    },
    due: 100,
    booked: { shirts: -1, cash: 180, balance: 80, score: 100 },
  },
  {
    name: 'a coupon, also after the bill was changed',
    async make() {
      giveCoupon();
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt, 2);
      await store.promotions.match();
      chooseCoupons();
      expect(store.promotions.couponTitle).toBe('减15元');
      await store.promotions.calculate();
      const { data } = await pay();
      store.reset();
      await store.loadEditor(load(data.val), 'edit');
      store.deleteDetailItem(store.detailsKey(shirt, 1));
      await store.addDetailItem(shirt);
      await store.promotions.match();
      await store.promotions.calculate();
      store.setPayAccounts();
      payCash(store.totalMoney);
      await store.save();
    },
    due: 85,
    booked: { shirts: -1, cash: 85, score: 85 },
  },
  {
    name: 'an order with a deposit',
    async make() {
      runInAction(() => {
        store.isOrder = true;
      });
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt, 2);
      await startPaying();
      runInAction(() => {
        store.favorMoney = 5;
      });
      payCash(50);
      await store.save();
    },
    due: 195,
    booked: { cash: 50, balance: 50 },
  },
  {
    name: 'a bill that was suspended and taken up again',
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      const before = books();
      const { data } = await store.suspend();
      expect(changes(before)).toEqual({});
      store.reset();
      await store.loadEditor(load(data.val, 1), 'pending');
      expect(store.customer?.name).toBe(customer.name);
      await store.addDetailItem(trousers);
      await pay();
      expect(() => load(data.val, 1)).not.toThrow();
    },
    due: 180,
    booked: { shirts: -1, trousers: -1, cash: 180, score: 180 },
  },
  {
    name: 'a saved bill that is changed',
    async make() {
      await store.addDetailItem(shirt, 2);
      await store.addDetailItem(trousers);
      const { data } = await pay();
      store.reset();
      await store.loadEditor(load(data.val), 'edit');
      expect(store.totalMoney).toBe(280);
      store.deleteDetailItem(store.detailsKey(trousers, 1));
      store.setPayAccounts();
      payCash(200);
      await store.save();
    },
    due: 200,
    booked: { shirts: -2, cash: 200 },
  },
  {
    name: 'a bill that stored money paid, with a piece more',
    async prepare() {
      // Their deposits would be in his purse, and pay nothing else.
      removeAll('order');
      endow({ stored: 150, gift: 0, balance: 0 });
      await setParameters({ stored_pay_first: '1' });
    },
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      const { data } = await pay();
      store.reset();
      await store.loadEditor(load(data.val), 'edit');
      expect(store.customer).toMatchObject({ balance: 150 });
      await store.addDetailItem(trousers);
      store.setPayAccounts();
      store.storedPayment.pay(BillCustomPayModelType.balancePay, 150);
      payCash(30);
      await store.save();
    },
    due: 180,
    booked: { shirts: -1, trousers: -1, stored: -150, cash: 30, score: 180 },
  },
  {
    name: 'a saved bill that is cancelled',
    async make() {
      await store.buyer.choose(customer);
      await store.addDetailItem(shirt);
      const { data } = await pay();
      ask('vx-rofa-cancellationBill', { id: data.val });
    },
    due: 100,
    booked: {},
  },
];

test.each(sales)('$name', async ({ prepare, make, due, booked }) => {
  await prepare?.();
  const before = books();
  await make();
  expect(store.totalMoney).toBe(due);
  expect(changes(before)).toEqual(booked);
});

/** The bill reaches the server, but nobody hears of it. */
async function saveWithoutAnswer() {
  const { saveSaleBill } = BillApiSvc;
  const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementation(async (form) => {
    await saveSaleBill(form);
    throw new KZError(NetErrorType.TimeOut, 'no answer');
  });
  await expect(store.save()).rejects.toThrow('no answer');
  lost.mockRestore();
}

test('a bill whose answer got lost is stored once, also after a restart', async () => {
  await store.addDetailItem(shirt);
  await store.addDetailItem(trousers, -1);
  await startPaying();
  const before = books();
  await saveWithoutAnswer();
  const first = await store.save();

  const restarted = new SaleEditorStore();
  const { formCacheData, originData } = await restarted.loadCacheData();
  await restarted.loadDraft(formCacheData as LoadedBill, originData);
  restarted.setPayAccounts();
  expect((await restarted.save()).data).toEqual(first.data);
  expect(changes(before)).toEqual({ shirts: -1, trousers: 1, cash: 20 });

  await restarted.dropDraft();
  expect((await new SaleEditorStore().loadCacheData()).hashKey).not.toBe(restarted.hashkey);
});

test('goods that came from beside the bill just before it was sent are there once after a restart', async () => {
  store.stashDetailItem(shirt);
  await store.keepDraft();
  await store.commitGoodsItems();
  await startPaying();
  await saveWithoutAnswer();
  const { formCacheData, stashData } = await new SaleEditorStore().loadCacheData();
  expect([formCacheData?.details?.length, stashData]).toEqual([1, {}]);
});

test('a bill that is changed after its answer got lost takes the place of the saved one', async () => {
  await store.addDetailItem(shirt);
  await startPaying();
  const before = books();
  await saveWithoutAnswer();
  await store.addDetailItem(trousers);
  const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
  await saveWithConsent(store as never);
  expect(alert.mock.lastCall?.[1]).toMatch(/单据XS\d+已保存成功，但内容与现在不同/);
  alert.mockRestore();
  expect(changes(before)).toEqual({ shirts: -1, trousers: -1, cash: 180 });
});

test('an unfinished bill goes on after a restart as it was', async () => {
  endow({ score: 300 });
  await store.promotions.load('fullReduction');
  const [act] = store.promotions.acts.fullReduction;
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt, 2);
  await store.promotions.match();
  store.promotions.switch(act, false);
  store.updateDiscount(0.9);
  await startPaying();
  payWithScore();
  const { payways, fin, ...form } = await store.saleForm();
  await store.cacheFormData();

  const restarted = new SaleEditorStore();
  await restarted.promotions.load('fullReduction');
  const { formCacheData } = await restarted.loadCacheData();
  await restarted.loadDraft(formCacheData as LoadedBill);
  expect(await restarted.saleForm()).toMatchObject(form);
  await restarted.addDetailItem(trousers);
  expect(restarted.detailItems.map(({ realPrice }) => realPrice)).toEqual([72, 90]);
});

test('an edited bill keeps what points paid, also where the shop allows less by now', async () => {
  endow({ stored: 0, gift: 0, score: 1000 });
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  await startPaying();
  payWithScore();
  const { data } = await store.save();
  const config = { scoreDeductionLimit: { limit: 2, upperLimit: 5 } };
  await setParameters({ sale_bill_score_config: JSON.stringify(config) });
  const saved = load(data.val);
  await store.loadEditor(saved, 'edit');
  await startPaying();
  expect(store.scorePayment).toMatchObject({ paid: { money: 10, score: 1000 } });
  const save = vi.spyOn(BillApiSvc, 'saveSaleBill');
  await store.save();
  // A server that replaces records loses nothing of its head.
  const { billNo, createdDate } = saved.main;
  expect(save.mock.lastCall?.[0]).toMatchObject({ jsonParam: { main: { billNo, createdDate } } });
  save.mockRestore();
  await setParameters({ sale_bill_score_config: '' });
});

/** Two tills have taken up the same suspended shirt. */
async function takeUpTwice() {
  await store.addDetailItem(shirt);
  store.updateDiscount(0.8);
  const { val } = (await store.suspend()).data;
  store.reset();
  const other = new SaleEditorStore();
  await store.loadEditor(load(val, 1), 'pending');
  await other.loadEditor(load(val, 1), 'pending');
  return { val, other };
}

test('a suspended bill keeps the discount that its next pieces get', async () => {
  const { other } = await takeUpTwice();
  await other.addDetailItem(trousers);
  expect([other.discount, other.totalMoney]).toEqual([0.8, 144]);
});

test('a piece that is scanned while the offers of a suspended bill are read has its discount', async () => {
  await store.addDetailItem(shirt);
  store.updateDiscount(0.8);
  const { val } = (await store.suspend()).data;
  store.reset();
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const match = vi.spyOn(store.promotions, 'match').mockReturnValue(late);
  const loading = store.loadEditor(load(val, 1), 'pending');
  await vi.waitFor(() => expect(match).toHaveBeenCalled());
  await store.addDetailItem(trousers);
  answer();
  await loading;
  match.mockRestore();
  expect([store.discount, store.totalMoney]).toEqual([0.8, 144]);
});

test('a suspended sale comes back whole, and only a day that nobody chose becomes today', async () => {
  const today = store.date;
  const takeUp = async () => {
    const { val } = (await store.suspend()).data;
    store.reset();
    await store.loadEditor(load(val, 1), 'pending');
  };
  await store.addDetailItem(shirt);
  runInAction(() => {
    store.date = '2025-12-20';
    store.otherCost = 10;
    store.favorMoney = 3;
    store.generateScore = false;
  });
  for (let times = 0; times < 2; times += 1) {
    await takeUp();
    const { date, otherCost, favorMoney, generateScore, totalMoney } = store;
    expect([date, otherCost, favorMoney, generateScore, totalMoney]).toEqual([
      '2025-12-20',
      10,
      3,
      false,
      107,
    ]);
  }
  store.reset();

  vi.useFakeTimers({ now: Date.now() - 3 * 24 * 3600 * 1000, toFake: ['Date'] });
  store.reset();
  expect(store.date < today).toBe(true);
  await store.addDetailItem(shirt);
  const { val } = (await store.suspend()).data;
  vi.useRealTimers();
  store.reset();
  await store.loadEditor(load(val, 1), 'pending');
  expect(store.date).toBe(today);
});

test('an activity that was switched off stays off when the bill is taken up again', async () => {
  const execVal = { execType: 22, execOther: [{ num: 50, value: 30 }] };
  const id = startActivity({ actType: 8, spuRange: 1, ruleType: 2, execVal });
  await store.promotions.load('fullReduction');
  await store.addDetailItem(shirt);
  await store.promotions.match();
  const act = store.promotions.matchActs.find((one) => one.id === id);
  expect(act?.actMoney).toBe(30);
  store.promotions.switch({ id }, false);
  const { val } = (await store.suspend()).data;
  store.reset();
  await store.promotions.load('fullReduction');
  await store.loadEditor(load(val, 1), 'pending');
  expect(store.totalMoney).toBe(100);

  const late = store.promotions.match();
  store.reset();
  await late;
  expect(store.promotions.matchActs).toEqual([]);
  endActivity(id);
});

test.each([
  ['was ended', () => undefined],
  ['is over, and another one runs', () => startActivity(fullReduction(5000, 1))],
])(
  'a changed bill keeps the activity that it was sold with, which %s since',
  async (_what, next) => {
    const id = startActivity(fullReduction(50, 30));
    await store.promotions.load('fullReduction');
    await store.addDetailItem(shirt);
    await store.promotions.match();
    const { data } = await pay();
    endActivity(id);
    const later = next();
    store.reset();
    await store.promotions.load('fullReduction');
    await store.loadEditor(load(data.val), 'edit');
    expect(store.totalMoney).toBe(70);
    await pay();
    const [line] = load(data.val).details;
    expect(line).toMatchObject({ actId: id, moneyForReturn: 70 });

    // Its new pieces belong to the same sale, while a new sale gets nothing.
    store.reset();
    await store.promotions.load('fullReduction');
    await store.addDetailItem(shirt);
    await store.promotions.match();
    expect(store.totalMoney).toBe(100);
    if (later) endActivity(later);
  },
);

test('a copy that says no prices gets those of its customer', async () => {
  await setParameters({ sales_discount_mode: '0' });
  const figures = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  figures.mockResolvedValue({ data: { discount: 0.9 } } as never);
  const { spuID: tenantSpuId, colorID: colorId = 0, sizeID: sizeId } = shirt;
  const copy = new BillModel({ isFromCopy: true, compId: customer.id } as BillFullMain);
  runInAction(() => {
    copy.details = [{ tenantSpuId, colorId, sizeId, num: 1 }];
  });
  await store.loadEditor(copy, 'add');
  figures.mockRestore();
  expect(store.detailItems[0].showDiscount).toBe(0.9);
});

test('while the discount of a bill is typed, its prices, sum and savings are already those that it comes to then', async () => {
  await store.addDetailItem(shirt);
  await store.addDetailItem(trousers, 3);
  const spuList = [{ spuId: trousers.tenantSpuId, execVal: { execType: 1, execNum: 7 } }];
  runInAction(() => {
    store.detailItems[0].realPrice = 77.7;
    store.promotions.acts = {
      ...store.promotions.acts,
      timeLimit: [{ spuList } as Activity],
      // Nothing on the bill reaches it.
      countLimit: [{} as Activity],
    };
  });
  const page = () => [
    store.shownSums,
    store.shownGoodsMoney,
    store.detailItems.map((line) => store.shownLine(line).roundRealPrice),
    Array.from(store.SPUDetails.values(), (style) => store.shownStyle(style).totalMoney),
  ];
  for (const rate of [0.9, 0.333, 1.2, 0]) {
    store.typeDiscount(rate);
    const shown = page();
    store.typeDiscount();
    expect(page()).not.toEqual(shown);
    store.updateDiscount(rate);
    const { billPageTotalMoney: total, promotions, salesMoney } = store;
    expect(shown).toEqual(page());
    expect(shown.slice(0, 2)).toEqual([{ total, savings: promotions.savings }, salesMoney]);
  }
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  const whole = page();
  store.typeDiscount(0.9);
  expect(page()).toEqual(whole);
});

test.each([
  ['prices that are all rounded up', [39.95, 19.95, 24.9, 90.9], 0.9, RoundMode.None, true],
  ['prices that are rounded up and down', [9.99, 9.91], 0.9, RoundMode.None, false],
  ['one price', [39.95], 0.9, RoundMode.None, false],
  ['a sum that is rounded anyway', [39.95, 19.95, 24.9, 90.9], 0.9, RoundMode.FiveCents, false],
  ['full prices', [39.95, 19.95], 1, RoundMode.Round, false],
])(
  'a page says when its prices come to something else than the discount of their sum: %s',
  async (_what, prices, rate, mode, isApart) => {
    await setParameters({ sales_roundoff_mode: String(mode) });
    for (const [sizeID, price1] of prices.entries()) {
      await store.addDetailItem(GoodsItem.copy(shirt, { sizeID, price1 }));
    }
    store.typeDiscount(rate);
    expect(store.isRoundedApart).toBe(isApart);
    store.typeDiscount();
    expect(store.isRoundedApart).toBe(false);
    store.updateDiscount(rate);
    expect(store.isRoundedApart).toBe(isApart);
    // Saved prices are cents.
    runInAction(() => {
      for (const line of store.detailItems) line.realPrice = line.roundRealPrice;
    });
    expect(store.isRoundedApart).toBe(isApart);
  },
);

test('goods that keep their prices aren’t said to have the discount of their customer', async () => {
  await setParameters({ sales_discount_mode: '0' });
  const figures = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  figures.mockResolvedValueOnce({ data: { discount: 1 } } as never);
  figures.mockResolvedValue({ data: { discount: 0.97 } } as never);
  const shown = () => [store.totalMoney, billDiscount.percent(store), store.discount];
  await store.addDetailItem(shirt);
  await store.buyer.choose({ id: 1, name: '点错的人' });
  await store.buyer.choose(customer, async () => false);
  expect(shown()).toEqual([100, 100, 0.97]);

  const copy = async () => {
    const { main, ...sale } = load((await pay()).data.val);
    store.reset();
    await store.loadEditor({ ...sale, main: { ...main, isFromCopy: true } } as never, 'add');
  };
  store.updateDiscount(1);
  await copy();
  expect(shown()).toEqual([100, 100, 0.97]);
  store.reset();
  await store.addDetailItem(shirt);
  await store.buyer.choose(customer);
  store.updateDiscount(0.8);
  await copy();
  expect(shown()).toEqual([80, 80, 0.8]);
  figures.mockRestore();
});

test('what another till added to a suspended bill isn’t lost with the payment of the older one', async () => {
  const { other } = await takeUpTwice();
  await other.addDetailItem(trousers);
  await other.suspend();
  await expect(pay()).rejects.toThrow('已被他人修改');
  const again = load(store.formData().pendId as number, 1);
  store.reset();
  await store.loadEditor(again, 'pending');
  await pay();
  expect(store.totalMoney).toBe(144);
  await expect(other.suspend()).rejects.toThrow('已完成');
});

test('a bill that was put aside without an answer isn’t sold by two tills', async () => {
  await store.addDetailItem(shirt);
  const { val } = (await store.suspend()).data;
  const other = new SaleEditorStore();
  await other.loadEditor(load(val, 1), 'pending');
  await other.addDetailItem(trousers);
  await other.suspend();
  // Here nobody heard that the bill was put aside.
  await expect(pay()).rejects.toThrow('已被他人修改');
});

test('nobody deletes a suspended bill that holds more than he saw', async () => {
  const pending = new BillPendingStore(BillType.SALE);
  await store.addDetailItem(shirt);
  const { val } = (await store.suspend()).data;
  await pending.loadPendingBill();
  const shown = () => pending.showDataSource.find(({ id }) => id === val);
  const seen = shown() as PendingBill;
  const other = new SaleEditorStore();
  await other.loadEditor(load(val, 1), 'pending');
  await other.addDetailItem(trousers);
  await other.suspend();
  await expect(pending.remove(seen)).rejects.toMatchObject({ errorCode: CHANGED_MEANWHILE });
  expect(shown()?.totalNum).toBe(2);
  await pending.remove(shown() as PendingBill);
  await pending.loadPendingBill();
  expect(shown()).toBeUndefined();
});

test('a suspended bill that was deleted meanwhile can be put aside again, and paid', async () => {
  const { val, other } = await takeUpTwice();
  ask('vx-rofa-deletePendBill', { id: val });
  const before = books();
  const { val: again } = (await other.suspend()).data;
  await pay();
  expect(changes(before)).toEqual({ shirts: -1, cash: 80 });
  // Nobody heard that it was put aside again.
  other.setPayAccounts();
  await other.save();
  expect(ask('vx-trade-pendBill-findPendSimpleBill', { id: again }).rows).toEqual([]);
});

test.each([
  ['one lost answer about the customer', 1, { balance: 40, discount: 0.97 }],
  ['no answer at all', 2, { balance: undefined, discount: 0.97 }],
])('%s costs him no discount, and his money isn’t said to be 0', async (_reason, losses, known) => {
  endow({ balance: 40, stored: 0 });
  await setParameters({ sales_discount_mode: '0' });
  const ask = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  for (let i = 0; i < losses; i += 1) {
    ask.mockRejectedValueOnce(new KZError(NetErrorType.TimeOut, 'no answer'));
  }
  await store.addDetailItem(shirt);
  const { priceType } = customer;
  await store.buyer.choose({ ...customer, priceType, discount: 0.97 });
  ask.mockRestore();
  expect(store.customer).toMatchObject(known);
  expect(store.totalMoney).toBe(97);
});

test.each([
  ['answer', () => ({ data: { balance: 50 } })],
  [
    'failure',
    () => {
      throw new KZError(NetErrorType.BusinessError, 'busy');
    },
  ],
])('a late %s doesn’t change what is known of a customer’s money since', async (_what, reply) => {
  let answer = () => {};
  const early = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await store.buyer.choose(customer);
  const ask = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  ask.mockReturnValueOnce(early.then(reply) as never);
  ask.mockResolvedValueOnce({ data: { balance: 5 } } as never);
  const late = store.buyer.renewBalance(customer.id);
  await store.buyer.renewBalance(customer.id);
  answer();
  await late;
  ask.mockRestore();
  expect(store.customer?.balance).toBe(5);
});

test.each([
  ['he is chosen', () => store.buyer.choose(customer)],
  ['his terms are read again', () => store.buyer.renew()],
])(
  'money that a customer pays in while %s counts, and so does his discount',
  async (_when, read) => {
    await store.buyer.choose(customer);
    let answer = () => {};
    const early = new Promise<void>((resolve) => {
      answer = resolve;
    });
    const ask = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
    ask.mockReturnValueOnce(early.then(() => ({ data: { balance: 5, discount: 0.9 } })) as never);
    ask.mockResolvedValueOnce({ data: { balance: 50 } } as never);
    const reading = read();
    await expect.poll(() => ask.mock.calls.length).toBe(1);
    await store.buyer.renewBalance(customer.id);
    answer();
    await reading;
    ask.mockRestore();
    expect(store.customer).toMatchObject({ balance: 50, discount: 0.9 });
  },
);

test('goods cost what their customer pays, whatever else of him is still awaited', async () => {
  await setParameters({ sales_discount_mode: '0' });
  const figures = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  figures.mockResolvedValueOnce({ data: { balance: 5, discount: 0.9 } } as never);
  const days = vi.spyOn(CustomerApiSvc, 'fetchLastSaleDays');
  days.mockReturnValueOnce(new Promise(() => {}));
  await store.addDetailItem(shirt);
  const chosen = store.buyer.choose(customer);
  await expect.poll(() => store.totalMoney).toBe(90);
  await chosen;
  figures.mockRestore();
  days.mockRestore();
});

test('a customer’s money doesn’t wait for the rule by which points pay', async () => {
  const { commonStore } = stores;
  const { useScore, scoreDeductionRuleStore } = commonStore;
  const change = (fields: object) => runInAction(() => Object.assign(commonStore, fields));
  change({ useScore: true, scoreDeductionRuleStore: undefined });
  let answer = () => {};
  const rules = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const ask = vi.spyOn(CommonSvc, 'scoreRules');
  ask.mockReturnValueOnce(rules.then(() => ({ data: {} })) as never);
  const chosen = store.buyer.choose(customer);
  await expect.poll(() => store.customer?.balance).toBeDefined();
  answer();
  await chosen;
  ask.mockRestore();
  change({ useScore, scoreDeductionRuleStore });
});

test('a discount above the whole price is for what is sold, not for what comes back', () => {
  store.updateDiscount(2);
  store.addDetailItem(shirt, 1);
  store.addDetailItem(trousers, -1);
  const prices = () => store.detailItems.map(({ realPrice }) => realPrice).sort((a, b) => a - b);
  expect(prices()).toEqual([80, 200]);
  store.updateDiscount(1.5);
  expect(prices()).toEqual([80, 150]);
});

test.each([
  ['', 4321],
  [', also while offers can’t be read', 5432],
])(
  'new prices that this device didn’t know are on the bill after the refusal%s',
  async (lost, price) => {
    const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
    const known = [shirt.spuID, trousers.spuID];
    const plain = goods.find(
      ({ spuID, special, priceBySku }) => !special && !priceBySku && !known.includes(spuID),
    );
    await store.addDetailItem(plain as GoodsItem);
    const [line] = store.detailItems;
    update('dres_style', line.goodsItem.spuID, { stdprice1: price }, session());
    const refusal = new KZError(NetErrorType.BusinessError, '', { errorCode: PRICE_HAS_CHANGED });
    vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
    const offers = vi.spyOn(ActivitySvc, 'timeLimitDiscounts');
    if (lost) offers.mockRejectedValue(new KZError(NetErrorType.TimeOut, ''));
    await expect(saveWithConsent(store)).rejects.toThrow();
    offers.mockRestore();
    expect([line.price, line.realPrice, store.totalMoney]).toEqual([price, price, price]);
  },
);

test('who keeps the prices as they are isn’t asked about them', async () => {
  const confirm = vi.fn(async () => false);
  await store.addDetailItem(shirt);
  await store.buyer.choose(customer, confirm);
  expect(confirm).not.toHaveBeenCalled();
  await setParameters({ sales_discount_mode: '0' });
  await store.buyer.choose({ ...customer, discount: 0.9 }, confirm);
  expect([confirm.mock.calls.length, store.totalMoney]).toEqual([1, 100]);
});

test('one more piece of a saved line is rounded as the shop rounds its lines', async () => {
  await setParameters({ sales_detail_roundoff_mode: String(RoundMode.Floor) });
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 50.5 }), 2);
  const { data } = await pay();
  store.reset();
  await store.loadEditor(load(data.val), 'edit');
  await store.addDetailItem(store.detailItems[0].goodsItem);
  expect([store.totalNum, store.totalMoney]).toEqual([3, 151]);
});

test('the last pieces, taken off their sale, can be scanned back', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  const { spuID, colorID, sizeID } = shirt;
  const own = { what: 'stock' as const, a: stores.commonStore.shopId, b: spuID };
  const num = 5 - books().shirts;
  endowments += 1;
  post(-endowments, store.date, [{ ...own, c: colorID, d: sizeID, num }]);
  await store.addDetailItem(shirt, 5);
  const { data } = await pay();
  store.reset();
  await store.loadEditor(load(data.val), 'edit');
  const [line] = store.detailItems;
  store.updateDetailItem(BillDetailItem.copy(line, { num: 4 }));
  const scanned = () => store.asyncAddDetailItem(GoodsItem.copy(shirt, { stockNum: undefined }));
  await scanned();
  expect(store.totalNum).toBe(5);
  await expect(scanned()).rejects.toThrow('库存不足');
  ask('vx-rofa-cancellationBill', { id: data.val });
  await setParameters({ invinout_checknum: '0' });
});

test('a shared sale is that of the salespeople who were chosen', async () => {
  await setParameters({ achie_avg_model: '1' });
  const staffs = [103, 102].map((id) => new StaffItem({ id }));
  runInAction(() => {
    store.staffs = staffs;
  });
  expect(store.formData().main).toMatchObject({ ownerId: 103, ownerIds: '103,102' });
  await setParameters({ achie_avg_model: '0' });
});

test('a bill is saved only at the amount that the cashier sees', async () => {
  giveCoupon();
  await store.promotions.load('fullReduction');
  const [act] = store.promotions.acts.fullReduction;
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt, 2);
  await store.promotions.match();
  chooseCoupons();
  await store.promotions.calculate();
  expect(store.totalMoney).toBe(155);
  runInAction(() => {
    store.promotions.usedCoups = [];
  });
  await expect(pay()).rejects.toThrow('优惠金额有变化');
  expect(store.totalMoney).toBe(170);
  endActivity(act.id);
  await expect(pay()).rejects.toThrow('已结束');
  await vi.waitFor(() => expect(store.totalMoney).toBe(200));
  await pay();
});

test.each([
  ['her own money', 300, [170, 0], [200, 0]],
  ['cash', 0, [0, 170], [0, 200]],
])(
  'who hears what a sale costs since its offer has ended pays that as she was about to: %s',
  async (_way, stored, paid, due) => {
    removeAll('order');
    endow({ stored, gift: 0, balance: 0 });
    const id = startActivity(fullReduction(2, 30));
    await store.promotions.load('fullReduction');
    await store.buyer.choose(customer);
    await store.addDetailItem(shirt, 2);
    await store.promotions.match();
    await startPaying();
    if (stored) store.storedPayment.payRest(BillCustomPayModelType.balancePay);
    const taken = () => [
      store.storedPayment.moneyOf(BillCustomPayModelType.balancePay),
      store.accounts.total,
    ];
    expect([store.totalMoney, taken()]).toEqual([170, paid]);
    endActivity(id);
    await expect(store.save()).rejects.toThrow(/已结束\n.*已从¥170.00变为¥200.00/);
    expect([store.totalMoney, taken()]).toEqual([200, due]);
  },
);

test('who missed how the shop rounds its sales can save at the second try', async () => {
  const setMode = (val: string) => {
    const data = [{ ownerId: stores.commonStore.shopId, code: 'sales_roundoff_mode', val }];
    ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.shop, data });
  };
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 100.4 }));
  const { totalMoney } = store;
  setMode('1');
  await expect(pay()).rejects.toThrow('应收金额不符');
  expect(store.totalMoney).not.toBe(totalMoney);
  await pay();
  await setParameters({ sales_roundoff_mode: '0' });
});

test('what comes too late stays off the next bill', async () => {
  await setParameters({ sales_use_lastsaleprice: '1' });
  await store.buyer.choose(customer);
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 100 }), 4);
  const asked = [store.storedPayment.loadStoredGiftDeductionRule(), store.cashBack.check()];
  store.resetPay();
  await Promise.all(asked);
  expect(store).toMatchObject({ accounts: { items: [] }, cashBack: { amount: 0 } });
  await startPaying();
  await store.cashBack.check();
  expect(store.cashBack.amount).toBe(20);

  const goods = store.addDetailItem(GoodsItem.copy(trousers));
  store.reset();
  await goods;
  expect(store.details.size).toBe(0);
});

test.each([
  ['his last one for the style', false, [50, 50]],
  ['his last one for the colour and size that have prices of their own', true, [70, 50]],
])('whoever comes first, goods or customer: goods cost %s', async (_what, priceBySku, prices) => {
  await setParameters({ sales_use_lastsaleprice: '1' });
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  const skusOf = (item: GoodsItem) => found.filter(({ spuID }) => spuID === item.spuID);
  const style = found.find((item) => !item.isSpecialPrice && skusOf(item).length > 1);
  const goods = skusOf(style as GoodsItem)
    .slice(0, 2)
    .map((item) => GoodsItem.copy(item, { price1: 80, priceBySku }));
  for (const [index, price] of [70, 50].entries()) {
    await store.buyer.choose(customer);
    await store.addDetailItem(goods[index]);
    store.detailItems[0].realPrice = price;
    await pay();
    store.reset();
  }
  const add = async () => {
    for (const item of goods) await store.addDetailItem(GoodsItem.copy(item));
  };
  const shown = () =>
    goods.map(({ key }) => store.detailItems.find((line) => line.goodsItem.key === key)?.realPrice);
  await store.promotions.load('timeLimit');
  for (const { id } of store.promotions.acts.timeLimit) endActivity(Number(id));
  const bothWays = async () => {
    store.reset();
    await store.promotions.load('timeLimit');
    await store.buyer.choose(customer);
    await add();
    expect(shown()).toEqual(prices);
    store.reset();
    await store.promotions.load('timeLimit');
    await add();
    await store.buyer.choose(customer);
    expect(shown()).toEqual(prices);
  };
  await bothWays();
  // An offer to all others is no reason to take more from him.
  const execVal = { execType: 2, execNum: 75 };
  const spuList = [{ spuId: style?.spuID, execVal }];
  const offer = startActivity({ actType: 9, spuRange: 3, spuList });
  await bothWays();
  endActivity(offer);
  await setParameters({ sales_use_lastsaleprice: '0' });
});

test('a membership card brings a new customer, and later the same one', async () => {
  await store.buyer.chooseByCard('8800990011');
  expect(store.customer).toBeNull();
  await store.buyer.createForCard('8800990011');
  const { id, name } = store.customer ?? {};
  expect(name).toBe('会员0011');
  store.reset();
  await store.buyer.chooseByCard('8800990011');
  expect(store.customer).toMatchObject({ id, score: 0, discount: 1 });
});

test.each([
  ['per bill', { flag: 1, limitType: 1, couponNumPerBill: 2 }, 2],
  ['per piece', { flag: 1, limitType: 2, couponNumPerItem: 1 }, 3],
  ['switched off', { flag: 0, limitType: 1, couponNumPerBill: 2 }, -1],
])('the limit of coupons %s holds here and on the server', async (_name, limit, expected) => {
  await setParameters({ sales_bill_coupon_num_limit: JSON.stringify(limit) });
  for (let i = 0; i < 4; i += 1) giveCoupon();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt, 3);
  await store.promotions.match();
  expect(store.customer?.couponNumLimit).toBe(expected);
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 4) ?? [];
  });
  if (expected === -1) await store.promotions.calculate();
  else await expect(store.promotions.calculate()).rejects.toThrow(`最多使用${expected}张`);
  await setParameters({ sales_bill_coupon_num_limit: '' });
});

test('goods that are picked or changed by hand count for activities and coupons, too', async () => {
  for (const { id } of ask('vx-act-list', { groupFlag: 1 }).rows) endActivity(id);
  const execVal = { execType: 5, execNum: 10 };
  const each = { ruleType: 2, groupValueLimit: 100, execVal };
  const id = startActivity({ actType: 8, spuRange: 1, ...each });
  giveCoupon();
  await store.promotions.load('fullReduction');
  await store.buyer.choose(customer);
  const due = async () => {
    await store.promotions.settle();
    return store.totalMoney;
  };
  store.stashDetailItem(GoodsItem.copy(shirt));
  await store.commitGoodsItemsAsync();
  expect(await due()).toBe(90);
  expect(store.customer?.usableCoups?.some(({ usableFlag }) => usableFlag === 1)).toBe(true);
  const [line] = store.detailItems;
  store.updateDetailItem(BillDetailItem.copy(line, { num: 2 }));
  expect(await due()).toBe(180);
  store.deleteDetailItem(line.key);
  expect(await due()).toBe(0);
  endActivity(id);
});

test.each([
  ['on the screen', requestAnimationFrame],
  ['in the background, where nothing is painted', () => 0],
])('a piece scanned while the offers are awaited counts for them, %s', async (_where, paint) => {
  const id = startActivity(fullReduction(200, 30));
  await store.promotions.load('fullReduction');
  vi.stubGlobal('requestAnimationFrame', paint);
  const scan = async () => {
    await store.addDetailItem(GoodsItem.copy(shirt));
    store.promotions.matchSoon();
  };
  await scan();
  const known = store.promotions.settle();
  await scan();
  await known;
  expect(store.totalMoney).toBe(170);
  vi.unstubAllGlobals();
  endActivity(id);
});

test('change is wiped off what the coupon that was chosen last leaves', async () => {
  await setParameters({ rofa_sales_auto_favor_config: '{"enable":true,"rule":1}' });
  giveCoupon();
  await store.buyer.choose(customer);
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 128.5 }));
  await store.promotions.match();
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
  });
  await store.preparePayment();
  expect([store.promotions.coupMoney, store.favorMoney, store.totalMoney]).toEqual([15, 3.5, 110]);
});

test('coupons don’t wait with a suspended sale, but stay on what is done with it afterwards', async () => {
  giveCoupon();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  await store.promotions.match();
  const choose = () =>
    runInAction(() => {
      store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
    });
  choose();
  const pended = load((await store.suspend()).data.val, 1);
  store.reset();
  await store.loadEditor(pended, 'pending');
  expect(store.promotions.usedCoups).toEqual([]);
  choose();
  const draft = { ...store.formData(), draftNotes: { discount: 1 } } as never;
  store.reset();
  await store.loadDraft(draft, pended);
  expect(store.promotions.usedCoups).toHaveLength(1);
  store.reset();
});

test('a customer has on his bill what his page says, with his gift money beside it', async () => {
  const shown = () => customerMoney(store.customer ?? {}).map(({ value }) => value);
  endow({ balance: 50, gift: 30 });
  await store.buyer.choose(customer);
  expect(shown()).toEqual(['¥50.00', '¥30.00']);
  endow({ balance: -20 });
  await store.buyer.choose(customer);
  expect(shown()).toEqual(['¥20.00', '¥30.00']);
  endow({ balance: 0, gift: 0 });
});

test('what somebody else got back for goods isn’t what the next customer gets', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  await store.buyer.choose(customer);
  await store.addDetailItem(GoodsItem.copy(shirt));
  store.updateDiscount(0.8);
  await pay();
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  expect(store.totalMoney).toBe(80);
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '新客', mobile: '13900990011' });
  await store.buyer.choose({ id, name: '新客' });
  expect(store.totalMoney).toBe(100);
});

test('who isn’t known gets for goods what the last of them were sold for', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  const bringBack = async () => {
    store.reset();
    await store.addDetailItem(GoodsItem.copy(shirt), -1);
    await store.promotions.match();
    return store.totalMoney;
  };
  for (const rate of [0.7, 1]) {
    store.reset();
    await store.addDetailItem(GoodsItem.copy(shirt));
    store.updateDiscount(rate);
    await pay();
    expect(await bringBack()).toBe(100 * rate);
  }
  // Whoever has his own purchases gets what these cost, and others again what nobody’s did.
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '退货', mobile: '13900990015' });
  const buyer = { id, name: '退货' };
  store.reset();
  await store.buyer.choose(buyer);
  await store.addDetailItem(GoodsItem.copy(shirt));
  store.updateDiscount(0.9);
  await pay();
  expect(await bringBack()).toBe(100);
  await store.buyer.choose(buyer);
  expect(store.totalMoney).toBe(90);
  await store.buyer.choose(undefined);
  expect(store.totalMoney).toBe(100);
});

test('several pieces that come back bring what they cost, whichever purchases they are of', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '退货', mobile: '13900990012' });
  const buyer = { id, name: '退货' };
  for (const rate of [0.8, 1]) {
    store.reset();
    await store.buyer.choose(buyer);
    await store.addDetailItem(GoodsItem.copy(shirt));
    store.updateDiscount(rate);
    await pay();
  }
  store.reset();
  await store.buyer.choose(buyer);
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  expect(store.totalMoney).toBe(100);
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  await store.promotions.match();
  expect(store.totalMoney).toBe(180);
  // What somebody has agreed on stays.
  runInAction(() => {
    store.detailItems[0].realPrice = 60;
  });
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  await store.promotions.match();
  expect(store.totalMoney).toBe(180);
});

test('pieces that nobody bought bring what so many would cost, also counted one by one', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  removeAll('activity');
  const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const isSold = ({ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }: GoodsItem) =>
    ask('vx-config-loadReturnPrice', { tenantSpuId, colorId, sizeId }).val !== undefined;
  const unsold = styles.find((one) => !one.special && !one.priceBySku && !isSold(one)) as GoodsItem;
  update('dres_style', unsold.spuID, { stdprice1: 100 }, session());
  const goods = GoodsItem.copy(unsold, { price1: 100 });
  const offer = startActivity(fullReduction(200, 80));
  await store.promotions.load('fullReduction');
  await store.addDetailItem(goods, -1);
  await store.promotions.match();
  expect(store.totalMoney).toBe(100);
  await store.addDetailItem(goods, -1);
  await store.promotions.match();
  expect(store.totalMoney).toBe(120);
  endActivity(offer);
});

test('what was agreed for several returned pieces stays when their bill is opened again', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '退货', mobile: '13900990017' });
  await DbSyncCore.syncDataWithTypes(['dres_style']);
  const buyer = { id, name: '退货' };
  await store.buyer.choose(buyer);
  await store.addDetailItem(GoodsItem.copy(shirt), 2);
  store.updateDiscount(0.8);
  await pay();
  store.reset();
  await store.buyer.choose(buyer);
  await store.addDetailItem(GoodsItem.copy(shirt), -2);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 100 }));
  await store.promotions.match();
  expect(store.totalMoney).toBe(200);
  const { data } = await pay();
  store.reset();
  await store.loadEditor(load(data.val), 'edit');
  await store.promotions.match();
  expect(store.totalMoney).toBe(200);
});

test('offers are matched with what returned pieces bring, and a price typed meanwhile stays', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  removeAll('activity');
  const goods = GoodsItem.copy(shirt, { price1: 100 });
  const offer = startActivity(fullReduction(200, 80));
  await store.promotions.load('fullReduction');
  await store.addDetailItem(GoodsItem.copy(trousers, { price1: 300 }), 1);
  const answers: ((price: number) => void)[] = [];
  const load = vi.spyOn(store.formerDeals, 'loadLastReturnPrice').mockResolvedValue(70);
  await store.addDetailItem(goods, -1);
  await store.promotions.match();
  const line = store.detailItems.find(({ num }) => num < 0) as BillDetailItem;
  expect(line.realPrice).toBe(70);

  load.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const asked = vi.spyOn(ActivitySvc, 'match');
  runInAction(() => {
    line.num = -2;
  });
  const matches = [store.promotions.match(), store.promotions.match()];
  answers[0](60);
  await Promise.all(matches);
  const prices = asked.mock.calls.map(([question]) => JSON.stringify(question));
  expect(prices).toEqual([expect.stringContaining('"realPrice":60')]);

  runInAction(() => {
    line.num = -3;
  });
  const last = store.promotions.match();
  runInAction(() => {
    line.realPrice = 55;
  });
  answers[1](50);
  await last;
  expect(line.realPrice).toBe(55);
  load.mockRestore();
  endActivity(offer);
});

test('a sale that is corrected to another day costs what it cost, whatever is on offer then', async () => {
  const [today, yesterday] = [0, 1].map((days) =>
    dayjs().subtract(days, 'day').format('YYYY-MM-DD'),
  );
  const offer = { shopIds: '-1', spuRange: 1, ruleType: 2, flag: 1, actType: 8, actName: '满减' };
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const [own] = [today, yesterday].map((day, index) => {
    const execVal = { execType: 22, execOther: [{ num: '100', value: String(30 + index) }] };
    const days = { startDate: `${day} 00:00:00`, endDate: `${day} 23:59:59` };
    return insert('activity', { ...offer, execVal, ...days }, session).id;
  });
  await store.promotions.load('fullReduction');
  await store.addDetailItem(GoodsItem.copy(shirt), 2);
  await store.promotions.match();
  const { data } = await pay();
  update('activity', own, { flag: 0 }, session);
  store.reset();
  await store.loadEditor(load(data.val), 'edit');
  runInAction(() => {
    store.date = yesterday;
  });
  await store.promotions.match();
  const { matchActs, actMoney } = store.promotions;
  expect([matchActs.map((act) => act.actMoney), actMoney]).toEqual([[31, 30], 30]);
});

test('several offers together leave goods free, and no more', async () => {
  const ids = [80, 70].map((value) => startActivity(fullReduction(50, value)));
  await store.promotions.load('fullReduction');
  await store.addDetailItem(shirt);
  await store.promotions.match();
  expect(store.totalMoney).toBe(0);
  const { data } = await pay();
  expect(load(data.val).main).toMatchObject({ totalMoney: 0, actMoney: 100 });
  expect(load(data.val).details).toMatchObject([{ moneyForReturn: 0 }]);
  ids.forEach(endActivity);
});

test('only goods of a full reduction are marked as such, not those of another activity', async () => {
  await setParameters({ enable_act_full_reduce: '1' });
  const [reduced, free] = [shirt, trousers].map(({ spuID }) => ({
    spuRange: 3,
    spuList: [{ spuId: spuID }],
  }));
  const ids = [
    startActivity({ ...fullReduction(100, 10), ...reduced }),
    startActivity({ ...free, actType: 15, execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } }),
  ];
  await store.promotions.load('fullReduction');
  await store.promotions.load('buyXFreeY');
  for (const goods of [shirt, trousers]) await store.addDetailItem(goods);
  const row = { isGift: false, actDisable: false };
  const marked = store.detailItems.filter((line) =>
    lineMarks(store, line, row).includes('fullReductionMark'),
  );
  expect(marked.map(({ goodsItem }) => goodsItem.code)).toEqual([shirt.code]);
  ids.forEach(endActivity);
});

const OFFERED = {
  actType: 15,
  spuRange: 1,
  execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 },
};

test.each([
  ['what was paid for them on an offer', { rofa_return_price_mode: '1' }, 0, 100, 200],
  ['the same on special offer', { rofa_return_price_mode: '1' }, 1, 100, 200],
  ['his last price', { sales_use_lastsaleprice: '1' }, 0, 12, 36],
  ['the same on special offer', { sales_use_lastsaleprice: '1' }, 1, 12, 36],
])('goods bring back %s, whoever comes first, they or the customer', async (...row) => {
  const [, parameters, special, realPrice, paid] = row;
  await setParameters(parameters);
  removeAll('activity');
  const offer = startActivity(OFFERED);
  const { val: id } = ask('vx-mdm-saveCustomer', {
    userName: '退货',
    mobile: `139${offer}`.padEnd(11, '0'),
  });
  const buyer = { id, name: '退货' };
  const goods = () => GoodsItem.copy(shirt, { special });
  const begin = async () => {
    store.reset();
    await store.promotions.load('buyXFreeY');
  };
  await begin();
  await store.buyer.choose(buyer);
  await store.addDetailItem(goods(), 3);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice }));
  await store.promotions.settle();
  const isOffered = realPrice === 100;
  if (!isOffered) store.promotions.switch({ id: offer }, false);
  expect(store.totalMoney).toBe(paid);
  await pay();
  const due = async () => {
    await store.promotions.match();
    return store.totalMoney;
  };

  await begin();
  await store.buyer.choose(buyer);
  await store.addDetailItem(goods(), -3);
  const customerFirst = await due();
  await begin();
  await store.addDetailItem(goods(), -3);
  await store.buyer.choose(buyer, async () => false);
  // Three thirds of what was paid are a cent less.
  expect([customerFirst, await due()].map((money) => Math.ceil(money))).toEqual([paid, paid]);
  store.updateDiscount(0.9);
  expect(Math.ceil(await due())).toBe(paid);

  // What somebody has agreed on stays.
  await begin();
  await store.addDetailItem(goods(), -1);
  runInAction(() => {
    store.detailItems[0].realPrice = 5;
  });
  await store.buyer.choose(buyer, async () => false);
  expect(store.totalMoney).toBe(5);
});

test('goods bring what was paid for them, also where the shop rounds its prices', async () => {
  await setParameters({ rofa_return_price_mode: '1', sales_price_roundoff_mode: '2' });
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice');
  read.mockResolvedValue({ code: 0, msg: '', data: { val: 67.63 } });
  store.reset();
  await store.addDetailItem(GoodsItem.copy(shirt), -2);
  await store.prices.loadReturnPrice(store.detailItems[0]);
  expect([store.totalMoney, store.prices.usualLines.length]).toEqual([135.26, 1]);
  read.mockRestore();
  await setParameters({ sales_price_roundoff_mode: '0' });
});

test.each([
  ['up', RoundMode.Ceil, 0.284, 28],
  ['down', RoundMode.Floor, 0.286, 29],
])(
  'a typed price stays when an offer begins, also near the usual one that is rounded %s',
  async (_way, mode, rate, typed) => {
    await setParameters({ price_scale: '0', sales_price_roundoff_mode: String(mode) });
    store.updateDiscount(rate);
    await store.addDetailItem(GoodsItem.copy(shirt));
    runInAction(() => {
      store.detailItems[0].realPrice = typed;
    });
    const spuList = [{ spuId: shirt.spuID, execVal: { execType: 2, execNum: 20 } }];
    const offer = startActivity({ actType: 9, spuRange: 3, spuList });
    await store.promotions.load('timeLimit');
    expect(store.totalMoney).toBe(typed);
    endActivity(offer);
    await store.promotions.load('timeLimit');
    await setParameters({ sales_price_roundoff_mode: '0' });
  },
);

test.each([
  ['', null],
  ['0', 0],
])('a server that answers "%s" for a return price means %s', async (val, price) => {
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice');
  read.mockResolvedValueOnce({ code: 0, msg: '', data: { val } });
  expect(await store.formerDeals.loadLastReturnPrice(shirt.spuID)).toBe(price);
  read.mockRestore();
});

test('pieces that a member never bought bring what he would pay, also where an activity holds their price', async () => {
  await setParameters({ rofa_return_price_mode: '1', full_reduction_model: '0' });
  removeAll('activity');
  const activity = startActivity(fullReduction(1000, 30));
  await store.promotions.load('fullReduction');
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice');
  read.mockResolvedValueOnce({ code: 0, msg: '', data: {} });
  store.updateDiscount(0.95);
  const line = store.goodsDetailItem(GoodsItem.copy(shirt));
  expect(line.realPrice).toBe(100);
  line.num = -1;
  await store.prices.loadReturnPrice(line);
  expect(line.realPrice).toBe(95);
  read.mockRestore();
  endActivity(activity);
  await setParameters({ full_reduction_model: '1' });
});

test('who may not keep a former price has the new one after the refusal, though his device knew it', async () => {
  removeAll('activity');
  await store.addDetailItem(GoodsItem.copy(shirt));
  const [line] = store.detailItems;
  runInAction(() => {
    line.realPrice = 40;
  });
  const rights = vi.spyOn(PermissionSvc, 'hasPermission');
  rights.mockImplementation((right) => right !== Features.sale.modifyPrice);
  const refusal = new KZError(NetErrorType.BusinessError, '', { errorCode: PRICE_HAS_CHANGED });
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
  await expect(saveWithConsent(store)).rejects.toThrow('已从¥40.00变为¥100.00');
  rights.mockRestore();
  expect(line.realPrice).toBe(100);
});

test('what comes back follows its price after the refusal, and what was agreed for it stays', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice');
  const bring = (val: number) => read.mockResolvedValue({ code: 0, msg: '', data: { val } });
  bring(100);
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  await store.addDetailItem(GoodsItem.copy(trousers), -1);
  await store.prices.loadLastPrices();
  runInAction(() => {
    store.detailItems[1].realPrice = 5;
  });
  const prices = () => store.detailItems.map(({ realPrice }) => realPrice);
  expect(prices()).toEqual([100, 5]);
  bring(80);
  const refusal = new KZError(NetErrorType.BusinessError, '', { errorCode: PRICE_HAS_CHANGED });
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
  await expect(saveWithConsent(store)).rejects.toThrow();
  expect(prices()).toEqual([80, 5]);

  // Nobody bought it, and an offer has begun.
  read.mockResolvedValue({ code: 0, msg: '', data: {} });
  store.reset();
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  expect(prices()).toEqual([100]);
  const spuList = [{ spuId: shirt.spuID, execVal: { execType: 2, execNum: 70 } }];
  const offer = startActivity({ actType: 9, spuRange: 3, spuList });
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
  await expect(saveWithConsent(store)).rejects.toThrow();
  expect(prices()).toEqual([70]);
  endActivity(offer);
  read.mockRestore();
});

const twoFor20PercentLess = {
  actType: 8,
  spuRange: 1,
  ruleType: 3,
  execVal: { execType: 21, execOther: [{ num: 2, value: 8 }] },
};

const forSomeTime = () => ({
  actType: 9,
  spuRange: 3,
  spuList: [{ spuId: shirt.spuID, execVal: { execType: 2, execNum: 60 } }],
});

test.each<[string, (object | (() => object))[], number, number, boolean?]>([
  ['money off', [fullReduction(100, 30)], 1, 70],
  ['so many pieces for less', [twoFor20PercentLess], 2, 160],
  ['a piece for nothing', [OFFERED], 3, 200],
  ['two offers at once', [twoFor20PercentLess, fullReduction(100, 10)], 2, 150],
  ['an offer that has ended since', [twoFor20PercentLess], 2, 160, true],
  ['a price that held for some time', [forSomeTime], 1, 60, true],
])(
  'who bought with %s has another size for nothing, and gets for all what he paid',
  async (...row) => {
    const [, offers, num, paid, hasEnded] = row;
    await setParameters({ rofa_return_price_mode: '1' });
    removeAll('activity');
    const activities = offers.map((offer) =>
      startActivity(typeof offer === 'function' ? offer() : offer),
    );
    const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
    const other = styles.find(({ spuID, key }) => spuID === shirt.spuID && key !== shirt.key);
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: '换码' });
    const trade = async (...lines: [goods: GoodsItem, num: number][]) => {
      store.reset();
      for (const kind of ['fullReduction', 'buyXFreeY', 'timeLimit'] as const) {
        await store.promotions.load(kind);
      }
      await store.buyer.choose({ id, name: '换码' });
      for (const [goods, count] of lines) {
        await store.addDetailItem(GoodsItem.copy(goods, { price1: 100 }), count);
        const line = store.detailItems.find((one) => one.goodsItem.key === goods.key);
        if (count < 0) await store.prices.loadReturnPrice(line as BillDetailItem);
      }
      await store.promotions.match();
      const due = store.totalMoney;
      return [due, (await pay()).data.val];
    };
    const larger = other as GoodsItem;
    expect((await trade([shirt, num]))[0]).toBe(paid);
    if (hasEnded) activities.forEach(endActivity);
    const [due, exchange] = await trade([shirt, -1], [larger, 1]);
    expect(due).toBe(0);
    store.reset();
    await store.loadEditor(load(exchange), 'edit');
    await store.promotions.settle();
    expect(store.totalMoney).toBe(0);
    if (hasEnded) {
      await store.addDetailItem(GoodsItem.copy(larger, { price1: 100 }));
      await store.promotions.match();
      // One more piece costs what it costs everybody.
      expect(store.totalMoney).toBe(100);
    }
    const rest: [GoodsItem, number][] = num > 1 ? [[shirt, 1 - num]] : [];
    const [back] = await trade([larger, -1], ...rest);
    // Two thirds of what was paid may be a cent less.
    expect([back <= paid, Math.ceil(Number(back))]).toEqual([true, paid]);
    activities.forEach(endActivity);
  },
);

test('a sale has its offer again when the payment opens with a connection', async () => {
  removeAll('activity');
  startActivity(fullReduction(100, 30));
  await store.promotions.load('fullReduction');
  const lost = vi
    .spyOn(ActivitySvc, 'match')
    .mockRejectedValue(new KZError(NetErrorType.TimeOut, ''));
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 100 }));
  await store.promotions.match();
  expect(store.totalMoney).toBe(100);
  lost.mockRestore();
  await store.preparePayment();
  expect(store.totalMoney).toBe(70);
});

test('where no offer holds, none of an exchange is looked for', async () => {
  removeAll('activity');
  await store.promotions.load('fullReduction');
  const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const other = styles.find(({ spuID, key }) => spuID === shirt.spuID && key !== shirt.key);
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  await store.addDetailItem(GoodsItem.copy(other as GoodsItem));
  const matching = vi.spyOn(ActivitySvc, 'match').mockClear();
  await store.promotions.match();
  expect([await store.promotions.areKnown(), matching.mock.calls.length]).toEqual([true, 0]);
  matching.mockRestore();
});

test('who bought at a discount has another size for nothing, and one more at its price', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  removeAll('activity');
  const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const sizes = styles.filter(({ spuID, key }) => spuID === shirt.spuID && key !== shirt.key);
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '折扣换码' });
  await store.buyer.choose({ id, name: '折扣换码' });
  await store.addDetailItem(GoodsItem.copy(shirt));
  store.updateDiscount(0.95);
  expect(store.totalMoney).toBe(95);
  await pay();

  const dueWith = async (goods: GoodsItem, num: number) => {
    await store.addDetailItem(GoodsItem.copy(goods), num);
    const line = store.detailItems.find((one) => one.goodsItem.key === goods.key);
    if (num < 0) await store.prices.loadReturnPrice(line as BillDetailItem);
    await store.promotions.match();
    return store.totalMoney;
  };
  for (const isReturnFirst of [true, false]) {
    store.reset();
    await store.buyer.choose({ id, name: '折扣换码' });
    if (isReturnFirst) expect(await dueWith(shirt, -1)).toBe(95);
    expect(await dueWith(sizes[0], 1)).toBe(isReturnFirst ? 0 : 100);
    if (!isReturnFirst) expect(await dueWith(shirt, -1)).toBe(0);
  }
  expect(await dueWith(sizes[1], 1)).toBe(100);
});

test('another size keeps its list price where a server doesn’t say what of the first one’s was an offer', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  removeAll('activity');
  const styles = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const other = styles.find(({ spuID, key }) => spuID === shirt.spuID && key !== shirt.key);
  const read = vi
    .spyOn(BillApiSvc, 'fetchReturnPrice')
    .mockResolvedValue({ code: 0, msg: '', data: { val: 70 } });
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  await store.prices.loadReturnPrice(store.detailItems[0]);
  await store.addDetailItem(GoodsItem.copy(other as GoodsItem, { price1: 100 }));
  await store.promotions.match();
  // That offer takes it off again.
  expect(store.detailItems.find(({ num }) => num > 0)?.realPrice).toBe(100);
  read.mockRestore();
});

test('what a former customer paid is no price for the next one, however late it is known', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  const paid: Record<number, number> = { 1: 90, 2: 10 };
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice').mockImplementation(async (form) => {
    const { compId } = (form as { jsonParam: { compId: number } }).jsonParam;
    if (compId === 1) await late;
    return { code: 0, msg: '', data: { val: paid[compId] } };
  });
  await store.addDetailItem(GoodsItem.copy(shirt), -1);
  const former = store.buyer.choose({ id: 1, name: '' });
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  await store.buyer.choose({ id: 2, name: '' });
  answer();
  await former;
  expect(store.totalMoney).toBe(10);
  read.mockRestore();
});

test.each([
  ['the discount is more', 70, 85, 0.7, [70, 70]],
  ['the offer is more', 35, 35, 0.85, [35, 35]],
  ['he paid less than either the last time', 30, 35, 0.85, [30, 35]],
])('a discount on the whole bill makes nothing dearer: %s', async (...row) => {
  const [, lastPrice, offered, rate, dues] = row;
  await setParameters({ sales_use_lastsaleprice: '1' });
  const { val: id } = ask('vx-mdm-saveCustomer', {
    userName: '熟客',
    mobile: `139${lastPrice}990013`,
  });
  const { val: newId } = ask('vx-mdm-saveCustomer', {
    userName: '新客',
    mobile: `139${lastPrice}990014`,
  });
  await store.buyer.choose({ id, name: '熟客' });
  await store.addDetailItem(GoodsItem.copy(shirt));
  store.detailItems[0].realPrice = lastPrice;
  await pay();
  removeAll('activity');
  const execVal = { execType: 2, execNum: offered };
  startActivity({
    actType: 9,
    spuRange: 3,
    spuList: [{ spuId: shirt.spuID, execVal }],
  });
  for (const [index, custId] of [id, newId].entries()) {
    store.reset();
    await store.promotions.load('timeLimit');
    await store.buyer.choose({ id: custId, name: '' });
    await store.addDetailItem(GoodsItem.copy(shirt));
    store.updateDiscount(rate);
    expect(store.totalMoney).toBe(dues[index]);
    // Taken back, it leaves what each of them pays without it.
    store.updateDiscount(1);
    expect(store.totalMoney).toBe([Math.min(lastPrice, offered), offered][index]);
  }
});
