import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert, records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { BillType } from '../bill/BillType';
import type { BillModel } from '../bill/editor/BillModel';
import type { CoreBillEditorStore } from '../bill/editor/CoreBillEditorStore';
import type { LoadedBill } from '../bill/editor/LoadedBill';
import { saveOnce } from '../bill/editor/saveOnce';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { settleDirectly } from '../bill/paying/settle/settleDirectly';
import type { UsedVoucher } from '../bill/paying/vouchers/VerifyCouponsStore';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { CustomerQuery } from '../db/CustomerQuery';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { ProviderQuery } from '../db/ProviderQuery';
import { NetClient } from '../net/NetClient';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';
import { anotherDevice } from './anotherDevice';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

interface Case {
  /** The server's method that loses its answer. */
  method: string;
  kind: Kind;
  type: BillType;
  open(): CoreBillEditorStore;
  fill(store: never): Promise<void>;
  /** A part of how it is paid, chosen on the page for it. */
  pay?(page: BillPayingScreenStore): void;
  /** How somebody else takes it back. */
  cancel: string;
}

let shirt: GoodsItem;
let coat: GoodsItem;
let customer: { id: number; name: string };
let supplier: { id: number; name: string };
let voucher: UsedVoucher['coupon'];

const alert = vi.spyOn(AppAlert, 'alert');

const sale = (isOrder = false) =>
  runInAction(() => Object.assign(new SaleEditorStore(), { isOrder }));
const purchase = (isOrder = false) =>
  runInAction(() => Object.assign(new PurchaseEditorStore(), { isOrder }));

async function sell(store: SaleEditorStore) {
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
}

async function buy(store: PurchaseEditorStore) {
  runInAction(() => {
    store.customer = supplier;
  });
  await store.addDetailItem(shirt);
}

const transfer = (isChainTransfer = false) => {
  const store = new TransfersEditorStore();
  store.setKind({ isChainTransfer });
  return store;
};

async function move(store: TransfersEditorStore) {
  const [shop] = store.isChainTransfer ? await store.otherShops() : [{ id: 12, name: '万象城店' }];
  store.setShop(shop);
  await store.addDetailItem(shirt);
}

const CASES: Record<string, Case> = {
  'a sale': {
    method: 'vx-rofa-saveBill',
    kind: 'sale',
    type: BillType.SALE,
    open: sale,
    fill: sell,
    cancel: 'vx-rofa-cancellationBill',
  },
  'a sale with a group-buy voucher': {
    method: 'vx-rofa-saveBill',
    kind: 'sale',
    type: BillType.SALE,
    open: sale,
    fill: sell,
    pay: (page) => page.setPlatformCoupons([{ coupon: voucher, useCount: 1 }]),
    cancel: 'vx-rofa-cancellationBill',
  },
  'an order with a deposit': {
    method: 'vx-rofa-saveSaleOrder',
    kind: 'order',
    type: BillType.ORDER,
    open: () => sale(true),
    fill: sell,
    pay: (page) => page.setAmount(page.bill.accounts.items[0], 20),
    cancel: 'vx-rofa-orderCancellation',
  },
  'a purchase': {
    method: 'vx-rofa-savePurchaseBill',
    kind: 'purchase',
    type: BillType.PURCHASE,
    open: purchase,
    fill: buy,
    cancel: 'vx-rofa-cancelPurchaseBill',
  },
  'a transfer': {
    method: 'vx-rofa-saveTransfersBill',
    kind: 'transfer',
    type: BillType.TRANSFERS,
    open: transfer,
    fill: move,
    cancel: 'vx-inv-move-out-bill-cancel',
  },
  'a transfer to another business': {
    method: 'vx-inv-chain-move-out-bill-save',
    kind: 'chainTransfer',
    type: BillType.TRANSFERS,
    open: () => transfer(true),
    fill: move,
    cancel: 'vx-inv-chain-move-bill-cancel',
  },
};

const saved = (kind: Kind) => records(kind, { flag: 1 }, SESSION);

/** Pays the bill, or only saves it; gives its number. */
async function settle(store: CoreBillEditorStore, { type, pay }: Case) {
  if (type === BillType.TRANSFERS) {
    return (await settleDirectly({ store, billType: type, onSaved: () => undefined }))?.data.billNo;
  }
  const page = new BillPayingScreenStore({ store, type } as never, () => true);
  const found = await page.refresh();
  if (found) return found.data.billNo;
  pay?.(page);
  return (await page.onPayingConfirm())?.data.billNo;
}

/** The application is started anew, and its bill is taken up. */
async function restart(store: CoreBillEditorStore, { open }: Case) {
  store.stopTimer();
  const next = open();
  const { formCacheData, originData } = await store.loadCacheData();
  await next.loadDraft(formCacheData as LoadedBill, originData as BillModel);
  return next;
}

async function loseAnswer(own: Case) {
  const store = own.open();
  await store.loadEditor(undefined);
  await own.fill(store as never);
  testControl.set(own.method, { drop: 'after', times: 1 });
  expect(await settle(store, own)).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('没有收到');
  alert.mockClear();
  return store;
}

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  await setParameters({ sales_bill_allow_balance: '1', stored_pay_first: '0' });
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 50, getBarcode: true });
  const isKnownThere = ({ barcode }: GoodsItem) =>
    records('dres_style_detail', { barcode }, { ...SESSION, unitId: 2 }).length > 0;
  [shirt, coat] = goods.filter(isKnownThere);
  const [{ id, userName }] = await CustomerQuery.getCustomerItems();
  customer = { id, name: userName };
  [supplier] = await ProviderQuery.getProviderItems();
  insert(
    'grouponCoupon',
    { code: '8899', title: '代金券', dealMarketPrice: 10, count: 99 },
    SESSION,
  );
  [voucher] = ask('vx-qtr-groupon-findCoupons', { code: '8899' }).rows;
});
beforeEach(() => {
  testControl.reset();
  alert.mockReset();
  // Whoever hears nothing of his bill doesn't try again at once.
  alert.mockImplementation((_title, _message, buttons) => {
    buttons?.[0]?.onPress?.();
  });
});

test.each(Object.entries(CASES))(
  '%s whose answer was lost is there once, for who goes back and after a restart',
  async (_what, own) => {
    for (const isRestarted of [false, true]) {
      const before = saved(own.kind).length;
      const lost = await loseAnswer(own);
      const store = isRestarted ? await restart(lost, own) : lost;
      expect(await settle(store, own)).toBe(saved(own.kind).at(-1)?.billNo);
      expect(saved(own.kind)).toHaveLength(before + 1);
    }
  },
);

test.each(Object.entries(CASES))(
  '%s whose answer was lost and that somebody has cancelled since isn’t called saved, and goes on as a new one',
  async (_what, own) => {
    const before = saved(own.kind).length;
    const store = await restart(await loseAnswer(own), own);
    const { id, billNo } = saved(own.kind).at(-1) ?? {};
    ask(own.cancel, { id });
    await expect(settle(store, own)).rejects.toThrow(`${billNo}上次提交时已保存成功，之后已作废`);
    await store.goOnAsNew();
    expect(await settle(store, own)).not.toBe(billNo);
    expect(saved(own.kind)).toHaveLength(before + 1);
  },
);

test.each(Object.entries(CASES))(
  '%s whose answer was lost and that somebody has changed since says so',
  async (_what, own) => {
    const store = await restart(await loseAnswer(own), own);
    const { id, billNo } = saved(own.kind).at(-1) ?? {};
    update(own.kind, Number(id), { rem: '已与客户核对' }, SESSION);
    expect(await settle(store, own)).toBe(billNo);
    expect(alert.mock.lastCall?.[1]).toContain(`${billNo}已保存成功，之后有人修改过`);
  },
);

test.each(Object.entries(CASES))(
  '%s whose answer was lost can stay, and what was added since goes on as another one',
  async (_what, own) => {
    const before = saved(own.kind).length;
    const store = await restart(await loseAnswer(own), own);
    const { billNo } = saved(own.kind).at(-1) ?? {};
    await store.addDetailItem(shirt, 2);
    await store.addDetailItem(coat);
    alert.mockImplementation((_title, _message, buttons) => {
      (buttons?.find(({ text }) => text === '另开一单') ?? buttons?.at(-1))?.onPress?.();
    });
    const page = {
      navigation: { goBack: vi.fn(), getState: () => ({ routes: [] }) },
      route: {},
      store,
    };
    expect(await saveOnce(page as never, () => settle(store, own))).toBeUndefined();
    // The payment was that of the first one.
    expect(page.navigation.goBack).toHaveBeenCalledTimes(own.type === BillType.TRANSFERS ? 0 : 1);
    expect([...store.details.values()].map(({ num }) => num).sort()).toEqual([1, 2]);
    // Whose it is has to be said anew.
    if (store instanceof SaleEditorStore) await store.buyer.choose(customer);
    expect(await settle(store, own)).not.toBe(billNo);
    expect(saved(own.kind)).toHaveLength(before + 2);
  },
);

test('goods that came after a saved sale have nothing that was agreed with its customer', async () => {
  const own = CASES['a sale'];
  await setParameters({ enable_multiple_stdprice: '1' });
  const lost = sale();
  await lost.loadEditor(undefined);
  await sell(lost);
  const cheaper = Object.assign(lost.goodsDetailItem(shirt), { realPrice: 1, isPriced: true });
  lost.saveDetailItem(cheaper);
  expect(lost.detailItems).toHaveLength(2);
  lost.setPriceType(2);
  lost.updateDiscount(0.5);
  runInAction(() => {
    lost.rem = '熨好再取';
  });
  testControl.set(own.method, { drop: 'after', times: 1 });
  await settle(lost, own);
  const store = (await restart(lost, own)) as SaleEditorStore;
  await store.addDetailItem(coat);
  alert.mockImplementation((_title, _message, buttons) => {
    buttons?.find(({ text }) => text === '另开一单')?.onPress?.();
  });
  const navigation = { goBack: vi.fn(), getState: () => ({ routes: [] }) };
  const page = { navigation, route: {}, store };
  await saveOnce(page as never, () => settle(store, own));
  const lines = store.detailItems.map(({ goodsItem, num, price, realPrice }) => [
    goodsItem.key,
    num,
    realPrice / price,
  ]);
  expect([store.customer, store.rem, lines]).toEqual([null, '', [[coat.key, 1, 1]]]);
  expect(store.goodsPriceType).toBe(1);
  await setParameters({ enable_multiple_stdprice: '0' });
});

test.each(Object.entries(CASES))(
  '%s whose answer was lost is found by its own device, whatever another one has saved since',
  async (_what, own) => {
    const before = saved(own.kind).length;
    const lost = await loseAnswer(own);
    const { billNo } = saved(own.kind).at(-1) ?? {};
    const second = await anotherDevice()(async () => {
      const store = own.open();
      await store.loadEditor(undefined);
      await own.fill(store as never);
      return settle(store, own);
    });
    expect(second).toBe(saved(own.kind).at(-1)?.billNo);
    expect(await settle(await restart(lost, own), own)).toBe(billNo);
    expect(saved(own.kind)).toHaveLength(before + 2);
  },
);
