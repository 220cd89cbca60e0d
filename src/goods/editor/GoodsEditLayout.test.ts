import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { amktApi } from '../../core/market/amktApi';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import type { GoodsDetail } from './GoodsDetail';
import { GoodsEditStore, type GoodsEditType } from './GoodsEditStore';
import { goodsForm } from './goodsForm';
import type { RowValue } from './goodsProperties';

let goodsId: number;

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.homeFigures = new HomeFiguresStore();
  await stores.commonStore.getNoSizeColorItem();
  goodsId = ask('vx-dres-spu-list', { pageSize: 1 }).rows[0].id;
});
beforeEach(() => vi.restoreAllMocks());

async function opened(type: GoodsEditType) {
  const store = new GoodsEditStore({ type, ...(type !== 'add' && { goodsId }) });
  await store.load();
  return store;
}

const shown = ({ layout }: GoodsEditStore) => layout.goodsUIDataSource.map(({ key }) => key);

test('what the boss hides is gone for the shop, and what he leaves half-way stays', async () => {
  const store = await opened('add');
  const { layout } = store;
  expect(shown(store)).toContain('brandId');
  layout.onEditUI();
  layout.show('brandId', false);
  layout.cancelEditUI();
  expect(shown(store)).toContain('brandId');

  layout.onEditUI();
  layout.show('brandId', false);
  layout.show('docId', false);
  await layout.saveUIConfig();
  expect(shown(store)).not.toContain('brandId');
  await stores.commonStore.loadGoodUIConfig();
  const next = shown(await opened('add'));
  expect(next).toContain('name');
  expect(next).not.toContain('brandId');
  expect(next).not.toContain('docId');
  ask('vx-dres-saveUIConfig', { tds: '' });
  await stores.commonStore.loadGoodUIConfig();
});

test('goods that are added for a purchase have only the pieces that come with it', async () => {
  const keys = async (params: object) => {
    const store = new GoodsEditStore({ type: 'add', ...params });
    await store.load();
    return shown(store).filter((key) => ['storageGroup', 'directInv'].includes(key));
  };
  expect(await keys({})).toEqual(['storageGroup', 'directInv']);
  expect(await keys({ goPurchaseHandler: () => undefined })).toEqual([]);
});

test.each<[string, GoodsEditType, Record<string, unknown>, string[], string[]]>([
  [
    'new goods without colours',
    'add',
    { enableColorSize: false },
    ['enableColorSize', 'directInv', 'stdprice1'],
    ['colorId', 'prices', 'flag', 'saleEndDate', 'detailImage'],
  ],
  [
    'a price for each colour and size',
    'edit',
    { priceBySku: true },
    ['prices', 'colorId', 'flag'],
    ['stdprice1', 'purPrice', 'directInv'],
  ],
  [
    'goods that are looked at',
    'check',
    { saleCycle: 30 },
    ['saleEndDate', 'detailImage', 'stdprice1'],
    ['docId', 'enableColorSize', 'saleCycle', 'flag'],
  ],
])('the rows of %s', async (_reason, type, values, there, absent) => {
  const store = await opened(type);
  for (const [key, value] of Object.entries(values)) store.setProperty(key, value as RowValue);
  const rows = shown(store);
  expect(rows).toEqual(expect.arrayContaining(there));
  expect(rows.filter((key) => absent.includes(key))).toEqual([]);
});

test('who may change little sends little: the rest stays as it is', async () => {
  const { stdprice1, goodsEditBarcodeGroup, goodsEditClassId } = Features.goods;
  const granted = [stdprice1, goodsEditBarcodeGroup, goodsEditClassId];
  vi.spyOn(PermissionSvc, 'hasPermission').mockImplementation((right) => granted.includes(right));
  vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  const store = await opened('edit');
  const price = store.layout.goodsUIDataSource.find(({ key }) => key === 'stdprice1');
  expect(price?.editEnable).toBe(false);
  const { spuCommonDto, spuExtraDto, spuBarcodes } = goodsForm(store);
  expect(spuCommonDto).toEqual({ flag: true });
  expect(spuExtraDto).not.toHaveProperty('brandId');
  expect(spuExtraDto).toHaveProperty('classId');
  expect(spuBarcodes?.length).toBeGreaterThan(0);
});

test('who may not change suppliers gives goods one, and leaves that which they have', async () => {
  vi.spyOn(PermissionSvc, 'hasPermission').mockImplementation(
    (right) => right !== Features.provider.update,
  );
  const store = await opened('edit');
  expect(store.getPropertyFormValue('orgSuppId')).toBeGreaterThan(0);
  expect(shown(store)).not.toContain('orgSuppId');
  runInAction(() => {
    const { spuExtraDto, ...detail } = store.originalData as GoodsDetail;
    store.originalData = { ...detail, spuExtraDto: { ...spuExtraDto, orgSuppId: 0 } };
  });
  expect(shown(store)).toContain('orgSuppId');
  expect(shown(await opened('add'))).toContain('orgSuppId');
});

test('a price that the chain keeps in step is only read', async () => {
  const store = await opened('edit');
  runInAction(() => {
    store.originalData = store.originalData && {
      ...store.originalData,
      isChain: true,
      autoSyncPrice: true,
    };
  });
  const readOnly = store.layout.goodsUIDataSource.filter(({ editEnable }) => !editEnable);
  expect(readOnly.map(({ key }) => key)).toEqual(
    expect.arrayContaining(['purPrice', 'stdprice1', 'enableColorSize']),
  );
});

test('what goods cost in the mall follows from the price that is typed, for who may see that one', async () => {
  const { priceTypeStore, commonStore } = stores;
  const rule = { localPriceTypeId: 1, percentage: 0.85, addition: 2, pricedec: 2 };
  const openMall = (state: number) =>
    runInAction(() => {
      AppMarketConfig.osmState = state;
    });
  openMall(2);
  expect(shown(await opened('add'))).not.toContain('smallPrice');
  await priceTypeStore.saveMallPrice(rule);
  const store = await opened('add');
  store.setProperty('stdprice1', 99);
  expect(shown(store)).toContain('smallPrice');
  // 84.15 + 2, up to the next whole one.
  expect(store.getPropertyShowValue('smallPrice')).toBe(87);
  expect(goodsForm(store)).not.toHaveProperty('smallPrice');
  vi.spyOn(commonStore, 'hasPermission').mockImplementation(
    (right) => right !== Features.goods.stdprice1,
  );
  expect(shown(store)).not.toContain('smallPrice');
  openMall(1);
  vi.spyOn(commonStore, 'hasPermission').mockReturnValue(true);
  expect(shown(await opened('add'))).not.toContain('smallPrice');
});

test('nobody waits for the mall to enter goods: its price comes once it is known to be open', async () => {
  let answer: (reply: object) => void = () => {};
  const reply = new Promise<never>((resolve) => {
    answer = resolve as typeof answer;
  });
  vi.spyOn(amktApi, 'getVipIntegralOpenFlag').mockReturnValue(reply);
  AppMarketConfig.endSession();
  await stores.priceTypeStore.saveMallPrice({ localPriceTypeId: 1 });
  const store = await opened('add');
  expect(shown(store)).not.toContain('smallPrice');
  answer({ data: { val: 2 } });
  await vi.waitFor(() => expect(shown(store)).toContain('smallPrice'));
});
