import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { GoodsApi } from '../GoodsApi';
import { SerGoodsEditStore } from './SerGoodsEditStore';
import { SerGoodsListStore } from './SerGoodsListStore';

beforeAll(openTestShop);

async function listed(list: SerGoodsListStore) {
  await list.reload();
  return list.dataSource.map(({ name }) => name);
}

test('services are found by class and name, and goods are none', async () => {
  const list = new SerGoodsListStore();
  expect(await listed(list)).toHaveLength(2);
  await list.loadClasses();
  const [first] = list.serClassItems;
  list.filterChanged({ currentSelectedKey: first.codeValue });
  expect(list.filterDataSource[0].displayName).toBe(first.codeName);
  const [ofClass, ...others] = await listed(list);
  expect(others).toEqual([]);
  list.filterChanged({ currentSelectedKey: '-1' });
  list.setSearchToken(ofClass);
  expect(await listed(list)).toEqual([ofClass]);
  list.slideFilterChanged({ flag: true });
  expect(await listed(list)).toEqual([]);
  list.slideFilterChanged({});
  expect(await listed(list)).toEqual([ofClass]);
});

test('a new service is saved once although its answer was lost, and can be stopped', async () => {
  const store = new SerGoodsEditStore();
  await store.load();
  await expect(store.save()).rejects.toThrow('服务名称');
  store.set('name', ' 换拉链 ');
  store.set('stdprice1', '35');
  store.set('purprice', '12');
  const { saveGoods } = GoodsApi;
  GoodsApi.saveGoods = async (params) => {
    GoodsApi.saveGoods = saveGoods;
    await saveGoods(params);
    throw new Error('没有网络');
  };
  await expect(store.save()).rejects.toThrow('没有网络');
  const { val } = await store.save();
  const list = new SerGoodsListStore();
  list.setSearchToken('换拉链');
  expect(await listed(list)).toEqual(['换拉链']);

  const again = new SerGoodsEditStore(val);
  await again.load();
  expect(again.getPropertyFormValue('stdprice1')).toBe(35);
  expect(again.getPropertyFormValue('purprice')).toBe(12);
  again.set('flag', 0, false);
  await again.save();
  expect(await listed(list)).toEqual([]);
  list.slideFilterChanged({ flag: true });
  expect(await listed(list)).toEqual(['换拉链']);
});

test('a service changed again after a lost answer keeps the last change', async () => {
  const [service] = ask('vx-dres-spu-list', { servFlag: 1, flag: 1 }).rows;
  const store = new SerGoodsEditStore(service.id);
  await store.load();
  const { saveGoods } = GoodsApi;
  GoodsApi.saveGoods = async (params) => {
    GoodsApi.saveGoods = saveGoods;
    await saveGoods(params);
    throw new Error('没有网络');
  };
  store.set('rem', '一天');
  await expect(store.save()).rejects.toThrow('没有网络');
  store.set('rem', '两天');
  await store.save();
  const again = new SerGoodsEditStore(service.id);
  await again.load();
  expect(again.getPropertyFormValue('rem')).toBe('两天');
});

test('a price that somebody may not see isn’t overwritten by him', async () => {
  await openTestShopAs('13800000002');
  const [service] = ask('vx-dres-spu-list', { servFlag: 1, flag: 1 }).rows;
  const { commonStore } = stores;
  const isSeen = ({ id }: { id: string }) => id !== Features.goods.stdprice2;
  runInAction(() => {
    commonStore.features = commonStore.features.filter(isSeen);
  });
  const store = new SerGoodsEditStore(service.id);
  await store.load();
  expect(store.salePriceItems.map(({ key }) => key)).toEqual(['stdprice1', 'stdprice3']);
  expect(store.formData().spuCommonDto).not.toHaveProperty('stdprice2');
});
