import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { updateLanguage } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../testShop';
import { LineChanges } from './LineChanges';
import { PriceEntry } from './PriceEntry';

let store: SaleEditorStore;
let goods: GoodsItem;

const line = () => store.detailItems[0];

function openEntry() {
  const changes = new LineChanges(line(), store);
  const take = (realPrice: number) => changes.changePrice(realPrice);
  return new PriceEntry(new BillDetailEditorStore(line(), store), take);
}

beforeAll(async () => {
  store = await openTestShop();
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  goods = Object.assign(found.find(({ special }) => !special) as GoodsItem, { price1: 200 });
});

beforeEach(async () => {
  vi.restoreAllMocks();
  await setParameters({ invinout_checknum: '0', price_scale: '2', sales_discount_mode: '3' });
  store.reset();
  await store.addDetailItem(goods, 2);
});

test.each([
  ['a price sets the discount', 'realPrice', '150', ['150', '75'], 150, ''],
  ['a discount sets the price', 'discount', '85.5', ['171', '85.5'], 171, ''],
  ['a third decimal', 'realPrice', '99.999', ['99.99', '50'], 99.99, '最多输入2位小数'],
  ['a discount in tenths is one, too', 'discount', '8', ['160', '8'], 160, ''],
  ['a second point', 'discount', '8.5.', ['170', '8.5'], 170, '请输入数字'],
  ['a minus', 'realPrice', '5-', ['5', '2.5'], 5, '不能输入负数'],
  ['a point alone is no price of 0', 'realPrice', '.', ['.', '100'], 200, ''],
] as const)('%s', async (_reason, field, keys, shown, realPrice, refusal) => {
  const entry = openEntry();
  entry.choose(field);
  for (const key of keys) entry.press(key);
  expect([entry.textOf('realPrice'), entry.textOf('discount')]).toEqual(shown);
  expect([entry.error, entry.refusals]).toEqual([refusal, refusal ? 1 : 0]);
  expect(line().realPrice).toBe(200);
  expect(await entry.confirm()).toBe(true);
  expect(line().realPrice).toBe(realPrice);
});

test('where the pad takes what comes off, nothing is sold for less than 0', async () => {
  await updateLanguage('en');
  const entry = openEntry();
  entry.choose('discount');
  for (const key of '150') entry.press(key);
  expect([entry.textOf('discount'), entry.error]).toEqual(['15', 'At most 100% off']);
  expect(await entry.confirm()).toBe(true);
  expect(line().realPrice).toBe(170);
  await updateLanguage('zh-Hans-CN');
});

test('in a shop without decimals, digits behind a point join none before it', async () => {
  await setParameters({ price_scale: '0' });
  const entry = openEntry();
  for (const key of '12.50') entry.press(key);
  expect([Number(entry.textOf('realPrice')), entry.error]).toEqual([12, '最多输入0位小数']);
});

test('what is cheaper than the user may sell stays on the pad, and a piece scanned meanwhile on the bill', async () => {
  vi.spyOn(store, 'minDiscount', 'get').mockReturnValue(0.8);
  const entry = openEntry();
  entry.change('200100');
  expect(await entry.confirm()).toBe(false);
  expect(entry.error).toMatch(/^以下货品低于最低折扣80%/);
  entry.change('180');
  await store.addDetailItem(goods);
  expect(await entry.confirm()).toBe(true);
  expect([line().num, line().realPrice]).toEqual([3, 180]);
});

test('quick steps all count, although the stock is asked for each', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockResolvedValue({ [goods.key]: { stockNum: 4 } });
  const changes = new LineChanges(line(), store);
  const steps = [1, 1, 1, -1].map((by) => changes.changeNum((num) => num + by));
  const answers = await Promise.allSettled(steps);
  expect(answers.map(({ status }) => status)).toEqual([
    'fulfilled',
    'fulfilled',
    'rejected',
    'fulfilled',
  ]);
  expect(line().num).toBe(3);
});

test('what is agreed and scanned while the stock is asked for stays', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  line().updateGoods({ stockNum: undefined });
  let tellStock = () => {};
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockImplementation(
    () =>
      new Promise((resolve) => {
        tellStock = () => resolve({ [goods.key]: { stockNum: 9 } });
      }),
  );
  const changes = new LineChanges(line(), store);
  const more = changes.changeNum((num) => num + 1);
  await vi.waitFor(() => expect(GoodsApi.fetchGoodsInventory).toHaveBeenCalled());
  await changes.changePrice(150);
  await store.addDetailItem(goods);
  tellStock();
  await more;
  expect([line().num, line().realPrice]).toEqual([4, 150]);
});
