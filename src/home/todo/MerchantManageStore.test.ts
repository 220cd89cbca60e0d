import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { MerchantManageStore } from './MerchantManageStore';

beforeAll(() => openTestShop());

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
