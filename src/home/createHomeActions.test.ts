import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '../components/popup/Toast';
import { CommonStore } from '../core/CommonStore';
import { Features } from '../core/rights/Features';
import { stores } from '../core/stores';
import { PartyListsStore } from '../customer/PartyListsStore';
import { navigationRef } from '../navigation/navigationRef';
import type { LoginRecord } from '../net/LoginRecord';
import { UserStore } from '../net/UserStore';
import { createHomeActions } from './createHomeActions';
import { HomeFiguresStore } from './HomeFiguresStore';

const { goods, check, customer, homePage, sale } = Features;
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const navigate = vi.fn();
const navigation = { navigate, getState: () => ({ routes: [] }) } as never;
const saleBillHistoryStore = {} as NonNullable<typeof stores.saleBillHistoryStore>;
const days = { start: '2026-12-01', end: '2026-12-02' };

let actions: ReturnType<typeof createHomeActions>;

beforeEach(() => {
  vi.useFakeTimers();
  navigate.mockClear();
  toast.mockClear();
  stores.userStore = new UserStore();
  stores.userStore.user = { roleCodes: 'clerk' } as LoginRecord;
  Object.assign(stores, {
    commonStore: new CommonStore(),
    homeFigures: new HomeFiguresStore(),
    partyLists: new PartyListsStore(),
    saleBillHistoryStore,
  });
  actions = createHomeActions(navigation);
  return () => vi.useRealTimers();
});

const allow = (...rights: string[]) =>
  runInAction(() => {
    stores.commonStore.features = rights.map((id) => ({ id }));
  });
const chooseDays = () =>
  runInAction(() => {
    stores.homeFigures.queryStartDate = days.start;
    stores.homeFigures.queryEndDate = days.end;
  });
const setNewCustomer = (value: string) =>
  runInAction(() => {
    stores.commonStore.userParams = { rofa_new_cust_front: value };
  });

test('lists open for the chosen days, and for today as they always do', () => {
  allow(check.query, sale.query);
  actions.onSaleItemClick();
  actions.onGoodsClick();
  chooseDays();
  actions.onSaleItemClick();
  actions.onGoodsClick();
  expect(navigate.mock.calls).toEqual([
    ['BillHistoryScreen', { store: saleBillHistoryStore }],
    ['GoodsIndexScreen', undefined],
    ['BillHistoryScreen', { store: saleBillHistoryStore, date: days }],
    ['GoodsIndexScreen', { date: days }],
  ]);
});

test('the list that is open already isn’t opened again', () => {
  allow(sale.query);
  vi.spyOn(navigationRef, 'getCurrentRouteName').mockReturnValueOnce('BillHistoryScreen');
  const params = { store: saleBillHistoryStore };
  vi.spyOn(navigationRef, 'getCurrentRouteParams').mockReturnValueOnce(params);
  actions.onSaleItemClick();
  expect(navigate).not.toHaveBeenCalled();
});

test('the list that is open for other days opens again for the chosen ones', () => {
  allow(sale.query);
  chooseDays();
  vi.spyOn(navigationRef, 'getCurrentRouteName').mockReturnValueOnce('BillHistoryScreen');
  const params = { store: saleBillHistoryStore };
  vi.spyOn(navigationRef, 'getCurrentRouteParams').mockReturnValueOnce(params);
  actions.onSaleItemClick();
  expect(navigate).toHaveBeenCalledWith('BillHistoryScreen', { ...params, date: days });
});

test.each([
  ['with a right to see goods', [goods.query], 1, 0],
  ['without', [], 0, 1],
])('the notice of ending sales goes away once it was tapped, %s', (_who, rights, opened, told) => {
  allow(...rights);
  runInAction(() => {
    stores.commonStore.noticeWarningShow = true;
  });
  actions.onNoticeItemClick();
  expect(stores.commonStore.noticeWarningShow).toBe(false);
  expect(navigate).toHaveBeenCalledTimes(opened);
  expect(toast).toHaveBeenCalledTimes(told);
});

test.each([
  ['new pages', '1', [customer.query], 'CustomerIndexV2Screen', 'customer'],
  ['earlier pages', '0', [customer.query], 'CustomerIndexScreen', 'customer'],
  ['suppliers alone', '0', [Features.provider.query], 'CustomerIndexScreen', 'supplier'],
])('the customer card leads to %s', (_what, isNew, rights, screen, targetType) => {
  allow(...rights);
  setNewCustomer(isNew);
  actions.onCustomerClick();
  vi.advanceTimersByTime(200);
  expect(navigate).toHaveBeenCalledExactlyOnceWith(screen, { RouteKeys: [] });
  expect(stores.partyLists.targetType).toBe(targetType);
});

test.each([
  ['1', 'CustomerIndexV2Screen'],
  ['0', 'CustomerIndexScreen'],
])('near birthdays lead to those who have them, new pages: %s', (isNew, screen) => {
  allow(customer.query);
  setNewCustomer(isNew);
  actions.onBirthdaysClick();
  const params = { RouteKeys: [], kind: 'customer', start: 'recentBirthdays' };
  expect(navigate).toHaveBeenCalledExactlyOnceWith(screen, params);
});

test('who may see neither customers nor suppliers is told so', () => {
  allow();
  actions.onCustomerClick();
  vi.advanceTimersByTime(200);
  expect(navigate).not.toHaveBeenCalled();
  expect(toast).toHaveBeenCalledOnce();
});

test('stock changes need their own right', () => {
  allow(goods.query);
  actions.onStockChangeClick();
  expect(toast).toHaveBeenCalledOnce();
  allow(homePage.goodsSum);
  actions.onStockChangeClick();
  expect(navigate).toHaveBeenCalledExactlyOnceWith('GoodsInvRecordScreen', undefined);
});
