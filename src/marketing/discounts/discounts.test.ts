import dayjs from 'dayjs';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BatchPickGoodsStore } from '../../goods/picker/BatchPickGoodsStore';
import { ActivityApi } from '../activities/ActivityApi';
import { ActivityListStore } from '../activities/ActivityListStore';
import { activityKinds } from '../activities/activityKinds';
import { BatchEditState } from './BatchEditState';
import { DiscountGoodsStore } from './DiscountGoodsStore';
import { ExecType } from './goodsRule';
import { TLDiscountActEditStore } from './TLDiscountActEditStore';

let sale: Awaited<ReturnType<typeof openTestShop>>;
let goods: GoodsItem[];

const keyOf = ({ spuID }: GoodsItem) => String(spuID);
const { discount, price } = ExecType;

async function listed() {
  const list = new ActivityListStore(activityKinds.timeLimitDiscount);
  await list.reload();
  return list.dataSource;
}

beforeAll(async () => {
  sale = await openTestShop();
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 60 });
  goods = [...new Map(found.map((item) => [item.spuID, item])).values()].filter(
    ({ isSpecialPrice }) => !isSpecialPrice,
  );
});
beforeEach(async () => {
  for (const { id } of await listed()) await ActivityApi.end({ jsonParam: { id } });
});

async function newDiscount() {
  const store = new TLDiscountActEditStore();
  store.setName('换季');
  store.setDay('startDate', new Date());
  store.setDay('endDate', dayjs().add(3, 'day').toDate());
  const editor = new DiscountGoodsStore(store.rules);
  await editor.choose(goods.slice(0, 5).map(keyOf));
  return { store, editor };
}

/** What the goods cost on a new sale, instead of 100. */
async function prices(items: GoodsItem[]) {
  sale.reset();
  await sale.promotions.load('timeLimit');
  for (const item of items) await sale.addDetailItem(GoodsItem.copy(item, { price1: 100 }), 1);
  return Array.from(sale.details.values(), ({ roundRealPrice }) => roundRealPrice).reverse();
}

test('goods cost what their discount says, also those that are added while it runs', async () => {
  const { store, editor } = await newDiscount();
  expect(editor.isComplete).toBe(false);
  editor.setAll({ execType: discount, execNum: 85 });
  editor.setRule(keyOf(goods[3]), { execType: price, execNum: 59.9 });
  store.updateActRules([...editor.rules.values()]);
  await store.commit();
  expect(await prices(goods.slice(2, 6))).toEqual([85, 59.9, 85, 100]);

  const [{ id }] = await listed();
  const again = new TLDiscountActEditStore({ type: 'query', actId: id });
  await again.loadDetails();
  expect(again.rules.map(({ execNum }) => execNum)).toEqual([85, 85, 85, 59.9, 85]);
  const more = new DiscountGoodsStore(again.rules);
  await more.choose([keyOf(goods[5]), ...goods.slice(0, 5).map(keyOf)]);
  more.setRule(keyOf(goods[5]), { execType: discount, execNum: 50 });
  await again.saveRules([...more.rules.values()]);
  expect(await prices(goods.slice(2, 6))).toEqual([85, 59.9, 85, 50]);
});

test('no offer raises a price: where it would, and on special offer, goods cost what they cost', async () => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: price, execNum: 99 });
  store.updateActRules([...editor.rules.values()]);
  await store.commit();
  sale.reset();
  await sale.promotions.load('timeLimit');
  sale.updateDiscount(0.8);
  const priced = [
    { price1: 130 },
    // With the discount that everybody gets it costs less.
    { price1: 120 },
    { price1: 70 },
    { price1: 120, special: 1, isSpecialPrice: true },
  ];
  for (const [index, fields] of priced.entries()) {
    await sale.addDetailItem(GoodsItem.copy(goods[index], fields), 1);
  }
  expect(sale.detailItems.map(({ roundRealPrice }) => roundRealPrice).sort()).toEqual([
    120, 56, 96, 99,
  ]);
  expect(sale.promotions.timeLimitedLines.size).toBe(1);

  const picker = new BatchPickGoodsStore({});
  await picker.reload();
  expect(picker.dataSource.filter(({ special }) => special === 1)).toEqual([]);
  expect(picker.slideFilterOrgDataSource.map(({ key }) => key)).not.toContain('special');
});

test('saved unchanged, a discount stays what it was', async () => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 85 });
  store.updateActRules([...editor.rules.values()]);
  await store.commit();
  const [{ id }] = await listed();
  const again = new TLDiscountActEditStore({ type: 'update', actId: id });
  await again.loadDetails();
  await again.commit();
  const saved = ask('vx-act-timeLimitDiscountAct-get', { id });
  expect(saved.spuList[0].execVal).toEqual({ execType: 1, execNum: 8.5 });
});

test.each([
  ['a discount that multiplies the price', { execType: 1, execNum: 85 }],
  ['goods for nothing', { execType: 2, execNum: 0 }],
  ['no rule at all', undefined],
])('the server refuses %s', async (_reason, execVal) => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 85 });
  store.updateActRules([...editor.rules.values()]);
  const { jsonParam } = store.formData();
  const spuList = store.spus.map((entry) => ({ ...entry, execVal }));
  expect(() =>
    ask('vx-act-timeLimitDiscountAct-save', { ...jsonParam, spuList, hashKey: 'wrong' }),
  ).toThrow('请设置');
});

test('only a discount that was never loaded needs the network to be edited', async () => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 85 });
  store.updateActRules([...editor.rules.values()]);
  await store.commit();
  const [{ id }] = await listed();
  const [loaded, unloaded] = [1, 2].map(
    () => new TLDiscountActEditStore({ type: 'query', actId: id }),
  );
  await loaded.loadDetails();
  vi.spyOn(loaded.kind, 'load').mockRejectedValue(new Error('no network'));
  await Promise.all([loaded.edit(), unloaded.edit()]);
  vi.mocked(loaded.kind.load).mockRestore();
  expect([loaded.canEdit, unloaded.canEdit]).toEqual([true, false]);
});

test('refused goods leave the discount as it was', async () => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 85 });
  store.updateActRules([...editor.rules.values()]);
  const before = store.rules;
  vi.spyOn(store.kind, 'save').mockRejectedValueOnce(new Error('no network'));
  await expect(store.saveRules(before.slice(1))).rejects.toThrow('no network');
  expect(store.rules).toEqual(before);
});

test.each([
  ['a discount', discount, '85.6', discount, { execType: 1, execNum: 86 }],
  ['none that is no discount', discount, '100', discount, undefined],
  ['85 as a price too', discount, '85', price, { execType: 2, execNum: 85 }],
  ['no price of 199 as a discount', price, '199', discount, undefined],
])('the sheet for many goods reports %s', (_what, typedAs, text, execType, rule) => {
  const state = new BatchEditState();
  state.setType(typedAs);
  state.type(text);
  state.setType(execType);
  expect(state.rule).toEqual(rule);
});

test('goods that are chosen while the others still load stay in the list', async () => {
  const { editor } = await newDiscount();
  const again = new DiscountGoodsStore([...editor.rules.values()]);
  const loading = again.load();
  await again.choose(goods.slice(0, 7).map(keyOf));
  await loading;
  expect(again.goodsItems).toHaveLength(7);
});

test('goods and days that another page proposes only lack their numbers', async () => {
  const spus = goods.slice(0, 3).map(({ spuID, name }) => ({ tenantSpuId: spuID, name }));
  const actDateRange = { startDate: new Date(), endDate: dayjs().add(7, 'day').toDate() };
  const store = new TLDiscountActEditStore({ spus, actDateRange, fromOperation: true });
  store.setName('清仓');
  expect(store.check()).toBe('setEachDiscount');
  store.updateActRules(store.rules.map((rule) => ({ ...rule, execNum: 70 })));
  await store.commit();
  expect(await listed()).toMatchObject([{ actName: '清仓', spuNum: 3 }]);
});

test('only ticked goods are set together, and each rule keeps its place', async () => {
  const { editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 90 });
  editor.setChoosing(true);
  editor.selectedGoodsItems.toggle(editor.goodsItems[3]);
  editor.selectedGoodsItems.toggle(editor.goodsItems[1]);
  editor.setAll({ execType: price, execNum: 50 });
  expect([...editor.rules.values()].map(({ execNum }) => execNum)).toEqual([90, 50, 90, 50, 90]);
  expect(editor.isChoose).toBe(false);
});

test('the choice keeps what an earlier search found, and nothing that another activity has', async () => {
  const [first, second] = goods.map(keyOf);
  const picker = new BatchPickGoodsStore({ selectedSpuIds: [first], conflictSpuIds: [second] });
  picker.setSearchToken(goods[2].name);
  await picker.reload();
  picker.ticked.toggleAll(picker.dataSource);
  const [shown, others] = picker.selectedGoodsItems;
  expect(shown.length).toBeGreaterThan(0);
  expect([...shown.map(({ tenantSpuId }) => String(tenantSpuId)), ...others]).toContain(first);
  const blocked = new BatchPickGoodsStore({ selectedSpuIds: [first], conflictSpuIds: [-1] });
  await blocked.reload();
  blocked.ticked.toggleAll(blocked.dataSource);
  expect(blocked.ticked.size).toBe(0);
});

test('without the right nobody changes a discount, on the server either', async () => {
  const { store, editor } = await newDiscount();
  editor.setAll({ execType: discount, execNum: 85 });
  store.updateActRules([...editor.rules.values()]);
  await store.commit();
  const [{ id }] = await listed();
  await openTestShopAs('13800000003');
  const { jsonParam } = store.formData();
  expect(() =>
    ask('vx-act-timeLimitDiscountAct-save', { ...jsonParam, id, hashKey: 'clerk' }),
  ).toThrow('权限');
});
