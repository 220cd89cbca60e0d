import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { AppStorage } from '../core/AppStorage';
import { stores } from '../core/stores';
import { CustomerQuery } from '../db/CustomerQuery';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { ProviderQuery } from '../db/ProviderQuery';
import { StaffQuery } from '../db/StaffQuery';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { CheckBillEditorStore } from '../stock/check/CheckBillEditorStore';
import { ApplyGoodsEditStore } from '../stock/requisition/ApplyGoodsEditStore';
import type { ShopBillStore } from '../stock/shopBills/ShopBillStore';
import { type TransferKind, TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';
import type { BillCustomer } from './editor/BillCustomer';
import { BillModel } from './editor/BillModel';
import type { CoreBillEditorStore } from './editor/CoreBillEditorStore';
import type { LoadedBill } from './editor/LoadedBill';
import { StaffItem } from './editor/StaffItem';
import { SaleEditorStore } from './sale/SaleEditorStore';
import type { SaleForm } from './saleForm';
import { ask, openTestShop, setParameters } from './testShop';

interface Kind {
  open(): CoreBillEditorStore;
  /** Gives each field that only this kind has a value of its own. */
  fill?(store: never): unknown;
  /** Fields that it can't have. */
  lacks?: string[];
  /** It can be put aside for another till. */
  isSuspended?: boolean;
}

let goods: GoodsItem[];
let customer: BillCustomer;
let supplier: BillCustomer;
let staff: StaffItem;
let planId: number;

const sale = (isOrder: boolean): Kind => ({
  open: () => runInAction(() => Object.assign(new SaleEditorStore(), { isOrder })),
  fill(store: SaleEditorStore) {
    runInAction(() => {
      store.generateScore = false;
      store.expectDate = '2031-05-06';
      store.copyOf = 4711;
    });
    if (isOrder) return;
    runInAction(() => {
      store.verifySaleInfo = { billIds: '71,72', balance: 9 };
      store.vouchers.used = [{ coupon: { id: 5, dealMarketPrice: 6 } as never, useCount: 2 }];
      store.scorePayment.pay({ money: 1, score: 100 });
    });
  },
  isSuspended: true,
  lacks: isOrder ? ['usedScore'] : [],
});

const purchase = (kind: { isOrder?: boolean; isWr?: boolean }): Kind => ({
  open() {
    const store = new PurchaseEditorStore();
    store.setKind(kind);
    return store;
  },
  isSuspended: !kind.isOrder && !kind.isWr,
});

const chooseShop = (store: ShopBillStore) => store.setShop({ id: 12, name: '万象城店', unitId: 1 });

const transfer = (kind: TransferKind): Kind => ({
  open() {
    const store = new TransfersEditorStore();
    store.setKind(kind);
    return store;
  },
  fill: chooseShop,
  lacks: ['compId'],
});

const kinds: Record<string, Kind> = {
  'a sale': sale(false),
  'a sale order': sale(true),
  'a purchase': purchase({}),
  'a purchase order': purchase({ isOrder: true }),
  'a return to a wholesaler': purchase({ isWr: true }),
  'a transfer': transfer({}),
  'a transfer to another business': transfer({ isChainTransfer: true }),
  'goods wanted of another business': transfer({ isMoveGoods: true }),
  'a requisition': {
    open: () => new ApplyGoodsEditStore(),
    fill: chooseShop,
    lacks: ['compId'],
  },
  'a count': {
    open() {
      const store = new CheckBillEditorStore();
      const scope = { suppIds: [], classIds: [], brandIds: [], seasonIds: [] };
      store.openPlan({ id: planId, billNo: 'PD1', scope });
      return store;
    },
    lacks: ['compId'],
  },
};

/** What these say isn't the user's to choose, or follows from the rest. */
const GIVEN = ['hashKey', 'shopId', 'srcType', 'autoMatchSuppFlag'];

beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTasks(['sc_org_supp', 'hr_staff'], true);
  await setParameters({
    sales_bill_allow_balance: '1',
    rofa_sales_auto_favor_config: JSON.stringify({ enable: true, rule: 1 }),
  });
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 3 });
  const [{ id, userName }] = await CustomerQuery.getCustomerItems();
  customer = { id, name: userName };
  [supplier] = await ProviderQuery.getProviderItems();
  const { userId } = stores.commonStore;
  const seller = (await StaffQuery.getStaffItems('')).find((person) => person.id !== userId);
  staff = new StaffItem({ id: Number(seller?.id), name: String(seller?.userName) } as never);
  planId = ask('vx-rofa-saveCheckPlan', { checkType: 5 }).val;
});

beforeEach(async () => {
  for (const key of await AppStorage.keys('')) await AppStorage.remove({ key });
});

/** A bill on which every field has a value of its own, as far as its kind takes one. */
async function filled({ open, fill }: Kind) {
  const store = open();
  await store.loadEditor(null);
  if (store instanceof SaleEditorStore) {
    await store.buyer.choose(customer);
    store.setPriceType(2);
  } else if (store instanceof PurchaseEditorStore) store.setSupplier(supplier);
  store.updateDiscount(0.9);
  const isReturn = store instanceof PurchaseEditorStore && store.isWr;
  await store.addDetailItem(goods[0], isReturn ? -4 : 4);
  if (store.enableNegativeGoods) await store.addDetailItem(goods[1], -1);
  if (store.enableGift) await store.addDetailItem(goods[2], 1, true);
  store.setStaffs([staff]);
  runInAction(() => {
    const [line] = store.detailItems;
    line.realPrice = 77;
    line.rem = '改短两厘米';
    store.date = '2025-12-20';
    store.otherCost = 12;
    store.rem = '周五来取';
  });
  if (store instanceof SaleEditorStore) store.typeFavorMoney(3);
  else runInAction(() => Object.assign(store, { favorMoney: 3 }));
  await fill?.(store as never);
  return store;
}

/** What would be sent now. */
async function formOf(store: CoreBillEditorStore) {
  const { hashKey, id, ver, ...main } = store.formData().main;
  const { pendId, pendVer, ...form } = await (
    store as unknown as { finalForm(): Promise<SaleForm> }
  ).finalForm();
  return JSON.parse(JSON.stringify({ ...form, main }));
}

const openPayment = async (store: CoreBillEditorStore) => {
  await store.preparePayment();
  return formOf(store);
};

async function restart(kind: Kind, store: CoreBillEditorStore) {
  await store.cacheFormData();
  const restarted = kind.open();
  const { formCacheData, originData } = await restarted.loadCacheData();
  await restarted.loadDraft(formCacheData as LoadedBill, originData as BillModel);
  return restarted;
}

async function putAside(kind: Kind, store: CoreBillEditorStore) {
  const { val } = (await store.suspend()).data;
  const other = kind.open();
  const suspended = ask('vx-rofa-getBillFull', { id: val, isPend: 1 });
  const bill = new BillModel(suspended.main);
  bill.applyDetail(suspended);
  await other.loadEditor(bill, 'pending');
  return other;
}

test.each(Object.entries(kinds))('%s has no field that this test leaves out', async (_, kind) => {
  const empty = kind.open();
  await empty.loadEditor(null);
  const { main } = empty.formData();
  const form = (await filled(kind)).formData();
  const before = new Map(Object.entries(main));
  const same = Object.entries(form.main).flatMap(([key, value]) =>
    before.get(key) === value ? key : [],
  );
  expect(same.filter((key) => !GIVEN.includes(key))).toEqual(kind.lacks ?? []);
});

test.each(Object.entries(kinds))('%s is after a restart what it was', async (_, kind) => {
  const store = await filled(kind);
  const before = await openPayment(store);
  expect(await openPayment(await restart(kind, store))).toEqual(before);
});

test.each(Object.entries(kinds).filter(([, { isSuspended }]) => isSuspended))(
  '%s that was put aside is what it was',
  async (_, kind) => {
    const store = await filled(kind);
    const before = await openPayment(store);
    const other = await putAside(kind, store);
    // Who made the copied bill stands in this one.
    delete before.main.copyOf;
    expect(await openPayment(other)).toEqual(before);
  },
);

test.each(Object.entries(kinds))('%s is what it was when its payment was left', async (_, kind) => {
  const store = await filled(kind);
  const before = await openPayment(store);
  store.resetPay();
  expect(await openPayment(store)).toEqual(before);
});

test.each(Object.entries(kinds))('after %s the next one is a new one', async (_, kind) => {
  const store = await filled(kind);
  await openPayment(store);
  store.reset();
  const fresh = kind.open();
  await fresh.loadEditor(null);
  expect(await formOf(store)).toEqual(await formOf(fresh));
});

test.each([
  ['a restart', restart],
  ['it was put aside', putAside],
])('a sale on which goods come back takes a discount after %s as before', async (_, leave) => {
  const kind = kinds['a sale'];
  const open = async () => {
    const store = kind.open();
    await store.loadEditor(null);
    await store.addDetailItem(goods[0], 3);
    await store.addDetailItem(goods[1], -1);
    return store;
  };
  const prices = (store: CoreBillEditorStore) => {
    store.updateDiscount(0.8);
    return store.detailItems.map(({ num, realPrice, price }) => [num, realPrice / price]);
  };
  // One of them is taken for the one that comes back, and costs what that brings.
  const expected = [
    [3, expect.closeTo((1 + 2 * 0.8) / 3)],
    [-1, 1],
  ];
  expect(prices(await open())).toEqual(expected);
  expect(prices(await leave(kind, await open()))).toEqual(expected);
});
