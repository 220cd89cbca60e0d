import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { UserStore } from '../../net/UserStore';
import { convertShopDetail } from './convertShopDetail';
import { ShopManageStore } from './ShopManageStore';

let store: ShopManageStore;

beforeEach(() => {
  vi.restoreAllMocks();
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  store = new ShopManageStore();
});

const org = {
  id: 11,
  name: '人民路店',
  telephone: '0571-1',
  contacts: '{"tel":"138","weChat":"w"}',
};

test.each<[string, object, object]>([
  ['whole', { org, 128: {} }, { name: '人民路店', phone: '0571-1', tel: '138', weChat: 'w' }],
  ['without its extension', { org }, { id: 0, name: '' }],
  [
    'with broken contacts',
    { org: { ...org, contacts: '{"tel"' }, 128: {} },
    { tel: '', weChat: '' },
  ],
  [
    'with a gap between its photos',
    { org: { ...org, fileId: 'a,,b' }, 128: {} },
    { thumbPhotos: ['http://doc/doc/stream/a!h120', 'http://doc/doc/stream/b!h120'] },
  ],
])('a shop %s', (_case, data, expected) => {
  const shop = convertShopDetail(data);
  // At the first login the shop arrives before the picture server is known.
  runInAction(() => {
    stores.commonStore.docURL = 'http://doc/';
  });
  expect(shop).toMatchObject(expected);
});

test('shops without photos are listed, and the newest answer counts', async () => {
  const answers: ((rows: object[]) => void)[] = [];
  vi.spyOn(NetClient, 'post').mockImplementation(
    () => new Promise((resolve) => answers.push((rows) => resolve({ code: 0, data: { rows } }))),
  );
  const [older, newer] = [store.loadAllShops(), store.loadAllShops()];
  answers[1]([{ id: 1 }, { id: 2, fileId: 'a,b' }]);
  answers[0]([{ id: 1 }]);
  await Promise.all([older, newer]);
  expect(store.allShops.map(({ photos }) => photos)).toEqual([[], ['a', 'b']]);
  expect(store.hasMultipleShop).toBe(true);
});

test('a failed reload keeps the list, and who asks for the shops gets none', async () => {
  const post = vi.spyOn(NetClient, 'post');
  post.mockResolvedValueOnce({ code: 0, data: { rows: [{ id: 11, unitId: 1 }] } });
  await store.getShopList();
  await store.getShopListByDevice();
  expect(post).toHaveBeenCalledTimes(1);
  post.mockRejectedValue(new Error('offline'));
  await store.getShopList();
  expect(store.list).toHaveLength(1);
  expect(store.refreshing).toBe(false);
  expect(await store.getShopListByDevice(true)).toEqual([]);
});
