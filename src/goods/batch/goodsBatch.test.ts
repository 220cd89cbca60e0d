import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { GoodsApi } from '../GoodsApi';
import { GoodsPropsAdjustApi } from '../props/GoodsPropsAdjustApi';
import { BatchPropertyStore, getPropertyList } from './BatchPropertyStore';
import { enableOrDisableGoods } from './batchActions';
import { BATCH_OPTIONS } from './batchOptions';
import {
  checkPriceModifyValid,
  checkProfitRate,
  GoodsBatchChangePriceStore,
  GoodsBatchPriceTabMode,
  mayBeDiscount,
  refreshPriceTabs,
} from './GoodsBatchChangePriceStore';
import { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';
import { changeLines } from './records/changeLines';
import { GoodBatchPriceAdjustDetailsStore } from './records/GoodBatchPriceAdjustDetailsStore';
import { GoodsAdjustmentStore } from './records/GoodsAdjustmentStore';
import { GoodsBatchEnableAndDisableDetailStore } from './records/GoodsBatchEnableAndDisableDetailStore';

beforeAll(() => openTestShop());

const found = async (tenantSpuIds: string) => {
  const { data } = await GoodsApi.loadGoods({ jsonParam: { tenantSpuIds, flags: '0,1' } });
  return data.rows ?? [];
};

test('an operation is about the rows on the screen, not about what is typed meanwhile', async () => {
  const store = new GoodsBatchOptionsStore('batchDisable');
  const [{ code }] = await store.reload().then(() => store.dataSource);
  store.setSearchToken(code);
  await store.reload();
  store.setSearchToken('');
  const range = await store.range();
  expect(range).toMatchObject({ isAll: true, count: 1 });
  expect(range.spuRange.spuQryParam).toMatchObject({ searchToken: code, flag: '1' });

  // A list that is loading is waited for.
  const loading = store.reload();
  const { count } = await store.range();
  await loading;
  expect(count).toBe(store.total);
  expect(count).toBeGreaterThan(1);
});

test('ticks stay while other goods are looked for; stopped goods come back from the record', async () => {
  const store = new GoodsBatchOptionsStore('batchDisable');
  await store.reload();
  const chosen = store.dataSource.slice(0, 3);
  for (const goods of chosen) store.toggle(goods);
  store.setSearchToken('没有这样的货品');
  await store.reload();
  const { spuRange, count } = await store.range();
  expect(count).toBe(3);
  const question = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.[0].onPress?.();
  });
  await enableOrDisableGoods(store, true);
  const stock = chosen.reduce((sum, { invNum = 0 }) => sum + invNum, 0);
  expect(question.mock.lastCall?.[1]).toContain(`还有${stock}件库存`);
  question.mockRestore();
  const apiKey = 'vx-dres-spu-disableByWhere';
  await store.run({ apiKey, spuRange }, GoodsApi.goodsFlagChanged);
  expect(store.ticked.size).toBe(0);
  expect((await found(spuRange.tenantSpuIds)).map(({ flag }) => flag)).toEqual([0, 0, 0]);

  const records = new GoodsAdjustmentStore('state');
  await records.reload();
  const details = new GoodsBatchEnableAndDisableDetailStore(records.dataSource[0].id, false);
  await details.reload();
  details.toggle(details.dataSource);
  await details.restore();
  expect((await found(spuRange.tenantSpuIds)).map(({ flag }) => flag)).toEqual([1, 1, 1]);
});

test('what an operation has done is one tap away', async () => {
  const store = new GoodsBatchOptionsStore('batchDisable');
  await store.reload();
  store.toggle(store.dataSource[0]);
  vi.spyOn(store, 'run').mockResolvedValue();
  const open = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.find(({ text = '' }) => ['停用', '操作记录'].includes(text))?.onPress?.();
  });
  await enableOrDisableGoods(store, true);
  expect(open).toHaveBeenCalledExactlyOnceWith('GoodsBatchEnableAndDisableRecordScreen');
  vi.restoreAllMocks();
});

test('all goods of a record are meant, however many it has', async () => {
  const store = new GoodsBatchEnableAndDisableDetailStore(1, true);
  const pages = [2000, 1999].map((length, page) =>
    Array.from({ length }, (_, index) => ({ tenantSpuId: page * 2000 + index + 1, execFlag: 1 })),
  );
  const read = vi.spyOn(GoodsApi, 'goodsPropAdjustBatchModifyDetails');
  read.mockImplementation(async (params) => {
    const { pageNo } = params as { pageNo: number };
    return { code: 0, data: { details: pages[pageNo - 1] } } as never;
  });
  const { count, tenantSpuIds } = await store.buildAutoQueryOperationRange();
  expect([count, tenantSpuIds.at(-1)]).toEqual([3999, 3999]);
  read.mockRestore();
});

test('the mall is offered for many goods to who may change them', () => {
  const { commonStore } = stores;
  runInAction(() => {
    commonStore.mall.isOpen = true;
  });
  const isOffered = () => BATCH_OPTIONS.find(({ key }) => key === 'batchSync')?.isOffered();
  expect(isOffered()).toBe(true);
  const isAnother = (right: string) => right !== Features.goods.batchOperate;
  vi.spyOn(commonStore, 'hasPermission').mockImplementation(isAnother);
  expect(isOffered()).toBe(false);
  vi.restoreAllMocks();
});

test('too many goods, or none, are refused before anything is asked', async () => {
  const store = new GoodsBatchOptionsStore('batchDel');
  await store.reload();
  store.total = 5001;
  await expect(store.range()).rejects.toThrow('筛选');
  store.total = 5000;
  expect((await store.range()).count).toBe(5000);
  store.total = 0;
  await expect(store.range()).rejects.toThrow('没有可删除的货品');
});

test('new prices are typed for each price type, and start anew with another way', async () => {
  const store = new GoodsBatchOptionsStore('batchAdjustPrice');
  await store.reload();
  const [goods] = store.dataSource;
  store.toggle(goods);
  const change = new GoodsBatchChangePriceStore((await store.range()).spuRange);
  await change.loadPriceList();
  change.setPriceInputValue(1, '5');
  change.setPriceTabMode(GoodsBatchPriceTabMode.batchadd);
  expect(change.hasInput).toBe(false);
  change.setPriceInputValue(1, '10');
  await store.run(change.form(), GoodsPropsAdjustApi.adjustPriceBatchByWhere);
  const id = String(goods.tenantSpuId);
  expect((await found(id))[0].stdprice1).toBe(goods.stdprice1 + 10);

  const records = new GoodsAdjustmentStore('price');
  await records.reload();
  const renewLists = vi.fn();
  EventBus.on(EventTypes.REFRESH_GOODS_LIST, renewLists);
  const [record] = records.dataSource;
  const revoke = GoodsPropsAdjustApi.revokePriceBatchRecord;
  vi.spyOn(GoodsPropsAdjustApi, 'revokePriceBatchRecord').mockImplementationOnce(async (form) => {
    await revoke(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(records.revoke(record)).rejects.toThrow('已保存成功');
  expect((await found(id))[0].stdprice1).toBe(goods.stdprice1);
  expect(renewLists).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(records.rowsByKey.has(String(record.id))).toBe(false));
});

test('a factor is asked about where it doubles prices or leaves less than half of them', async () => {
  const change = new GoodsBatchChangePriceStore({} as never);
  const factors = ['8', '85', '0.8', '1.08', '10', '0.08', ''];
  runInAction(() => {
    change.prices = factors.map((inputValue, index) => ({
      codeName: '',
      codeValue: index + 1,
      inputValue,
    }));
  });
  expect(change.doubtfulFactors).toEqual([]);
  change.setPriceTabMode(GoodsBatchPriceTabMode.batchmul);
  for (const [index, factor] of factors.entries()) change.setPriceInputValue(index + 1, factor);
  const asked = () => change.doubtfulFactors.map(({ inputValue }) => inputValue);
  expect(asked()).toEqual(['8', '85', '10', '0.08']);
  const asDiscounts = change.doubtfulFactors.filter(({ inputValue }) => mayBeDiscount(inputValue));

  // Nobody there says 折.
  await updateLanguage('es');
  expect(asked()).toEqual(['8', '85', '10', '0.08']);
  expect(asked().filter(mayBeDiscount)).toEqual([]);
  await updateLanguage('zh-Hans-CN');

  for (const price of asDiscounts) change.takeAsDiscount(price);
  expect(change.prices.map(({ inputValue }) => inputValue)).toEqual([
    '0.8',
    '0.85',
    ...factors.slice(2),
  ]);
});

test('what a batch did and what it couldn’t do are picked out of its goods', async () => {
  const store = new GoodsBatchOptionsStore('batchAdjustPrice');
  await store.reload();
  const byPrice = [...store.dataSource].sort((a, b) => a.stdprice1 - b.stdprice1);
  const chosen = [byPrice[0], byPrice[byPrice.length - 1]];
  for (const goods of chosen) store.toggle(goods);
  const { spuRange } = await store.range();
  const form = { spuRange, typeid: batchadd, stdprice1: -byPrice[0].stdprice1 - 1 };
  await store.run(form, GoodsPropsAdjustApi.adjustPriceBatchByWhere);
  const records = new GoodsAdjustmentStore('price');
  await records.reload();
  const details = new GoodBatchPriceAdjustDetailsStore(records.dataSource[0].id);
  const pickedBy = async (execFlag: string[]) => {
    details.slideFilterChanged({ execFlag });
    await details.reload();
    return details.dataSource.map(({ code }) => code);
  };
  expect(await pickedBy(['-1'])).toEqual([chosen[0].code]);
  expect(await pickedBy(['1'])).toEqual([chosen[1].code]);
  expect(await pickedBy([])).toHaveLength(2);
});

test('a record has old and new prices as their reader writes them', async () => {
  const changedDataProps = [{ label: 'Precio', ov: 145000, nv: 156600.5 }];
  await updateLanguage('es');
  const lines = changeLines({ changedDataProps } as never);
  await updateLanguage('zh-Hans-CN');
  expect(lines).toEqual(['Precio: 145.000,00\u00a0¥ → 156.600,50\u00a0¥']);
});

test('a shop with price rules can work the prices of its goods out anew', async () => {
  const { priceTypeStore } = stores;
  const keys = () => refreshPriceTabs().map(({ key }) => key);
  await priceTypeStore.getPriceItems();
  expect(keys()).toEqual(['brand']);
  const rows = priceTypeStore.priceList.map((priceType) => ({ ...priceType, props: '' }));
  vi.spyOn(GoodsPropsAdjustApi, 'loadPriceList').mockResolvedValueOnce({ data: { rows } } as never);
  await priceTypeStore.getPriceItems();
  expect(keys()).toEqual([]);
});

test('after a lost answer other goods, or another value, are another operation', async () => {
  const store = new GoodsBatchOptionsStore('batchAdjustPrice');
  await store.reload();
  const ids = store.dataSource.slice(0, 2).map(({ tenantSpuId }) => String(tenantSpuId));
  const prices = async () => (await found(ids.join())).map(({ stdprice1 }) => stdprice1);
  const before = await prices();
  const { adjustPriceBatchByWhere: send } = GoodsPropsAdjustApi;
  const raise = (tenantSpuIds: string, stdprice1: number, isLost = false) => {
    const form = { spuRange: { tenantSpuIds }, typeid: batchadd, stdprice1 };
    return store.run(form, async (params) => {
      await send(params);
      if (isLost) throw new KZError(NetErrorType.TimeOut, '超时');
    });
  };
  await expect(raise(ids[0], 10, true)).rejects.toThrow('可能已经保存');
  await raise(ids[1], 10);
  await raise(ids[0], 5);
  await raise(ids[0], 10);
  expect(await prices()).toEqual([before[0] + 15, before[1] + 10]);
});

const { fixedprice, batchadd, batchmul } = GoodsBatchPriceTabMode;

test.each([
  [fixedprice, '0', '统一价格的数值必须大于0'],
  [batchmul, '-1', '统一乘以的数值必须大于0'],
  [batchadd, '-5', undefined],
  [batchadd, '1a', '请输入数字'],
  [fixedprice, '', undefined],
] as const)('by way %s the text "%s" gives %s', (way, text, message) => {
  expect(checkPriceModifyValid(text, way)).toBe(message);
});

test.each([
  ['99.9', true],
  ['5.', true],
  ['100', false],
  ['-1', false],
  ['12.34', false],
])('a profit rate of %s is accepted: %s', (text, isGood) => {
  expect(!checkProfitRate(text)).toBe(isGood);
});

test('the bounds of a stock warning fit each other, unless one is cleared', () => {
  const change = new BatchPropertyStore({ tenantSpuIds: '1', spuQryParam: {} });
  change.choose({ key: 'invWarn', title: 'invWarning' });
  expect(change.lack).toBeTruthy();
  change.setBound('invWarnMax', '5');
  expect(change.checkBound('invWarnMin', '10')).toBeTruthy();
  expect(change.checkBound('invWarnMin', '0')).toBeTruthy();
  change.setClear('invWarnClearMax', true);
  expect(change.checkBound('invWarnMin', '10')).toBeUndefined();
  expect(change.lack).toBeUndefined();
});

test.each([
  ['', '请输入数字'],
  ['0', undefined],
  ['366', '销售天数须在0到365之间'],
])('"%s" days on sale for many goods give %s', (text, message) => {
  const change = new BatchPropertyStore({ tenantSpuIds: '1', spuQryParam: {} });
  change.choose({ key: 'saleCycle', title: 'saleDays' });
  change.enter(text);
  expect(change.lack).toBe(message);
});

test.each([
  ['0', false],
  ['1', false],
  ['2', true],
  ['3', false],
])('in discount mode %s goods get a discount of their own: %s', async (mode, isOffered) => {
  await setParameters({ sales_discount_mode: mode });
  expect(getPropertyList().some(({ key }) => key === 'discount')).toBe(isOffered);
});
