import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { insert } from '../../../server/core/records/record';
import { BillType } from '../../bill/BillType';
import { BillHistoryStore } from '../../bill/history/BillHistoryStore';
import { ChainTransfersHistoryStore } from '../../bill/history/transfers/ChainTransfersHistoryStore';
import {
  MoveGoodsHistoryStore,
  MoveGoodsTypes,
} from '../../bill/history/transfers/MoveGoodsHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { CheckPlanHistoryStore } from '../../stock/check/CheckPlanHistoryStore';
import { PlanState } from '../../stock/check/checkPlans';
import { createHomeActions } from '../createHomeActions';
import { HomeFiguresStore } from '../HomeFiguresStore';
import { TodoStore } from './TodoStore';

beforeAll(() => openTestShop());

test('stock checks wait until they are processed, and their list opens with just those', async () => {
  const { unitId, shopId } = stores.commonStore;
  const plan = { billNo: 'PD1', checkType: 0, proDate: '2020-01-01', shopId };
  for (const flag of [PlanState.open, PlanState.processed]) {
    insert('checkPlan', { ...plan, flag }, { unitId, shopId, userId: 101 } as never);
  }
  const navigate = vi.fn();
  const store = new TodoStore({ navigate } as never);
  await store.refresh();
  const items = store.todoList.flatMap(({ data }) => data);
  const checks = items.find(({ title }) => title === 'checkPlans');
  checks?.action();
  const [page, { initTabMode, filter }] = navigate.mock.lastCall ?? [];
  expect([page, initTabMode]).toEqual(['GoodsIndexScreen', 'CheckPlanFragment']);
  const list = new CheckPlanHistoryStore();
  list.openWith({ filter });
  await list.reload();
  expect(checks?.count).toBeGreaterThan(0);
  expect(list.total).toBe(checks?.count);
});

test('the notice of unpaid sales opens just those', async () => {
  const { accountsStore, commonStore } = stores;
  const accountId = accountsStore.availableAccounts.find(({ name }) => name === '扫码收款')?.id;
  const failed = { typeId: 16384 + 256, accountId, money: 200, payFlag: -1, tallyType: 2 };
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const { tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 200, realPrice: 200, money: 200 };
  const main = { hashKey: 'unpaid', shopId: commonStore.shopId, compId: 0, totalMoney: 200 };
  const fin = { balance: 0 };
  ask('vx-rofa-saveBill', { isPend: 0, main, details: [line], payways: [failed], fin });
  const homeFigures = new HomeFiguresStore();
  await homeFigures.load();
  const navigate = vi.fn();
  await createHomeActions({ navigate } as never).onUnpaidSalesClick();
  const [page, params] = navigate.mock.lastCall ?? [];
  expect(page).toBe('BillHistoryScreen');
  const list = new BillHistoryStore(BillType.SALE);
  list.openWith(params);
  await list.reload();
  expect(list.total).toBe(homeFigures.figures.unpaidSales);
});

test.each([
  ['neither counts nor processes', '13800000003', false],
  ['counts', '13800000008', true],
])('who %s is called to a stock check: %s', async (_case, mobile, isCalled) => {
  await openTestShopAs(mobile);
  const { unitId, shopId } = stores.commonStore;
  const plan = { billNo: 'PD2', checkType: 0, proDate: '2020-01-01', shopId, flag: PlanState.open };
  insert('checkPlan', plan, { unitId, shopId, userId: 101 } as never);
  const store = new TodoStore({ navigate: vi.fn() } as never);
  await store.refresh();
  const titles = store.todoList.flatMap(({ data }) => data).map(({ title }) => title);
  expect(titles.includes('checkPlans')).toBe(isCalled);
  await openTestShop();
});

test.each([
  ['goods from', 'chainTransfer', 0, () => new ChainTransfersHistoryStore(TransfersTypes.IN)],
  ['wishes of', 'demandedTransfers', 1, () => new MoveGoodsHistoryStore(MoveGoodsTypes.TRANSFER)],
])(
  '%s another business wait since earlier days, and their list opens with just those',
  async (...given) => {
    const [, title, topModeIndex, open] = given;
    const { unitId, shopId } = stores.commonStore;
    const day = { bizDate: '2020-01-01', proDate: '2020-01-01' };
    for (const state of [1, 2]) {
      const waiting = { ...day, inOutFlag: state, askFlag: state, flag: 1 };
      const session = { unitId, shopId, userId: 101 } as never;
      insert('chainTransfer', { ...waiting, inShopId: shopId, outShopId: 21 }, session);
      insert('requisition', { ...waiting, shopId: 21, targetShopId: shopId }, session);
    }
    const navigate = vi.fn();
    const store = new TodoStore({ navigate } as never);
    await store.refresh();
    const waiting = store.todoList.flatMap(({ data }) => data).find((todo) => todo.title === title);
    waiting?.action();
    const page = ['ChainTransfersTabScreen', { topModeIndex, isIncoming: true }];
    expect(navigate.mock.lastCall).toEqual(page);
    const list = open();
    await list.reload();
    expect(waiting?.count).toBeGreaterThan(0);
    expect(list.total).toBe(waiting?.count);
  },
);

test.each([
  ['1', ['bill', 'chain']],
  ['0', ['bill']],
])(
  'a wholesaler’s deliveries wait for every shop, a head office’s where the chain is on: %s',
  (isOn, keys) => {
    const navigate = vi.fn();
    const store = new TodoStore({ navigate } as never);
    runInAction(() => {
      store.todoData = { purDistBill: { itemCnt: 4 }, linkDistBill: { itemCnt: 13 } };
      stores.commonStore.tenantParams = { enable_chain: isOn };
    });
    expect(store.todoList.map(({ key }) => key)).toEqual(keys);
    for (const { action } of store.todoList.flatMap(({ data }) => data)) action();
    const lists = [{ isWr: true }, undefined].map((params) => ['ChainGoodsStockInScreen', params]);
    expect(navigate.mock.calls).toEqual(lists.slice(0, keys.length));
  },
);
