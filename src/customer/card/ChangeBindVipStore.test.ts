import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { NetClient } from '../../net/NetClient';
import { CustomerDetailsStore } from '../file/CustomerDetailsStore';
import { ChangeBindVipStore } from './ChangeBindVipStore';

beforeAll(() => openTestShop());
afterEach(() => vi.restoreAllMocks());

const CARD = 8004;

test('a card that moved though the answer was lost is gone from its first holder’s page', async () => {
  const { rows } = ask('vx-mdm-user-cust-list', { haveCard: 1, pageNo: 1, pageSize: 20 });
  const holder = rows.find(({ vipId }: { vipId: number }) => vipId === CARD);
  const page = new CustomerDetailsStore(holder.id);
  const stop = page.addObs();
  await page.load();
  await expect.poll(() => page.custBSItem?.vipId).toBe(CARD);

  const store = new ChangeBindVipStore(CARD, holder.id);
  await store.reload();
  const [first, second] = store.dataSource;
  const post = NetClient.post.bind(NetClient);
  vi.spyOn(NetClient, 'post').mockImplementationOnce(async (...request) => {
    await post(...request);
    throw new Error('no answer');
  });
  await expect(store.changeBind(first)).rejects.toThrow('no answer');
  await expect.poll(() => page.custBSItem?.vipId).toBe(0);
  stop();

  // Whoever still sees it with the first one doesn't take it from the second, and sees who is free.
  await expect(store.changeBind(second)).rejects.toThrow('已换绑给其他客户');
  await expect.poll(() => store.dataSource.some(({ id }) => id === first.id)).toBe(false);
  await store.changeBind(first);
});
