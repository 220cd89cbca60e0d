import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { insert } from '../../../server/core/record';
import { openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/DateUtl';
import { stores } from '../../core/stores';
import { CheckPlanHistoryStore } from '../../stock/check/CheckPlanHistoryStore';
import { PlanState } from '../../stock/check/checkPlans';
import { MerchantManageStore } from './MerchantManageStore';

beforeAll(() => openTestShop());

test('stock checks wait until they are processed, and their list opens with just those', async () => {
  const { unitId, shopId } = stores.commonStore;
  const plan = { billNo: 'PD1', checkType: 0, proDate: DateUtl.currentDate(), shopId };
  for (const flag of [PlanState.open, PlanState.processed]) {
    insert('checkPlan', { ...plan, flag }, { unitId, shopId, userId: 101 } as never);
  }
  const navigate = vi.fn();
  const store = new MerchantManageStore({ navigate } as never);
  await store.refresh();
  const items = store.todoList.flatMap(({ data }) => data);
  const checks = items.find(({ title }) => title === 'checkPlans');
  checks?.action();
  const [page, { initTabMode, filter }] = navigate.mock.lastCall ?? [];
  expect([page, initTabMode]).toEqual(['GoodsIndexScreen', 'CheckPlanFragment']);
  const list = new CheckPlanHistoryStore();
  list.openWith({ date: {}, filter });
  await list.reload();
  expect(checks?.count).toBeGreaterThan(0);
  expect(list.total).toBe(checks?.count);
});

test.each([
  ['1', true],
  ['0', false],
])('deliveries that wait are listed where the chain is on: %s', async (isOn, isListed) => {
  const navigate = vi.fn();
  const store = new MerchantManageStore({ navigate } as never);
  await store.refresh();
  runInAction(() => {
    stores.commonStore.tenantParams = { enable_chain: isOn };
  });
  const group = store.todoList.find(({ key }) => key === 'chain');
  expect(Boolean(group)).toBe(isListed);
  group?.data[0].action();
  if (isListed) expect(navigate).toHaveBeenCalledWith('ChainGoodsStockInScreen', undefined);
});
