import { beforeAll, expect, test } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { CheckPlanPLStore } from './CheckPlanPLStore';
import { CheckPlanOptions } from './checkPlans';

beforeAll(openTestShop);

test('what nobody has counted yet isn’t missing until the plan is processed', async () => {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const { val: planId } = ask('vx-rofa-saveCheckPlan', { checkType: CheckPlanOptions.byAll });
  const commitNum = total('stock', stores.commonStore.shopId, tenantSpuId, colorId, sizeId) - 1;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum }];
  ask('vx-rofa-saveCheckBill', { planId, billDetails });
  const store = new CheckPlanPLStore(planId);
  await store.reload();
  const [surplus, missing, waiting] = store.differences;
  expect([surplus.num, missing.num]).toEqual([0, -1]);
  expect([missing.money, waiting.title]).toEqual([-Number(shirt.purchasePrice), 'notCounted']);
  expect(waiting.num).toBeGreaterThan(1);

  ask('vx-rofa-dealCheckPlan', { id: planId });
  await store.reload();
  const [more, less, ...others] = store.differences;
  expect([more.num + less.num, others]).toEqual([-1 - waiting.num, []]);
});
