/*
 * Checks that a move takes just what was announced, with and without ticks, and that it is refused
 * while no list is there. The shop is opened once and the moves really change it, so goods moved
 * by one test are gone from the stock that the next one loads.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { GoodsApi } from '../../goods/GoodsApi';
import { WarehouseStore, WarehouseType } from './WarehouseStore';

beforeAll(() => openTestShop());

const opened = async (type: WarehouseType) => {
  const store = new WarehouseStore(type);
  await store.reload();
  return store;
};

test('what is announced moves, and nothing while a search that failed stands in the field', async () => {
  const store = await opened(WarehouseType.in);
  const [first] = store.dataSource;
  store.setSearchToken(first.code);
  await store.reload();
  const announced = await store.nextMove();
  expect(announced).toMatchObject({ isNoSelect: true, stylesNum: 1, goodsNum: first.invNum });

  store.setSearchToken('');
  // Fails a single load; later ones reach the real function again.
  const load = vi.spyOn(GoodsApi, 'loadGoods').mockRejectedValueOnce(new Error('offline'));
  await expect(store.reload()).rejects.toThrow();
  // Nothing is ticked and the failed load left no total, so there is nothing that could be
  // announced.
  await expect(store.nextMove()).rejects.toThrow('请先选择货品');
  // The move is done, though its list can't be loaded again.
  load.mockRejectedValueOnce(new Error('offline'));
  // Uses what was announced before the failure. The reload inside `transfer` meets the second
  // rejection, which mustn't reach the caller.
  await store.transfer(announced);
  load.mockRestore();

  const seasonal = await opened(WarehouseType.out);
  const put = seasonal.dataSource.find(({ code }) => code === first.code);
  expect(put?.invNum).toBe(first.invNum);
});

test('ticks outlive searches, and only ticked goods move', async () => {
  const store = await opened(WarehouseType.in);
  const [, first, second] = store.dataSource;
  store.toggle(first);
  store.setSearchToken(second.code);
  await store.reload();
  store.toggle(second);
  // As it was when it was ticked; meanwhile some were bought.
  store.ticked.renew({ ...first, invNum: 0 });
  // The stock is asked for afresh: if the two styles have 5 and 3, the move says 8, not the 3 that
  // the ticked rows would add up to.
  const move = await store.nextMove();
  expect(move).toMatchObject({
    isNoSelect: false,
    stylesNum: 2,
    goodsNum: (first.invNum ?? 0) + (second.invNum ?? 0),
    spuRange: { tenantSpuIds: `${first.tenantSpuId},${second.tenantSpuId}` },
  });
  await store.transfer(move);
  expect(store.ticked.size).toBe(0);
  const moved = await opened(WarehouseType.out);
  expect(moved.rowsByKey.has(String(first.tenantSpuId))).toBe(true);
});

test('nothing moves before a list was there', async () => {
  const store = new WarehouseStore(WarehouseType.in);
  vi.spyOn(GoodsApi, 'loadGoods').mockRejectedValueOnce(new Error('offline'));
  await expect(store.reload()).rejects.toThrow();
  // The mocked failure is used up by the reload, so this error comes from the store's own check
  // and not from a request.
  await expect(store.nextMove()).rejects.toThrow('货品');
});
