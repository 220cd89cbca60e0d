import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Session } from '../../../server/core/people/session';
import { records } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { GoodsApi } from '../GoodsApi';
import { BatchAddConflicts } from './BatchAddConflicts';
import { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { batchForm } from './batchForm';

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

const spec = (codeValue: number, name = String(codeValue)) => ({ codeValue, codeName: name, name });
const COLORS = [spec(1), spec(2)];
const SIZES = [spec(7), spec(8)];

let store: BatchAddGoodsStore;
let id: string;

const set = (uniqueID: string | undefined, propKey: string, value: string | number) =>
  store.setProps(propKey, { propKey, value, showValue: value, uniqueID });

function addGoods(name: string) {
  const uniqueID = store.addEmptyGoods();
  set(uniqueID, 'name', name);
  store.setSpec('spec1', uniqueID, COLORS);
  store.setSpec('spec2', uniqueID, SIZES);
  return uniqueID;
}

beforeEach(async () => {
  store = new BatchAddGoodsStore();
  await store.loadLocalConfig();
  id = addGoods('一款');
});

test('what was entered is sold at once: stock, prices and barcodes are there', async () => {
  await set(id, 'purPrice', 50);
  await set(id, 'stdprice1', 100);
  await set(undefined, 'season', 2);
  store.batchUpdateInv(id, 3);
  store.updateBarcodes(id, [['1_7', '2991000000011']]);
  const second = addGoods('二款');
  store.setNum(second, '2_8', 1);
  expect(store.totalSum).toBe(600);
  const [first] = (await store.commit()).ids.split(',');
  const { spuCommonDto, spuExtraDto, spuStockNum } = await GoodsApi.fetchGoodsDetails(first);
  expect(spuCommonDto).toMatchObject({ name: '一款', stdprice1: 100, purPrice: 50 });
  expect(spuExtraDto.season).toBe(2);
  expect(spuStockNum?.map(({ stockNum }) => stockNum)).toEqual([3, 3, 3, 3]);
});

test('goods without a retail price are named before they are saved', async () => {
  expect(store.unpriced.map(({ uniqueID }) => uniqueID)).toEqual([id]);
  await set(id, 'stdprice1', 100);
  expect(store.unpriced).toEqual([]);
});

test('colours and sizes go with their numbers and barcodes', () => {
  store.batchUpdateInv(id, 2);
  store.updateBarcodes(id, [
    ['1_7', 'A'],
    ['2_8', 'A'],
  ]);
  expect(store.conflicts.conflictUniqueIDs).toEqual([id]);
  store.removeSKU(id, 7);
  expect([...(store.inventoryMap.get(id)?.keys() ?? [])]).toEqual(['1_8', '2_8']);
  expect(store.conflicts.conflictUniqueIDs).toEqual([]);
  store.removeSKU(id, 8);
  expect([store.inventoryMap.get(id)?.size, store.spec1.get(id)]).toEqual([0, undefined]);
});

test('a code that goods of the shop or of the batch have is told at once', async () => {
  const { data } = await GoodsApi.loadGoods({ jsonParam: { pageSize: 1 } });
  const other = addGoods('二款');
  await store.updateCode(id, ` ${data.rows?.[0].code} `);
  expect(store.conflicts.codeConflictOf(id)).toContain('店内');
  await Promise.all([store.updateCode(id, 'NEW-1'), store.updateCode(other, 'NEW-1')]);
  expect(store.conflicts.codeConflictOf(other)).toContain('本次新增');
  expect(store.conflicts.conflictUniqueIDs).toEqual([id, other]);
  store.toggleFilterConflictGoodsMode();
  await store.updateCode(other, 'NEW-2');
  // Mended goods stay where they are while one works through the list.
  expect(store.filterDataSource).toHaveLength(store.dataSource.length);
  store.removeGoods(other);
  expect(store.conflicts.conflictUniqueIDs).toEqual([]);
});

test('a profit rate prices goods now, and those whose purchase price comes later', async () => {
  await set(id, 'purPrice', 100);
  const later = addGoods('二款');
  store.prices.setCommonProfit('stdprice1', 35);
  expect(store.valueOf(id, 'stdprice1')).toBe(154);
  await set(later, 'purPrice', 200);
  expect(store.valueOf(later, 'stdprice1')).toBe(308);
});

test('a price that is typed while others are worked out stays', async () => {
  await set(id, 'purPrice', 100);
  store.prices.setCommonProfit('stdprice1', 35);
  testControl.set('vx-dres-spu-autoCalcPrices', { delayMs: 50, times: 1 });
  const working = set(id, 'purPrice', 200);
  await set(id, 'stdprice1', 299);
  await working;
  expect(store.valueOf(id, 'stdprice1')).toBe(299);
});

test('a typed price stays when something is chosen that no price follows from', async () => {
  await setParameters({ init_price_from_supp_purprice: '1' });
  const ruled = vi.spyOn(GoodsApi, 'calculatePrices');
  ruled.mockResolvedValue({ data: { stdprice1: 130 } } as never);
  await set(id, 'orgSuppId', 7);
  await set(id, 'purPrice', 50);
  expect(store.valueOf(id, 'stdprice1')).toBe(130);
  await set(id, 'stdprice1', 299);
  for (const key of ['brandId', 'classId']) await set(id, key, 3);
  expect(store.valueOf(id, 'stdprice1')).toBe(299);
  await set(id, 'orgSuppId', 8);
  expect(store.valueOf(id, 'stdprice1')).toBe(130);
  ruled.mockRestore();
  await setParameters({ init_price_from_supp_purprice: '0' });
});

test('after a lost answer there is one batch, whatever was changed before the next try', async () => {
  const count = async () => (await GoodsApi.loadGoods({ jsonParam: {} })).data.total ?? 0;
  const before = await count();
  testControl.set('vx-dres-spu-createBatch', { drop: 'after', times: 1 });
  await expect(store.commit()).rejects.toThrow();
  await set(id, 'name', '改了名字');
  const { ids, wasSaved } = await store.commit();
  expect(wasSaved).toBe(true);
  expect((await GoodsApi.fetchGoodsDetails(ids)).spuCommonDto.name).toBe('一款');
  expect(await count()).toBe(before + 1);
});

test.each(['on the same page', 'after a restart'])(
  'goods that somebody has deleted since their answer got lost can be saved anew: %s',
  async (when) => {
    testControl.set('vx-dres-spu-createBatch', { drop: 'after', times: 1 });
    await expect(store.commit()).rejects.toThrow('可能已经保存');
    const { data } = await GoodsApi.loadGoods({ jsonParam: { orderBy: 'id desc', pageSize: 1 } });
    const tenantSpuIds = String(data.rows?.[0].id);
    ask('vx-dres-spu-deleteInBatch', { spuRange: { tenantSpuIds } });
    if (when === 'after a restart') {
      store = new BatchAddGoodsStore();
      await store.restoreDataWithStash((await store.loadStashData()) ?? {});
    } else await expect(store.commit()).rejects.toThrow('已被作废、撤销或停用');
    expect(store.ids).toHaveLength(1);
    const { ids, wasSaved } = await store.commit();
    expect([wasSaved, ids === tenantSpuIds]).toEqual([false, false]);
  },
);

test.each(['on the same page', 'after a restart'])(
  'goods that were added after a lost answer are saved, and nothing twice: %s',
  async (when) => {
    const count = async () => (await GoodsApi.loadGoods({ jsonParam: {} })).data.total ?? 0;
    const before = await count();
    testControl.set('vx-dres-spu-createBatch', { drop: 'after', times: 1 });
    await expect(store.commit()).rejects.toThrow();
    if (when === 'after a restart') {
      store = new BatchAddGoodsStore();
      expect(await store.restoreDataWithStash((await store.loadStashData()) ?? {})).toBeTruthy();
      expect(store.ids).toEqual([]);
    }
    addGoods('后加的');
    const { ids } = await store.commit();
    expect(await count()).toBe(before + 2);
    const [last] = ids.split(',').reverse();
    expect((await GoodsApi.fetchGoodsDetails(last)).spuCommonDto.name).toBe('后加的');
    expect(await store.loadStashData()).toBeUndefined();
  },
);

test('who comes back is asked about a draft that isn’t saved, and only told of one that is', async () => {
  const isWanted = vi.fn(async () => false);
  const comeBack = async () => {
    store = new BatchAddGoodsStore();
    await store.loadLocalConfig();
    return store.takeUpDraft(isWanted);
  };
  testControl.set('vx-dres-spu-createBatch', { drop: 'after', times: 1 });
  await expect(store.commit()).rejects.toThrow('可能已经保存');
  expect(await comeBack()).toBeTruthy();
  expect([isWanted.mock.calls.length, store.ids]).toEqual([0, []]);

  addGoods('没保存的');
  testControl.set('vx-dres-spu-createBatch', { drop: 'before', times: 1 });
  await expect(store.commit()).rejects.toThrow('可能已经保存');
  expect(await comeBack()).toBe('');
  expect([isWanted.mock.calls.length, store.ids]).toEqual([1, []]);
});

test('a barcode says which others have it', async () => {
  const other = addGoods('二款');
  store.updateBarcodes(other, [['1_7', '2991000000055']]);
  const { conflicts } = store;
  expect(conflicts.barcodeConflictOf(id, '2991000000055')).toContain('本次新增');
  expect(conflicts.barcodeConflictOf(other, '2991000000055')).toBe('');
  const [known] = records('dres_style_detail', { flag: 1 }, { unitId: 1 } as Session);
  await conflicts.checkBarcode(known.barcode);
  expect(conflicts.barcodeConflictOf(id, known.barcode)).toContain('店内');
});

test('a barcode that is taken is told though nobody could say it of the style codes', async () => {
  const [known] = records('dres_style_detail', {}, { unitId: 1 } as Session);
  store.updateBarcodes(id, [['1_7', known.barcode]]);
  await store.updateCode(id, 'FREE-1');
  testControl.set('vx-dres-spu-checkUqInBatch', { refuse: '请稍后再试', times: 1 });
  const conflicts = new BatchAddConflicts(store);
  await conflicts.checkAll();
  expect(conflicts.barcodeConflictOf(id, known.barcode)).toContain('店内');
});

test('what holds for all goods is kept before the first one has a name', async () => {
  store.removeGoods(id);
  expect(store.dataHasEdit).toBe(false);
  await set(undefined, 'season', 2);
  expect(store.dataHasEdit).toBe(true);
});

test('the draft comes back complete and in its order; after the save there is none', async () => {
  const second = addGoods('二款');
  store.batchUpdateInv(second, 4);
  store.pictures.get(second)?.load({ docId: 'goods-bag-b98d62' });
  store.updateBarcodes(second, [['1_7', '2991000000099']]);
  store.stash();
  const again = new BatchAddGoodsStore();
  await vi.waitFor(async () => expect(await again.loadStashData()).toBeDefined());
  await again.restoreDataWithStash((await again.loadStashData()) ?? {});
  expect(again.ids).toEqual([id, second]);
  expect(again.inventoryMap.get(second)?.get('2_8')).toBe(4);
  expect(again.barcodes.get(second)?.get('1_7')).toBe('2991000000099');
  expect(again.pictures.get(second)?.form.docId).toBe('goods-bag-b98d62');
  again.stash();
  await again.commit();
  expect(await again.loadStashData()).toBeUndefined();
});

test('the page opens before the device has its data', async () => {
  const { commonStore } = stores;
  const { noColorItem } = commonStore;
  const load = vi.spyOn(commonStore, 'getNoSizeColorItem').mockRejectedValue(new Error('closed'));
  runInAction(() => {
    commonStore.noColorItem = {};
  });
  const early = new BatchAddGoodsStore();
  await early.loadLocalConfig();
  expect(early.commonProps.get('directInv')?.value).toBe(1);
  load.mockRestore();
  runInAction(() => {
    commonStore.noColorItem = noColorItem;
  });
});

test('the topmost goods that lacks something is named', () => {
  expect(store.requireCheck()).toBeUndefined();
  const newest = store.addEmptyGoods();
  expect(store.requireCheck()).toMatchObject({ index: 0, uniqueID: newest, propKeys: ['name'] });
  set(newest, 'name', '三款');
  expect(store.requireCheck()).toMatchObject({ uniqueID: newest, propKeys: ['colorIds'] });
});

test('goods that are on the page get one colour and one size, too, where they have none yet', () => {
  const begun = store.addEmptyGoods();
  const coloured = store.addEmptyGoods();
  store.setSpec('spec1', coloured, COLORS);
  store.setUIConfig({ ...store.uiConfig, showDefaultSpec: true });
  const specs = [begun, coloured, id].map((goods) =>
    [store.spec1, store.spec2].map((spec) => spec.get(goods)?.map(({ codeName }) => codeName)),
  );
  expect(specs).toEqual([
    [['均色'], ['均码']],
    [['1', '2'], ['均码']],
    [
      ['1', '2'],
      ['7', '8'],
    ],
  ]);
});

test('sizes that are chosen take the place of the one that all goods get; with none of them it stays', () => {
  store.setUIConfig({ ...store.uiConfig, showDefaultSpec: true });
  const socks = store.addEmptyGoods();
  store.batchUpdateInv(socks, 12);
  const choose = (...more: typeof SIZES) => {
    store.setSpec('spec2', socks, [...store.chosenSpecs('spec2', socks), ...more]);
    return store.spec2.get(socks)?.map(({ codeName }) => codeName);
  };
  expect(choose()).toEqual(['均码']);
  expect([...(store.inventoryMap.get(socks)?.values() ?? [])]).toEqual([12]);
  expect(choose(SIZES[0])).toEqual(['7']);
  expect(choose(SIZES[1])).toEqual(['7', '8']);
});

test('without negative stock no number falls below 0', () => {
  runInAction(() => {
    stores.commonStore.invinoutChecknum = true;
  });
  store.setNum(id, '1_7', 1);
  expect(() => store.setNum(id, '1_7', -1)).toThrow('不能小于0');
  store.batchUpdateInvByStepper(id, -1);
  expect([...(store.inventoryMap.get(id) ?? [])]).toEqual([['1_7', 0]]);
  store.setNum(id, '1_7', 0.35);
  store.batchUpdateInvByStepper(id, -1);
  expect([...(store.inventoryMap.get(id) ?? [])]).toEqual([['1_7', 0]]);
});

test('shared goods go to the shops that were named, not to those of other groups', () => {
  const { commonStore } = stores;
  const { shops, shopId } = commonStore;
  const groupOfBatch = (others: string) => {
    runInAction(() => {
      commonStore.shops = [
        { id: Number(shopId), name: '本店', spuGroups: '3,4' },
        { id: 99, name: '分店', spuGroups: others },
      ] as typeof shops;
    });
    return batchForm(store).spuGroup;
  };
  expect([groupOfBatch('4'), groupOfBatch('3,4')]).toEqual(['3', undefined]);
  runInAction(() => {
    commonStore.shops = shops;
  });
});

test('who may not see brands isn’t asked for one', () => {
  const { commonStore } = stores;
  runInAction(() => {
    commonStore.enableProvinceProxy = true;
  });
  const right = vi.spyOn(commonStore, 'hasGeneralPermission');
  expect(
    [true, false].map((sees) => right.mockReturnValue(sees) && store.prices.asksForBrand),
  ).toEqual([true, false]);
  right.mockRestore();
  runInAction(() => {
    commonStore.enableProvinceProxy = false;
  });
});
