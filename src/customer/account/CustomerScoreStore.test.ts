import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { CustomerScoreStore, scoreTitle } from './CustomerScoreStore';

beforeAll(() => openTestShop());

test('the history of points begins with the device’s days and shop', async () => {
  const form = () => new CustomerScoreStore(7).formData();
  const today = DateUtl.currentDate();
  const { shopId } = stores.commonStore;
  expect(form()).toMatchObject({ proDateGte: today, proDateLte: today, shopId: String(shopId) });
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.FILTER_DEFAULT_DATE_RANGE, '0-6');
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.SHOW_MULTI_SHOP_BILL, '1');
  expect(form().proDateGte < today).toBe(true);
  expect(form()).not.toHaveProperty('shopId');

  const store = new CustomerScoreStore(7);
  store.updateFilterParams({ shopId: '11', bizTypeIn: ['1112', '6100'] });
  expect(store.formData()).toMatchObject({
    proDateGte: today,
    proDateLte: today,
    shopId: '11',
    bizTypeIn: '1112,6100',
  });
  expect([new CustomerScoreStore(7).isFiltered, store.isFiltered]).toEqual([false, true]);
});

test('two corrections of points end at the totals typed, one over a former total is refused', async () => {
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '积分客户', mobile: '13755550001' });
  const store = new CustomerScoreStore(id);
  await store.adjustScore('100', 0);
  await store.adjustScore('80', 100);
  await store.adjustScore('60', 80);
  await expect(store.adjustScore('50', 80)).rejects.toThrow('已变动');
  expect(await store.loadScore()).toBe(60);
  await store.reload();
  expect(store.sections.map(({ key, data }) => [key, data.length])).toEqual([
    [DateUtl.currentDate(), 3],
  ]);
});

test.each([
  [{ bizType: 6200, rem: '补录' }, '调整积分 (补录)'],
  [{ bizType: 1112, rem: '老客户', scoreTimesFlag: 1 }, '销售开单 (多倍积分)'],
  [{ bizType: 9999, vxCaption: { bizType: '其它' } }, '其它'],
])('a change of points is called %o', (move, title) => {
  expect(scoreTitle(move)).toBe(title);
});
