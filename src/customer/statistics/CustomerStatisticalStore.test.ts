import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { UploadSvc } from '../../net/UploadSvc';
import { changeAvatar } from '../changeAvatar';
import { CustomerStatisticalStore } from './CustomerStatisticalStore';

beforeAll(() => openTestShop());

const add = (userName: string) => ask('vx-mdm-saveCustomer', { userCust: { userName } }).val;

const shown = (store: CustomerStatisticalStore) =>
  Object.fromEntries(store.dashboardDataSource.map(({ key, value }) => [key, value]));

test('who never bought has no last day; figures and their parts read as the shop writes them', async () => {
  const store = new CustomerStatisticalStore(add('统计一'));
  await store.load();
  expect(shown(store)).toMatchObject({ totalMoney: '¥0.00', frequency: '0次/月', lastDate: '--' });
  runInAction(() => {
    store.customerStatData = { buySum: 8, backNum: 2, backRate: 0.25, favorMoney: 3, profit: 90 };
  });
  const [money, pieces] = store.dashboardDataSource;
  expect(money.ext?.[0]).toEqual({ title: '减去抹零', value: '3元' });
  expect(pieces.ext?.map(({ value }) => value)).toEqual(['2件', '25%']);
  expect(shown(store).profit).toBe('¥90.00');
});

test('all shops are asked for without a shop, and one is chosen by its filter', () => {
  const { commonStore } = stores;
  // The shops are still on their way.
  const early = new CustomerStatisticalStore(1);
  expect([early.filterBarModels, early.shopId]).toEqual([[], undefined]);
  const may = vi.spyOn(commonStore, 'hasPermission').mockReturnValue(false);
  expect(early.shopId).toBe(11);
  may.mockRestore();
  runInAction(() => {
    commonStore.shops = [
      { id: 11, name: '一店' },
      { id: 12, name: '二店' },
    ] as typeof commonStore.shops;
  });
  const store = new CustomerStatisticalStore(1);
  const [filter] = store.filterBarModels;
  expect(filter.dataSource.map(({ displayName }) => displayName)).toEqual([
    '全部门店',
    '一店(当前)',
    '二店',
  ]);
  expect(store.shopId).toBeUndefined();
  runInAction(() => {
    filter.currentSelectedKey = '12';
  });
  expect(store.shopId).toBe('12');
});

test('coupons are for members with a card, unless the shop gives them to everybody', async () => {
  const store = new CustomerStatisticalStore(add('统计二'));
  await store.load();
  await setParameters({ rofa_coupon_owner_mode: '0' });
  expect(store.showCoupons).toBe(false);
  runInAction(() => {
    store.file.custBSItem = { vipId: 7 };
  });
  expect(store.showCoupons).toBe(true);
});

test('a new picture is the customer’s, unless somebody works for another business by then', async () => {
  const id = add('统计三');
  const pictureOf = () => ask('vx-mdm-user-cust-getFullDtoById', { id }).userCust.avatar;
  const upload = vi.spyOn(UploadSvc, 'uploadPicture').mockResolvedValue('face');
  await changeAvatar(id, 'photo.jpg');
  expect(pictureOf()).toBe('face');
  upload.mockImplementation(async () => {
    stores.commonStore.setUnitId(2);
    return 'other';
  });
  await changeAvatar(id, 'photo.jpg');
  expect(pictureOf()).toBe('face');
});
