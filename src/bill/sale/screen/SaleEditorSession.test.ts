// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addFlows } from '../../../../server/core/records/ledger';
import { insert, records, update } from '../../../../server/core/records/record';
import { Toast } from '../../../components/popup/Toast';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { ActivitySvc } from '../../../core/ActivitySvc';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { DbSyncSvc } from '../../../db/DbSyncSvc';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { SmartScannerSvc } from '../../../devices/SmartScannerSvc';
import { codeTypes } from '../../../devices/scan/codeTypes';
import { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { sounds } from '../../../platform/sounds';
import { BillType } from '../../BillType';
import { exchangeSale } from '../../copyAs/exchangeGoods';
import type { BillFullMain } from '../../details/BillFullRecord';
import { BillApiSvc } from '../../editor/BillApiSvc';
import { BillDetailItem } from '../../editor/BillDetailItem';
import { BillModel } from '../../editor/BillModel';
import { PendingBillSvc } from '../../pending/PendingBillSvc';
import { ask, openTestShop, setParameters } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { changeBusinessDate } from './changeBusinessDate';
import { chooseCustomer, dealVipCode } from './chooseCustomer';
import { lineMarks, ownLineMarks } from './lineMarks';
import { onBottomButtonClick } from './onBottomButtonClick';
import { onScanCode } from './onScanCode';
import { onSelectCoupons } from './onSelectCoupons';
import type { SaleEditorParams } from './SaleEditor';
import type { SaleEditorSession } from './SaleEditorSession';
import { commitSuspendBill } from './suspendBill';
import { switchPromotion } from './switchPromotion';
import { answer, leaveUnanswered, openSaleStack, ready, told } from './testSaleStack';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let store: SaleEditorStore;
let goods: GoodsItem[];
let customer: { id: number; name: string };

vi.spyOn(sounds, 'play').mockResolvedValue();

let stack: ReturnType<typeof openSaleStack>;

const codes = () => store.detailItems.map(({ goodsItem }) => goodsItem.code).sort();

beforeAll(async () => {
  store = await openTestShop();
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40, getBarcode: true });
  goods = [...new Map(all.filter((item) => !item.special).map((item) => [item.spuID, item]))]
    .map(([, item]) => item)
    .slice(0, 3);
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
});

beforeEach(() => {
  stack = openSaleStack();
});

afterEach(() => stack.close());

test('codes wait for the bill, and the editor in front gets them', async () => {
  const first = await stack.open();
  SmartScannerSvc.dispatch(`${goods[0].barcode}\r\n`);
  expect(store.details.size).toBe(0);
  await vi.waitFor(() => expect(codes()).toEqual([goods[0].code]));
  first.removeSmartScanObs();
  SmartScannerSvc.dispatch(String(goods[1].barcode));
  first.addSmartScanObserver();
  SmartScannerSvc.dispatch(String(goods[2].barcode));
  await vi.waitFor(() => expect(codes()).toEqual([goods[0].code, goods[2].code].sort()));
});

test('a sale that isn’t finished waits while another one is made, and comes back after it', async () => {
  await ready(await stack.open());
  await store.addDetailItem(goods[0]);
  const second = await stack.open({ custId: customer.id });
  await answer('新开一单');
  await ready(second);
  expect(stack.names()).toEqual(['editor2']);
  stack.editors[0].close();
  expect(store.details.size).toBe(0);
  expect(store.customer?.id).toBe(customer.id);

  const reopened = second.reopen({ custId: customer.id + 1 });
  await answer('新开一单');
  await reopened;
  expect(store.customer?.id).toBe(customer.id + 1);

  // The screen that was left may still be sliding away.
  second.navigation.goBack();
  await ready(await stack.open());
  second.close();
  expect(codes()).toEqual([goods[0].code]);
});

test.each([
  ['on the same page', true],
  ['on another page', false],
])(
  'the open sale waits with the suspended ones while one of them is taken up: %s',
  async (_where, returns) => {
    const saved = async () => (await PendingBillSvc.list(BillType.SALE, '')).map(({ id }) => id);
    const before = await saved();
    const editor = await stack.open();
    await ready(editor);
    await store.addDetailItem(goods[0]);
    await commitSuspendBill(editor);
    const [first] = (await saved()).filter((id) => !before.includes(id));
    await store.addDetailItem(goods[1]);
    const params = { type: 'pending', data: await PendingBillSvc.load(first) } as const;
    if (returns) await editor.reopen(params);
    else await ready(await stack.open(params));
    expect(codes()).toEqual([goods[0].code]);
    const [second] = (await saved()).filter((id) => ![...before, first].includes(id));
    expect((await PendingBillSvc.load(second)).details).toMatchObject([
      { tenantSpuId: goods[1].spuID },
    ]);
    // Taken up once more it has what was added since, and it isn't there for the next customer.
    const current = stack.editors.at(-1);
    await store.addDetailItem(goods[2]);
    await current?.reopen(params);
    expect(codes()).toEqual([goods[0].code, goods[2].code].sort());
    expect(await saved()).toHaveLength(before.length + 2);
    await current?.reopen({ custId: customer.id });
    expect(codes()).toEqual([]);
  },
);

test('the open sale is put aside with a word when a receipt begins an exchange, and isn’t there for the next customer', async () => {
  const say = vi.spyOn(Toast, 'success');
  const count = () => PendingBillSvc.count(BillType.SALE);
  const before = await count();
  const bill = ask('vx-rofa-getBillFull', { id: sellToSomebody('exchanged') });
  const [, params] = exchangeSale(bill, new Map([[bill.details[0].id, 1]]));
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[1]);
  await editor.reopen(params);
  expect(store.detailItems.map(({ num }) => num)).toEqual([-1]);
  expect(say).toHaveBeenCalledWith('刚才那单已挂单');
  expect(await count()).toBe(before + 1);
  // One receipt after the other: the first exchange waits, too, but for its coupons.
  runInAction(() => {
    store.promotions.usedCoups = [{ coupId: 1, mineId: 1 }] as never;
  });
  await editor.reopen(exchangeSale(bill, new Map([[bill.details[0].id, 1]]))[1]);
  expect(await count()).toBe(before + 2);
  expect(told().at(-1)).toContain('不保留已选的优惠券');
  store.reset();
  await editor.reopen();
  expect(codes()).toEqual([]);
});

test('without the right to the shop’s price nobody sells', async () => {
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValueOnce(false);
  const load = vi.spyOn(store.promotions, 'load');
  const editor = await stack.open();
  expect(told()).toEqual(['没有零售价权限，无法开单']);
  expect(load).not.toHaveBeenCalled();
  await answer('确定');
  expect(stack.names()).toEqual([]);
  expect(editor.isReady).toBe(false);
});

const refusal = '没有会员价权限，无法开单';
const usual = (default_stdprice: string) => setParameters({ default_stdprice });

/** A clerk who may use one price type, at which the shop sells. */
async function sellAtRetailOnly() {
  onTestFinished(() => usual('1'));
  const { features } = stores.commonStore;
  onTestFinished(() =>
    runInAction(() => {
      stores.commonStore.features = features;
    }),
  );
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  onTestFinished(() => vi.mocked(stores.userStore.isBoss).mockRestore());
  runInAction(() => {
    stores.commonStore.features = [{ id: Features.goods.stdprice1 }];
  });
  await usual('1');
}

test.each([
  ['after it', false],
  ['in its place', true],
])(
  'a sale that has begun is finished without that right, the next one isn’t begun: %s',
  async (_next, left) => {
    await sellAtRetailOnly();
    const begun = await stack.open();
    await ready(begun);
    await store.addDetailItem(goods[0]);
    await usual('2');
    expect([told(), store.goodsPriceType]).toEqual([[], 1]);
    if (left) {
      await begun.reopen({ custId: customer.id });
    } else {
      store.reset();
      EventBus.emit(EventTypes.BILL_AGAIN);
    }
    expect(await answer('确定')).toBe(refusal);
    expect(stack.names()).toEqual([]);
    begun.close();
    await usual('1');
    await ready(await stack.open());
    expect(codes()).toEqual(left ? [goods[0].code] : []);
  },
);

test('a page that waits for its next sale is no way around that right', async () => {
  await sellAtRetailOnly();
  const waiting = await stack.open();
  await ready(waiting);
  await store.buyer.choose(customer);
  await usual('2');
  expect(await answer('确定')).toBe(refusal);
  SmartScannerSvc.dispatch(String(goods[0].barcode));
  expect([stack.names(), waiting.hasUnsavedWork]).toEqual([[], false]);
});

test('who is logged out beside an empty sale hears nothing of rights', async () => {
  await ready(await stack.open());
  const { userStore } = stores;
  const { user } = userStore;
  const enter = (who: typeof user) =>
    runInAction(() => {
      userStore.user = who;
    });
  onTestFinished(() => enter(user));
  enter(null);
  expect(told()).toEqual([]);
});

test.each([
  ['that can’t be loaded', 11, '没有网络'],
  ['of another shop', 12, '其他门店的单据，请切换到该门店后操作'],
])('a saved bill %s isn’t opened for changes', async (_reason, shopId, message) => {
  const data = new BillModel({ id: 4711, ver: 1, shopId } as BillFullMain);
  runInAction(() => {
    data.details = [{ tenantSpuId: goods[0].spuID, colorId: 1, sizeId: 1, num: 1 }];
  });
  const load = vi.spyOn(GoodsSvc, 'batchFetchGoodsItem').mockRejectedValue(new Error('没有网络'));
  await stack.open({ type: 'edit', data });
  await vi.waitFor(() => expect(stack.names()).toEqual([]));
  load.mockRestore();
  expect(told()).toEqual([message]);
  expect(store.type).toBe('add');
});

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
};

/** Starts an activity on the first goods; the answer ends it. */
function startActivity(fields: object, spuFields?: object) {
  const dates = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
  const spuList = [{ spuId: goods[0].spuID, ...spuFields }];
  const all = { shopIds: '-1', ...dates, spuRange: 3, spuList, ...fields };
  const { id } = insert('activity', all, session());
  return () => update('activity', id, { flag: -1 }, session());
}

const startDiscount = () => startActivity({ actType: 9 }, { execVal: { execType: 1, execNum: 8 } });

const shares = () => store.detailItems.map(({ showDiscount }) => showDiscount);

test('goods get the promotions that arrive after them', async () => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  const scanFirst = () =>
    vi.spyOn(store.promotions, 'load').mockImplementationOnce(async () => {
      await store.addDetailItem(goods[0]);
      expect(shares()).toEqual([1]);
    });
  await store.addDetailItem(goods[1]);
  scanFirst();
  await commitSuspendBill(editor);
  expect(shares()).toEqual([0.8]);

  // Something else was saved above this sale.
  EventBus.emit(EventTypes.BILL_AGAIN, true);
  expect(shares()).toEqual([0.8]);
  store.reset();
  scanFirst();
  EventBus.emit(EventTypes.BILL_AGAIN, true);
  await vi.waitFor(() => expect(shares()).toEqual([0.8]));
  end();
});

test('an offer whose answer was lost is read until it is there, and asked about before the payment', async () => {
  const end = startDiscount();
  const load = vi.spyOn(ActivitySvc, 'timeLimitDiscounts').mockRejectedValueOnce(new Error());
  await ready(await stack.open());
  await store.addDetailItem(goods[0]);
  expect(shares()).toEqual([0.8]);
  store.reset();
  stack.close();

  load.mockRejectedValue(new Error('offline'));
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0]);
  await store.addDetailItem(goods[1]);
  const own = store.detailItems.find(({ goodsItem }) => goodsItem.spuID === goods[1].spuID);
  runInAction(() => Object.assign(own as object, { realPrice: 1 }));
  const paying = onBottomButtonClick(editor);
  expect(await answer('取消')).toContain('优惠活动未能读取');
  await paying;
  expect(stack.opened).toEqual([]);

  load.mockRestore();
  await onBottomButtonClick(editor);
  expect(stack.opened).toHaveLength(1);
  expect(shares()).toContain(0.8);
  expect(own?.realPrice).toBe(1);
  end();
});

test('what a customer paid last is read again, and its lack is asked about before the payment', async () => {
  const { enableLastPrice } = stores.commonStore;
  const sellAtLastPrice = (isOn: boolean) =>
    runInAction(() => Object.assign(stores.commonStore, { enableLastPrice: isOn }));
  sellAtLastPrice(true);
  const read = vi.spyOn(BillApiSvc, 'fetchLastPrice').mockRejectedValue(new Error('offline'));
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0]);
  await store.buyer.choose(customer);
  await store.addDetailItem(goods[1]);
  expect(store.details.size).toBe(2);
  const paying = onBottomButtonClick(editor);
  expect(await answer('取消')).toContain('优惠活动未能读取');
  await paying;

  read.mockRestore();
  vi.spyOn(BillApiSvc, 'fetchLastPrice').mockRejectedValueOnce(new Error('one lost answer'));
  await store.buyer.choose(customer);
  await onBottomButtonClick(editor);
  expect(stack.opened).toHaveLength(1);
  sellAtLastPrice(enableLastPrice);
});

test('activities that couldn’t be read for the bill as it is are asked about before the payment', async () => {
  const execVal = { execType: 22, execOther: [{ num: 1, value: 1 }] };
  const end = startActivity({ actType: 8, ruleType: 2, execVal });
  const match = vi.spyOn(ActivitySvc, 'match');
  const editor = await stack.open();
  await ready(editor);
  match.mockRejectedValueOnce(new Error('offline'));
  await store.addDetailItem(goods[0]);
  await store.promotions.match();
  expect(store.promotions.reachedActs).toHaveLength(1);

  match.mockRejectedValue(new Error('offline'));
  store.reset();
  await editor.billAgainHandler();
  await store.addDetailItem(goods[0]);
  store.promotions.match();
  const paying = onBottomButtonClick(editor);
  expect(await answer('取消')).toContain('优惠活动未能读取');
  await paying;
  expect([store.promotions.reachedActs.length, stack.opened.length]).toEqual([0, 0]);

  match.mockRestore();
  await onBottomButtonClick(editor);
  expect([store.promotions.reachedActs.length, stack.opened.length]).toEqual([1, 1]);
  end();
});

test('coupons that couldn’t be read aren’t shown as none', async () => {
  const editor = await stack.open();
  await ready(editor);
  const { navigation } = editor;
  const offer = { title: '满减券', execDto: { execType: 5, execNum: 1 }, groupValueLimit: 0 };
  insert('custCoupon', { ...offer, effectiveDate: '2020-01-01', custId: customer.id }, session());
  await chooseCustomer(store, customer);
  const read = vi.spyOn(BillApiSvc, 'fetchUsableCoupons').mockRejectedValue(new Error('没有网络'));
  await store.addDetailItem(goods[0]);
  store.promotions.match();
  await onSelectCoupons({ store, navigation });
  expect([told().at(-1), stack.opened.length]).toEqual(['没有网络', 0]);
  read.mockRestore();
  await onSelectCoupons({ store, navigation });
  const [[name, params]] = stack.opened as [string, { coups: { usableCoups: object[] } }][];
  expect([name, params.coups.usableCoups.length > 0]).toEqual(['CouponsSelectScreen', true]);
});

test('what is scanned while a bill is put aside goes onto the next one', async () => {
  const editor = await stack.open();
  await ready(editor);
  const { saveSaleBill } = BillApiSvc;
  const save = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementationOnce(async (form) => {
    SmartScannerSvc.dispatch(String(goods[1].barcode));
    await new Promise((resolve) => setTimeout(resolve, 50));
    return saveSaleBill(form);
  });
  SmartScannerSvc.dispatch(String(goods[0].barcode));
  await commitSuspendBill(editor);
  await vi.waitFor(() => expect(codes()).toEqual([goods[1].code]));
  expect(save.mock.lastCall?.[0]).toMatchObject({
    jsonParam: { details: [{ spuCode: goods[0].code }] },
  });

  // Who doesn't wait for the answer may make another bill.
  save.mockImplementationOnce(async (form) => {
    editor.close();
    await ready(await stack.open());
    await store.addDetailItem(goods[2]);
    return saveSaleBill(form);
  });
  await commitSuspendBill(editor);
  expect(codes()).toEqual([goods[2].code]);
  save.mockRestore();
});

test('time-limited discounts hold for today', async () => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0]);
  await changeBusinessDate(editor, new Date(2026, 0, 2));
  expect(shares()).toEqual([1]);
  expect(told()).toEqual(['营业日期已变更，限时折扣不再生效，请核对价格']);
  const load = vi.spyOn(store.promotions, 'load').mockRejectedValueOnce(new Error('lost answer'));
  await changeBusinessDate(editor, new Date());
  expect(shares()).toEqual([0.8]);

  // The next bill has them too.
  load.mockRejectedValueOnce(new Error('lost answer'));
  await commitSuspendBill(editor);
  await store.addDetailItem(goods[0]);
  expect(shares()).toEqual([0.8]);
  load.mockRestore();
  end();
});

test('a sale of yesterday whose sum is another one today stays on the bill and says so', async () => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  await changeBusinessDate(editor, new Date(Date.now() - 24 * 60 * 60_000));
  await store.addDetailItem(goods[0]);
  const { salesMoney } = store;
  const isMeant = editor.isDateMeant();
  await answer('改为今天');
  expect(await isMeant).toBe(false);
  expect(store.salesMoney).toBe(salesMoney * 0.8);
  expect(told().at(-1)).toBe(
    `今天的活动与开单当天不同，金额已从${moneyText(salesMoney)}变为${moneyText(salesMoney * 0.8)}，请核对后再收款`,
  );
  expect(await editor.isDateMeant()).toBe(true);
  end();
});

test('a sale of yesterday isn’t paid without today’s offers because they couldn’t be read', async () => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  await changeBusinessDate(editor, new Date(Date.now() - 24 * 60 * 60_000));
  await store.addDetailItem(goods[0]);
  const load = vi.spyOn(store.promotions, 'load').mockRejectedValue(new Error('lost answer'));
  const isMeant = editor.isDateMeant();
  await answer('改为今天');
  expect(await answer('取消')).toContain('优惠活动未能读取');
  expect(await isMeant).toBe(false);
  load.mockRestore();
  end();
});

/** The application ends in the middle of a sale, and starts again. */
async function restart() {
  await store.keepDraft();
  stack.end();
  store.reset();
  stack = openSaleStack();
  return stack.open();
}

async function suspendAndTakeUp(editor: SaleEditorSession) {
  await commitSuspendBill(editor);
  const [{ id }] = await PendingBillSvc.list(BillType.SALE, '');
  editor.close();
  return stack.open({ type: 'pending', data: await PendingBillSvc.load(id) });
}

test.each([
  ['a draft', restart],
  ['a suspended one', suspendAndTakeUp],
])('a sale of another day that comes back as %s gets no offers of today', async (_what, leave) => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[1]);
  await changeBusinessDate(editor, new Date(2026, 0, 2));
  const again = await leave(editor);
  await ready(again);
  expect(store.date).toBe('2026-01-02');
  await store.addDetailItem(goods[0]);
  expect(shares()).toEqual([1, 1]);
  await changeBusinessDate(again, new Date());
  expect(shares().sort()).toEqual([0.8, 1]);
  await store.dropDraft();
  end();
});

test('a price that somebody agreed on outlives another day and the way back', async () => {
  const end = startDiscount();
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0]);
  await store.addDetailItem(goods[1]);
  const agree = (price: number) =>
    runInAction(() => {
      for (const line of store.detailItems) line.realPrice = price;
    });
  agree(50);
  await changeBusinessDate(editor, new Date(2026, 0, 2));
  expect(store.salesMoney).toBe(100);
  agree(40);
  await changeBusinessDate(editor, new Date());
  expect(store.salesMoney).toBe(80);
  end();
});

test('a promotion that holds prices gives way to the discount once it is off, on its own goods only', async () => {
  const end = startActivity({
    actType: 8,
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: 1, value: 1 }] },
  });
  await setParameters({ sales_use_lastsaleprice: '1', full_reduction_model: '0' });
  await ready(await stack.open());
  await store.addDetailItem(goods[0]);
  await store.addDetailItem(goods[1]);
  store.updateDiscount(0.8);
  const other = store.detailItems.find(({ goodsItem }) => goodsItem.spuID === goods[1].spuID);
  runInAction(() => Object.assign(other as object, { realPrice: other?.price }));
  expect(shares()).toEqual([1, 1]);
  vi.spyOn(store.prices, 'loadLastPrices').mockRejectedValueOnce(new Error('offline'));
  const act = store.promotions.acts.fullReduction.find(
    ({ spuList }) => spuList?.[0].spuId === goods[0].spuID,
  );
  if (!act) throw new Error('not running');
  await switchPromotion(store, act, false);
  expect(shares().sort()).toEqual([0.8, 1]);
  await switchPromotion(store, act, true);
  expect(shares()).toEqual([1, 1]);
  await setParameters({ sales_use_lastsaleprice: '0', full_reduction_model: '1' });
  end();
});

test('who has suspended bills is reminded of them, unless goods came meanwhile', async () => {
  const editor = await stack.open();
  await ready(editor);
  await chooseCustomer(store, customer);
  await store.addDetailItem(goods[0]);
  await commitSuspendBill(editor);
  for (const scans of [true, false]) {
    await chooseCustomer(store, customer);
    await vi.waitFor(() => expect(told()).toEqual([`${customer.name}有1条挂单待解挂`]), 3000);
    if (scans) await store.addDetailItem(goods[1]);
    await answer('去解挂');
    await new Promise((resolve) => setTimeout(resolve));
    const params = { billType: 'sale', custId: customer.id };
    expect(stack.opened).toEqual(scans ? [] : [['BillPendingScreen', params]]);
    store.reset();
  }
});

test('who suspends a bill and gets no answer hears that it may stand among the others', async () => {
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0]);
  const send = vi.spyOn(store, 'suspend');
  send.mockRejectedValueOnce(new KZError(NetErrorType.TimeOut, '请求超时'));
  await commitSuspendBill(editor);
  expect([told().join(), store.details.size]).toEqual([t('saveUnclear'), 1]);
  store.reset();
});

test('goods scanned right after a customer was chosen get his prices unasked', async () => {
  await ready(await stack.open());
  const scanMeanwhile = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  scanMeanwhile.mockImplementationOnce(async () => {
    await store.addDetailItem(goods[0]);
    return { data: { discount: 0.9 } } as never;
  });
  await chooseCustomer(store, customer);
  expect(told()).toEqual([]);
  expect(shares()).toEqual([0.9]);

  scanMeanwhile.mockResolvedValueOnce({ data: { discount: 0.7 } } as never);
  const change = chooseCustomer(store, { ...customer, id: customer.id + 1 });
  await answer('保持原价');
  await change;
  expect(shares()).toEqual([0.9]);
});

test('a coupon that was chosen counts again once the goods reach its amount again', async () => {
  await ready(await stack.open());
  await chooseCustomer(store, customer);
  await store.addDetailItem(goods[0], 2);
  const groupValueLimit = store.salesMoney * 0.6;
  const terms = { execDto: { execType: 5, execNum: 30 }, groupValueLimit };
  const coupon = { ...terms, effectiveDate: '2020-01-01', custId: customer.id, title: '满减券' };
  const { id } = insert('custCoupon', coupon, session());
  await store.buyer.load();
  await store.promotions.match();
  runInAction(() => {
    const { usableCoups = [] } = store.customer ?? {};
    store.promotions.usedCoups = usableCoups.filter(({ mineId }) => mineId === id);
  });
  const comesOff = (money: number) =>
    vi.waitFor(() => expect(store.promotions.coupMoney).toBe(money), 3000);
  await comesOff(30);
  const changeTo = (num: number) => {
    const [line] = store.detailItems;
    store.updateDetailItem(BillDetailItem.copy(line, { num }));
  };
  changeTo(1);
  await comesOff(0);
  changeTo(2);
  await comesOff(30);
  changeTo(1);
  await comesOff(0);
  // Whoever chooses none himself doesn't get it back.
  runInAction(() => {
    store.promotions.usedCoups = [];
  });
  changeTo(2);
  await store.promotions.settle();
  expect(store.promotions.couponKeys).toEqual([]);
});

test('of coupons that don’t go together the first one stays, and the cashier hears what leaves the bill', async () => {
  const execDto = { execType: 5, execNum: 20 };
  const offer = { execDto, effectiveDate: '2020-01-01', custId: customer.id };
  const toast = vi.spyOn(Toast, 'show');
  await ready(await stack.open());
  await chooseCustomer(store, customer);
  await store.addDetailItem(goods[0]);
  const ids = [0, store.salesMoney - 10, store.salesMoney - 5].map((groupValueLimit, place) => {
    const coupon = { ...offer, title: `满减券${place}`, groupValueLimit };
    return insert('custCoupon', coupon, session()).id;
  });
  await store.buyer.load();
  await store.promotions.match();
  const choose = (...places: number[]) =>
    runInAction(() => {
      const { usableCoups = [] } = store.customer ?? {};
      const chosen = places.map((place) => ids[place]);
      store.promotions.usedCoups = chosen.flatMap(
        (id) => usableCoups.find(({ mineId }) => mineId === id) ?? [],
      );
    });
  // Whatever was ticked first, the one with the higher limit counts first.
  choose(0, 1);
  await vi.waitFor(() => expect(store.promotions.coupMoney).toBe(40), 3000);
  choose(1, 2);
  await vi.waitFor(() => expect(store.promotions.coupMoney).toBe(20), 3000);
  expect(store.promotions.usedCoups.map(({ mineId }) => mineId)).toEqual([ids[1]]);
  expect(toast.mock.lastCall?.[0]).toBe('优惠券“满减券2”不能与已选的优惠券同时使用');
  store.updateDiscount(0.5);
  await vi.waitFor(() => expect(store.promotions.coupMoney).toBe(0), 3000);
  expect(store.promotions.usedCoups).toEqual([]);
  expect(toast.mock.lastCall?.[0]).toBe('优惠券“满减券1”不能用于本单，请重新选择');
  toast.mockRestore();
});

test('an empty bill and goods that the customer never bought aren’t paid without a word', async () => {
  await setParameters({ sales_check_backnum: '1' });
  const editor = await stack.open();
  await ready(editor);
  await onBottomButtonClick(editor);
  expect(told()).toEqual(['请先选择货品']);

  await chooseCustomer(store, customer);
  await store.addDetailItem(goods[2], -1);
  const paying = onBottomButtonClick(editor);
  await vi.waitFor(() => expect(told().at(-1)).toContain(`款号:${goods[2].code}`));
  expect(stack.opened).toEqual([]);
  await answer('继续');
  await paying;
  expect(stack.opened[0]).toMatchObject(['BillPayingScreen', { store, type: 'sale' }]);
  await setParameters({ sales_check_backnum: '0' });
});

test('without a price of its type goods cost the retail price, and what has none is asked about', async () => {
  const editor = await stack.open();
  await ready(editor);
  store.setPriceType(3);
  const bare = { price1: 70, price3: 0 };
  await store.addDetailItem(GoodsItem.copy(goods[0], bare));
  await store.addDetailItem(GoodsItem.copy(goods[1], { price1: 0, price3: 0 }));
  const [free, shirt] = store.detailItems;
  expect([shirt.price, free.price]).toEqual([70, 0]);
  const row = { isGift: false, actDisable: false };
  expect(lineMarks(store, shirt, row)).toContain('retailPriceMark');
  runInAction(() => shirt.updateGoods({ repFlag: 1 }));
  expect(ownLineMarks(store, shirt, row)).toEqual(['retailPriceMark', 'boughtBefore']);
  const paying = onBottomButtonClick(editor);
  expect(await answer('去填写')).toContain(
    `没有价格，将以0价格销售，是否继续？\n${goods[1].name}，款号:${goods[1].code}`,
  );
  await paying;
  expect(stack.opened).toMatchObject([['BillDetailEditor', { item: free }]]);
  const { hasPermission } = PermissionSvc;
  const rights = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.sale.modifyPrice && hasPermission(right));
  const askingSomebody = onBottomButtonClick(editor);
  await answer('取消');
  await askingSomebody;
  rights.mockRestore();
  expect(stack.opened).toHaveLength(1);
  const givingAway = onBottomButtonClick(editor);
  await answer('继续');
  await givingAway;
  expect(stack.opened[1][0]).toBe('BillPayingScreen');
});

function sellToSomebody(hashKey: string, compId = 0) {
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId, price1: price }] = goods;
  const piece = { tenantSpuId, colorId, sizeId, price, realPrice: price, num: 1, money: price };
  const [cash] = records('account', { name: '现金', shopId: 11 }, BOSS);
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey, compId, shopId: stores.commonStore.shopId, totalMoney: price },
    details: [piece],
    payways: [{ typeId: 1, accountId: cash.id, money: price, payFlag: 1 }],
    fin: {},
  }).val;
}

test('what comes back of a receipt brings what was paid for it, also where nobody answers when its customer is named', async () => {
  const bill = ask('vx-rofa-getBillFull', { id: sellToSomebody('named later') });
  const [, params] = exchangeSale(bill, new Map([[bill.details[0].id, 1]]));
  await ready(await stack.open(params as SaleEditorParams));
  const paid = store.totalMoney;
  const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
  const readPrice = vi.spyOn(BillApiSvc, 'fetchReturnPrice').mockRejectedValue(timeOut);
  const readTerms = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  readTerms.mockResolvedValueOnce({ data: { discount: 0.9 } } as never);
  await chooseCustomer(store, customer);
  expect([store.isReturn, store.totalMoney]).toEqual([true, paid]);
  readPrice.mockRestore();
  readTerms.mockRestore();
});

test('goods without a receipt come back on the sale of these days that they are from, or are said to be others', async () => {
  const billId = sellToSomebody('to somebody');
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0], -1);
  const pages = () => stack.opened.map(([name]) => name);
  const unanswered = onBottomButtonClick(editor);
  await leaveUnanswered();
  await unanswered;
  expect(pages()).toEqual([]);
  const leaving = onBottomButtonClick(editor);
  expect(await answer('按原单退')).toContain('同样的货品');
  await leaving;
  expect(stack.opened).toEqual([['SaleBillDetailsV2Screen', { billId }]]);
  const paying = onBottomButtonClick(editor);
  await answer('不是这件');
  await paying;
  expect(pages()).toEqual(['SaleBillDetailsV2Screen', 'BillPayingScreen']);
  await onBottomButtonClick(editor);
  expect(pages()).toHaveLength(3);
});

test('a stranger’s goods may be from a sale to a customer, who is named', async () => {
  const id = sellToSomebody('to a customer', customer.id);
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0], -1);
  const paying = onBottomButtonClick(editor);
  expect(await answer('按原单退')).toContain(`客户：${customer.name}`);
  await paying;
  ask('vx-rofa-cancellationBill', { id });
});

test.each([
  ['was refunded on its page, and the next sale begins where this one stands', 'page', true, []],
  ['was refunded on its page, and the next sale begins on another', 'page', false, []],
  ['is refunded on a new bill', 'bill', false, []],
  ['was only looked at', '', false, [-1]],
])(
  'goods without a receipt wait only for who hasn’t got his money yet: their sale %s',
  async (what, refundedOn, returns, left) => {
    const id = sellToSomebody(what);
    const editor = await stack.open();
    await ready(editor);
    await store.addDetailItem(goods[0], -1);
    const leaving = onBottomButtonClick(editor);
    await answer('按原单退');
    await leaving;
    const nums = () => store.detailItems.map(({ num }) => num);
    if (refundedOn === 'page') ask('vx-rofa-cancellationBill', { id });
    if (refundedOn === 'bill') {
      const bill = ask('vx-rofa-getBillFull', { id });
      const [, params] = exchangeSale(bill, new Map([[bill.details[0].id, 1]]));
      await ready(await stack.open(params as SaleEditorParams));
      expect(nums()).toEqual([-1]);
      await store.startAfresh();
    }
    if (returns) await editor.reopen();
    else await ready(await stack.open());
    expect(nums()).toEqual(left);
  },
);

test.each([
  ['stands open', false],
  ['was put aside', true],
])(
  'goods whose receipt turns up later are paid for once, though their return %s',
  async (where, isPutAside) => {
    const id = sellToSomebody(`found later, ${where}`);
    const suspended = async () =>
      (await PendingBillSvc.list(BillType.SALE, '')).map((one) => one.id);
    const before = await suspended();
    const editor = await stack.open();
    await ready(editor);
    await store.addDetailItem(goods[0], -1);
    await store.lastSale.follow();
    if (isPutAside) await commitSuspendBill(editor);
    ask('vx-rofa-cancellationBill', { id });
    const [pendId] = (await suspended()).filter((one) => !before.includes(one));
    if (isPutAside) {
      await editor.reopen({ type: 'pending', data: await PendingBillSvc.load(pendId) });
    }
    await onBottomButtonClick(editor);
    expect([stack.opened, store.isEmpty]).toEqual([[], true]);
    await vi.waitFor(async () => expect(await suspended()).toEqual(before));
  },
);

test('a return that was said to be of other goods waits as it is, whatever comes back with that sale', async () => {
  const id = sellToSomebody('of others');
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0], -1);
  const paying = onBottomButtonClick(editor);
  await answer('不是这件');
  await paying;
  const { val } = (await store.suspend()).data;
  ask('vx-rofa-cancellationBill', { id });
  await editor.reopen({ type: 'pending', data: await PendingBillSvc.load(val) });
  await store.lastSale.follow();
  expect(store.detailItems.map(({ num }) => num)).toEqual([-1]);
});

/** Takes up a return that was put aside, and goes to the sale that it is from. */
async function goToSaleOf(what: string, others: number[] = []) {
  const id = sellToSomebody(`suspended, ${what}`);
  const suspended = async () => (await PendingBillSvc.list(BillType.SALE, '')).map((one) => one.id);
  const before = await suspended();
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0], -1);
  for (const num of others) await store.addDetailItem(goods[1], num);
  await commitSuspendBill(editor);
  const left = async () => (await suspended()).filter((one) => !before.includes(one));
  const [pendId] = await left();
  const takeUp = async () =>
    editor.reopen({ type: 'pending', data: await PendingBillSvc.load(pendId) });
  await takeUp();
  const leaving = onBottomButtonClick(editor);
  await answer('按原单退');
  await leaving;
  return { id, editor, takeUp, left };
}

test('goods that are taken for others go along to the sale that these are from, as they were agreed', async () => {
  const before = await PendingBillSvc.count(BillType.SALE);
  const bill = ask('vx-rofa-getBillFull', { id: sellToSomebody('for something else') });
  const editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(goods[0], -1);
  await store.addDetailItem(goods[1], 2);
  await store.buyer.choose(customer);
  runInAction(() => {
    store.rem = 'for her sister';
    store.details.get(store.detailsKey(goods[1], 2))?.costLike({ realPrice: 7, isTyped: true });
  });
  const leaving = onBottomButtonClick(editor);
  await answer('按原单退');
  await leaving;
  await editor.reopen(exchangeSale(bill, new Map([[bill.details[0].id, 1]]))[1]);
  expect(store.detailItems.map(({ num }) => num).sort()).toEqual([-1, 2]);
  expect(store.detailItems.find(({ num }) => num > 0)).toMatchObject({
    realPrice: 7,
    isTyped: true,
  });
  expect([store.customer?.id, store.rem]).toEqual([customer.id, 'for her sister']);
  expect(store.looseReturns).toEqual([]);
  expect(await PendingBillSvc.count(BillType.SALE)).toBe(before);
});

test.each([
  ['it is left', false, [], []],
  ['it is put aside once more', true, [], []],
  ['it is put aside once more, with others', true, [-1], [-1]],
])(
  'a suspended return isn’t there to be paid out again when its goods have come back with their sale: %s',
  async (what, isPutAside, others, rest) => {
    const { id, editor, takeUp, left } = await goToSaleOf(what, others);
    if (isPutAside) await commitSuspendBill(editor);
    ask('vx-rofa-cancellationBill', { id });
    if (isPutAside) await takeUp();
    await editor.reopen({ custId: customer.id });
    await vi.waitFor(async () => {
      const bills = await Promise.all((await left()).map((one) => PendingBillSvc.load(one)));
      expect(bills.flatMap(({ details }) => details.map(({ num }) => num))).toEqual(rest);
    });
  },
);

test('a suspended return of which nothing is left makes room for the next sale, whoever that is for', async () => {
  const { id, editor } = await goToSaleOf('for somebody');
  await store.buyer.choose(customer);
  ask('vx-rofa-cancellationBill', { id });
  await store.lastSale.follow();
  expect([store.type, store.customer, editor.params.data]).toEqual(['add', null, undefined]);
});

test('a scan of stopped goods says so, and takes them into use again where one may', async () => {
  await ready(await stack.open());
  const spuRange = { tenantSpuIds: String(goods[0].spuID) };
  ask('vx-dres-spu-disableByWhere', { spuRange });
  await DbSyncSvc.execTask('dres_style', true);
  SmartScannerSvc.dispatch(String(goods[0].barcode));
  expect(await answer('启用')).toBe(`${goods[0].name}（${goods[0].code}）已停用`);
  await vi.waitFor(() => expect(codes()).toEqual([goods[0].code]));
});

test('a card that is scanned among the goods says who buys, and a code that nobody knows brings no one', async () => {
  const holder = ask('vx-mdm-saveCustomer', { userName: '王女士', mobile: '13900001234' }).val;
  await ready(await stack.open());
  const scan = vi.spyOn(ScanSvc.shared(), 'scan').mockResolvedValue();
  onTestFinished(() => scan.mockRestore());
  onScanCode(store);
  const [camera] = scan.mock.calls[0];
  await camera.initSetup();
  expect(codeTypes(camera)).toContain('qr');
  expect(camera.ignores('https://maker.example/dress')).toBe(true);

  const count = () => records('sc_user_cust', {}, BOSS).length;
  const before = count();
  await expect(camera.parse('8899001')).rejects.toThrow('8899001');
  expect(await camera.parse('13900001234')).toBe(true);
  expect(store.customer?.id).toBe(holder);

  store.reset();
  SmartScannerSvc.dispatch('8899001');
  SmartScannerSvc.dispatch('13900001234');
  await vi.waitFor(() => expect(store.customer?.id).toBe(holder));
  expect(told()).toEqual([expect.stringContaining('8899001')]);
  expect([count(), store.details.size]).toEqual([before, 0]);
});

test('what the camera did with the last piece is no matter when it is opened again', async () => {
  await ready(await stack.open());
  const scan = vi.spyOn(ScanSvc.shared(), 'scan').mockResolvedValue();
  onTestFinished(() => scan.mockRestore());
  for (const kind of ['reduction', 'gift'] as const) {
    onScanCode(store);
    store.scanType = kind;
    onScanCode(store);
    await scan.mock.lastCall?.[0].parse(String(goods[0].barcode));
  }
  expect(store.detailItems.map(({ num }) => num)).toEqual([2]);
  expect(store.giftDetails.size).toBe(0);
});

test('a member’s code that nobody holds can bring a new customer', async () => {
  await ready(await stack.open());
  const dealt = dealVipCode(store, '7700123');
  await answer('新建');
  await dealt;
  expect(store.customer?.name).toBe('会员0123');
});

test('a customer who comes only to pay is led to the payment of what he chose', async () => {
  const settles = { billIds: '7', balance: -50 };
  await ready(await stack.open({ custId: customer.id, settles }));
  await vi.waitFor(() => expect(stack.opened.map(([name]) => name)).toContain('BillPayingScreen'));
  expect([store.customer?.id, store.totalMoney, store.isEmpty]).toEqual([customer.id, 50, false]);
});

test('what a customer has follows what she pays beside the sale', async () => {
  await ready(await stack.open({ custId: customer.id }));
  const has = () => Number(store.customer?.balance);
  await vi.waitFor(() => expect(has()).not.toBeNaN());
  const sum = has() + 60;
  addFlows(-1, store.date, [{ what: 'stored', a: customer.id, num: 60 }]);
  EventBus.emit(EventTypes.SYNC_SALE);
  await vi.waitFor(() => expect(has()).toBe(sum));
});
