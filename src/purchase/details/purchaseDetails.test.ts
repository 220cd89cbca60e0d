// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import type { BillFullRecord } from '../../bill/details/BillFullRecord';
import { ask, openTestShop } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type OrderMain, OrderState } from '../../orders/delivery/OrderDetailsStore';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { FooterOptionType, NaviOptionType, PurchaseDetailsStore } from './PurchaseDetailsStore';
import { PurchaseOrderDetailsStore } from './PurchaseOrderDetailsStore';

const PRE_PAID = 5;
const OF_ORDER = 2;

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  await stores.shopManageStore.loadAllShops();
});

function show(main: object, more: Partial<BillFullRecord> = {}) {
  const store = new PurchaseDetailsStore(1);
  const head = { id: 1, shopId: stores.commonStore.shopId, flag: 1, srcType: 1, totalNum: 1 };
  store.setData({ main: { ...head, totalMoney: 10, ...main } as never, details: [], ...more });
  return store;
}

const cells = (store: PurchaseDetailsStore) =>
  Object.fromEntries(
    store.dataSource.flatMap((entry) => {
      if (!('key' in entry)) return [];
      const { title, text } = store.textOf(entry);
      return [[title, text]];
    }),
  );

test('goods sent back stand there as what the supplier returns, without a sign', () => {
  const store = show(
    { totalNum: -2, totalMoney: -60, favorMoney: 0, otherCost: 5 },
    {
      fin: { payMoney: -60 },
      specials: [{ matId: 4, matCode: '00010', num: -1, price: 7, money: 7 }],
      details: [{ id: 1, num: -2, money: -60 }] as never,
    },
  );
  // There is nothing to put labels on.
  expect(store.footerOptions[0].type).toBe(FooterOptionType.print);
  expect(cells(store)).toMatchObject({
    shouldReturn: '¥60.00',
    actualReturn: '¥60.00',
    returnno: '2',
    otherCost: '¥5.00',
    scanRemoveGoodsMoney: '¥7.00',
  });
  expect(cells(store)).not.toHaveProperty('favorMoney');
  const main = { totalNum: -2, totalMoney: -60, offDebtMoney: 50 };
  expect(cells(show(main, { fin: { payMoney: 0 } }))).toMatchObject({
    shouldReturn: '¥60.00',
    actualReturn: '¥0.00',
    neverPaidOfReturn: '¥50.00',
  });
  const paidLater = cells(show({ totalNum: 2, totalMoney: 60, settledLater: 60 }));
  expect(paidLater).toMatchObject({ settledLater: '¥60.00' });
  // Saved without them, a bill doesn't name them at all.
  const plain = Object.keys(cells(show({ totalNum: 2, totalMoney: 60 })));
  expect(plain).toContain('shouldPaying');
  expect(plain.filter((title) => /favorMoney|otherCost/.test(title))).toEqual([]);
});

test('a purchase without a supplier says so', () => {
  expect(cells(show({ compId: 0 }))).toMatchObject({ provider: '无供应商' });
  expect(cells(show({ compId: 5, vxCaption: { compId: 'Lin' } }))).toMatchObject({
    provider: 'Lin',
  });
});

test('what a supplier is owed goes with him once the bill is another’s', async () => {
  const { val: compId } = ask('vx-mdm-saveSupplier', { name: '林记', balance: -300 });
  const main = { hashKey: 'owed', compId, totalMoney: 0 };
  const { val } = ask('vx-rofa-savePurchaseBill', { isPend: 0, main, details: [], payways: [] });
  const store = new PurchaseDetailsStore(val);
  await store.loadBillDetails();
  await vi.waitFor(() => expect(cells(store)).toHaveProperty('oweSupplierNow', '¥300.00'));
  store.setData({ main: { ...store.bill?.main, compId: 0 } as never, details: [] });
  expect(cells(store)).not.toHaveProperty('oweSupplierNow');
});

test.each([
  ['a valid one can be edited, shared and cancelled', {}, [1], [4, 1, 2, 3, 7]],
  ['a cancelled one is only copied and looked at', { flag: -1 }, [], [1, 3]],
  ['one that an order brought isn’t edited', { srcType: OF_ORDER }, [], [4, 1, 2, 3, 7]],
  ['one that was paid in advance stays', { srcType: PRE_PAID }, [], []],
])('a saved purchase: %s', (_reason, main, footer, menu) => {
  const store = show(main, { details: [{ id: 1, num: 1, money: 10 }] as never });
  expect(store.footerOptions.map(({ type }) => type).filter((type) => type === 1)).toEqual(footer);
  expect(store.navOptions.map(({ type }) => type).filter((type) => type !== 9)).toEqual(menu);
});

test.each<[string, object, boolean, string[]]>([
  [
    'goods that were bought',
    { num: 1 },
    true,
    ['purchaseReturn', 'sale', 'saleOrder', 'purchaseOrder', 'transfers'],
  ],
  ['goods that only went back', { num: -1 }, true, ['sale']],
  ['goods that were deleted since', { num: 1, shopSpuFlag: -1 }, false, []],
])('%s are copied into what would have a line', (_which, line, isCopied, kinds) => {
  const store = show({}, { details: [{ id: 1, ...line }] as never });
  expect(store.copyAsOptions).toEqual(kinds);
  const { copy, copyAsTransfers } = NaviOptionType;
  const menu = store.navOptions.map(({ type }) => type);
  expect([copy, copyAsTransfers].map((type) => menu.includes(type))).toEqual([
    isCopied,
    kinds.includes('transfers'),
  ]);
});

test.each([
  [OrderState.open, 1, ['print', 'delivery', 'edit', 'cancellation', 'done']],
  [OrderState.begun, 1, ['print', 'delivery', 'done']],
  [OrderState.complete, 1, ['print', 'done']],
  [OrderState.closed, 1, ['print']],
  [OrderState.open, -1, []],
  [OrderState.unknown, 1, []],
])('an order in state %i with flag %i offers %j', (doneFlag, flag, options) => {
  const store = new PurchaseOrderDetailsStore(1);
  store.takeOver({ main: { doneFlag, flag } as OrderMain, details: [] });
  expect(store.footerOptions.map(({ type }) => type)).toEqual(options);
});

test('who lacks the rights sees stars and is offered nothing that changes an order', () => {
  const store = new PurchaseOrderDetailsStore(1);
  const may = vi.spyOn(PermissionSvc, 'hasPermission');
  may.mockImplementation((right) => right === Features.purchaseOrder.delivery);
  const sees = vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  const amounts = { totalMoney: 10, favorMoney: 1, otherCost: 2 };
  const main = { doneFlag: 0, flag: 1, ...amounts, compId: 3 } as OrderMain;
  store.takeOver({ main, fin: { payMoney: 4 } });
  expect(store.footerOptions.map(({ type }) => type)).toEqual(['print', 'delivery']);
  expect(store.paymentCells.map(({ value }) => value)).toEqual(['***', '***', '***', '***']);
  const hidden = store.basicCells.find(({ value }) => value === '***');
  expect(hidden?.key).toBeUndefined();
  expect(store.totalMoney).toBe('***');
  may.mockRestore();
  sees.mockRestore();
});

test.each([
  ['nothing was paid for yet says nothing of a deposit', 0, []],
  ['was paid for says how much', 4, ['定金']],
])('an order that %s', (_what, payMoney, deposits) => {
  const store = new PurchaseOrderDetailsStore(1);
  store.takeOver({ main: { totalMoney: 10 } as OrderMain, fin: { payMoney } });
  expect(store.paymentCells.map(({ title }) => title)).toEqual(['应付金额', ...deposits]);
});
