import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, openTestShopAs } from '../../bill/testShop';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { ShopDetailItem } from '../../core/ShopDetailItem';
import { stores } from '../../core/stores';
import { RebateApi } from './RebateApi';
import { RebateMoneyStore } from './RebateMoneyStore';
import { RebateStatisticsStore } from './RebateStatisticsStore';
import { rebateFaults } from './rebateFault';
import {
  convertApiDataToUIData,
  convertUIDataToApiData,
  ExecType,
  type RebateRule,
} from './rebateRule';

const { ByProportion, ByLadder } = ExecType;
const proportion = { execType: ByProportion, execOther: [{ num: 300, value: 5 }] };
const ladder = { execType: ByLadder, execOther: [{ num: 300, value: 20 }] };

beforeAll(openTestShop);

test.each<[string, object, object, object]>([
  ['all shops stay all', { shopIds: '-1' }, { shopIds: '-1' }, { shopIds: '-1' }],
  ['a list of shops is this one', { shopIds: '11,12' }, { shopIds: '1' }, { shopIds: undefined }],
  ['a number is no text', { shopIds: -1 }, { shopIds: '1' }, { shopIds: undefined }],
  ['without a range it is for all goods', {}, { spuRange: 1 }, { spuRange: 1, spuList: [] }],
  ['only 1 is on', { includeGiftPay: 2 }, { includeGiftPay: false }, { includeGiftPay: 0 }],
  ['rounding up is 0', { roundMode: 0 }, { roundMode: '0' }, { roundMode: 0 }],
  ['no rounding stays none', {}, { roundMode: undefined }, { roundMode: undefined }],
  [
    'a ladder has none',
    { roundMode: 4, execVal: ladder },
    { roundMode: '4' },
    { roundMode: undefined },
  ],
  [
    'an empty amount is 0',
    { execVal: { execType: ByProportion, execOther: [{ num: '', value: 5 }] } },
    {},
    { execVal: { execType: ByProportion, execOther: [{ num: 0, value: 5 }] } },
  ],
])('%s', (_reason, read, onScreen, sent) => {
  const rule = convertApiDataToUIData({ execVal: proportion, ...read }) as RebateRule;
  expect(rule).toMatchObject(onScreen);
  const form = new Map(Object.entries(convertUIDataToApiData(rule)));
  const named = Object.keys(sent).map((name) => [name, form.get(name)]);
  expect(Object.fromEntries(named)).toEqual(sent);
});

test.each([
  ['101 %', ByProportion, [['300', '101']], [{ value: 'rebatePercentRange' }]],
  ['no amount is from 0 on', ByProportion, [['', '5']], [{}]],
  [
    'a step below the last',
    ByLadder,
    [
      ['300', '20'],
      ['200', '30'],
    ],
    [{ num: 'amountMustSmallerNext' }, { num: 'amountMustBiggerLast' }],
  ],
  ['more than was paid', ByLadder, [['10', '20']], [{ value: 'rebateAboveAmount' }]],
])('%s', (_reason, execType, steps, faults) => {
  expect(
    rebateFaults(
      execType,
      steps.map(([num, value]) => ({ num, value })),
    ),
  ).toEqual(faults);
});

test('a ladder takes the place of the proportion, and works as soon as it is saved', async () => {
  const store = new RebateMoneyStore();
  await store.load(ByLadder);
  store.typeStep(0, 'num', '200');
  store.typeStep(0, 'value', '20');
  store.addStep();
  store.typeStep(1, 'num', '500');
  store.typeStep(1, 'value', '60');
  vi.spyOn(RebateApi, 'save').mockRejectedValueOnce(new Error('no network'));
  await expect(store.save()).rejects.toThrow('no network');
  expect([store.dataHasEdit, store.steps.length]).toEqual([true, 2]);
  await store.saveAndEnable();
  const again = new RebateMoneyStore();
  await again.load();
  expect(again.rule).toMatchObject({ shopIds: '-1', execVal: { execType: ByLadder } });
  expect([again.flag, await again.toggle(), again.flag]).toEqual([1, false, 0]);
  // Who changes a stopped one means it again.
  await store.saveAndEnable();
  await again.load();
  expect([again.flag, await again.toggle(), again.flag]).toEqual([1, false, 0]);
});

test('the statistics begin with today and this shop, and all shops are no condition', () => {
  const store = new RebateStatisticsStore();
  const { jsonParam, ...order } = store.formData();
  expect(jsonParam).toMatchObject({ shopIds: String(stores.commonStore.shopId) });
  expect(order).toEqual({ orderBy: 'giftsMoney', orderByDesc: true });
  store.slideFilterChanged({ shopId: '-1' });
  expect(store.formData().jsonParam).toEqual({
    grantDateGte: jsonParam.grantDateGte,
    grantDateLte: jsonParam.grantDateLte,
  });
});

test('the statistics take several shops where the device prefers it', async () => {
  runInAction(() => {
    stores.commonStore.shops = [11, 12].map((id) => new ShopDetailItem({ id, name: `${id}店` }));
  });
  const store = new RebateStatisticsStore();
  const takesSeveral = () => store.slideFilterDataSource.find(({ key }) => key === 'shopId');
  expect(takesSeveral()?.enableMulti).toBe(false);
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.DIARY_SHOP_MULTI_SELECTABLE, '1');
  expect(takesSeveral()?.enableMulti).toBe(true);
  store.slideFilterChanged({ shopId: ['11', '12'] });
  expect(store.formData().jsonParam).toMatchObject({ shopIds: '11,12' });
});

test('who has no right neither changes nor switches the rule', async () => {
  const store = new RebateMoneyStore();
  await openTestShopAs('13800000003');
  await store.load(ByProportion);
  store.typeStep(0, 'value', '10');
  await expect(store.save()).rejects.toThrow('权限');
  await expect(store.toggle()).rejects.toThrow('权限');
});
