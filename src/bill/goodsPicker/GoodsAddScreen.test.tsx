// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { defaultSetting, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { CheckBillEditorStore } from '../../stock/check/CheckBillEditorStore';
import { BillType } from '../BillType';
import { takePickedGoods } from '../editorPage/takePickedGoods';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../testShop';
import { AddGoodsWithImageCell } from './cells/AddGoodsWithImageCell';
import type { CellProps } from './cells/CellProps';
import { GoodsAddSPUItemCell } from './cells/GoodsAddSPUItemCell';
import { GoodsAddScreen } from './GoodsAddScreen';
import { GoodsAddScreenV2 } from './GoodsAddScreenV2';
import { GoodsAddStore } from './GoodsAddStore';

// The animations ask for it as soon as they are imported.
vi.hoisted(() => {
  window.matchMedia = () => ({ matches: true, addEventListener: () => undefined }) as never;
});

let sale: SaleEditorStore;

beforeAll(async () => {
  sale = await openTestShop();
});
afterEach(cleanup);

test.each([
  ['a sale', BillType.SALE, () => sale, {}, ['新增', '全部分类']],
  [
    'a purchase from the linked wholesaler',
    BillType.PURCHASE,
    () => new PurchaseEditorStore(),
    { isWr: true },
    ['全部分类'],
  ],
  ['a stock check', BillType.CHECK, () => new CheckBillEditorStore(), {}, []],
])('%s offers new goods and filters as it may', async (_bill, billType, store, params, offered) => {
  const pages = await renderPages({ Home: null, GoodsAddView: GoodsAddScreen });
  act(() => pages.navigate('GoodsAddView', { billType, store: store(), ...params }));
  await screen.findByText('完成');
  expect(['新增', '全部分类'].filter((text) => screen.queryByText(text))).toEqual(offered);
});

test.each([
  ['in the first layout', GoodsAddScreenV2],
  ['in the second one', GoodsAddScreen],
])('who may make no goods isn’t offered new ones: %s', async (_layout, Picker) => {
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.goods.add);
  const pages = await renderPages({ Home: null, GoodsAddScreenV2: Picker });
  act(() => pages.navigate('GoodsAddScreenV2', { billType: BillType.SALE, store: sale }));
  await screen.findByText('完成');
  expect(screen.queryByText('新增')).toBeNull();
  may.mockRestore();
});

test.each([
  ['a search that finds nothing says so', '没有这样的款', '暂无数据'],
  ['a shop without goods hears what comes first', '', '还没有货品'],
])('%s', async (_reason, searched, text) => {
  if (!searched) {
    vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemsWithParams').mockResolvedValue([]);
    vi.spyOn(GoodsSvc, 'fetchGoodsPage').mockResolvedValue({ items: [], styleCount: 0 });
  }
  const picker = new GoodsAddStore(BillType.SALE);
  picker.setSearchText(searched);
  const pages = await renderPages({ Home: null, GoodsAddScreenV2 });
  act(() => pages.navigate('GoodsAddScreenV2', { billType: 'sale', getStore: () => picker }));
  await screen.findByText(text, { exact: false }, { timeout: 30_000 });
  vi.restoreAllMocks();
});

const Cells = ({ route }: ScreenProps<CellProps>) => (
  <>
    <AddGoodsWithImageCell {...route.params} />
    <GoodsAddSPUItemCell {...route.params} />
  </>
);

test('no button stands in another one', async () => {
  const store = new GoodsAddStore(BillType.SALE);
  const [goodsItem] = await GoodsSvc.fetchSPUGoodsItemsWithParams({ limit: 1 });
  const pages = await renderPages({ Home: null, Cells });
  act(() => pages.navigate('Cells', { goodsItem, store }));
  expect(await screen.findAllByRole('button', { name: RegExp(goodsItem.name) })).toHaveLength(3);
  expect(document.querySelector('button button')).toBeNull();
});

test('who goes back with ticked goods is asked once before they are dropped', async () => {
  const ask = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  const answer = (button: 0 | 1) => act(async () => ask.mock.lastCall?.[2]?.[button].onPress?.());
  const pages = await renderPages({ Home: null, GoodsAddScreenV2 });
  const isOpen = () => pages.current?.getRootState()?.routes.length === 2;
  const goBack = () => act(async () => pages.goBack());
  const open = async () => {
    act(() => pages.navigate('GoodsAddScreenV2', { billType: BillType.SALE }));
    await screen.findByText('完成');
  };
  await open();
  await goBack();
  expect([isOpen(), ask.mock.calls]).toEqual([false, []]);

  await open();
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  act(() => sale.stashDetailItem(shirt, false));
  await goBack();
  await answer(0);
  expect([isOpen(), sale.isPicking]).toEqual([true, true]);
  await goBack();
  await answer(1);
  expect([isOpen(), sale.isPicking, ask.mock.calls.length]).toEqual([false, false, 2]);
});

test('a bill isn’t paid over a quantity that is refused beside it', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
  const picker = new GoodsAddStore(BillType.SALE);
  const pages = await renderPages({ Home: null, GoodsAddScreenV2 });
  act(() => pages.navigate('GoodsAddScreenV2', { billType: 'sale', getStore: () => picker }));
  await screen.findByText('完成');
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await vi.waitFor(() => expect(picker.stockOf(shirt)).toBeDefined());
  act(() => sale.stashDetailItem(shirt));
  await act(() => picker.changeNum(shirt, 9999).catch(() => undefined));
  expect([await takePickedGoods(sale), sale.totalNum]).toEqual([false, 0]);
  await act(() => takePickedGoods(sale));
  expect(sale.totalNum).toBe(1);
});

test('a search that finds none of the supplier’s goods says that only his are shown', async () => {
  const store = new PurchaseEditorStore();
  store.setSupplier({ id: 1, name: '新供应商' });
  await LocalSettings.setLocalSettingByKey(defaultSetting.purchaseOnlyShowCurrSuppGoods, true);
  const picker = new GoodsAddStore(BillType.PURCHASE, {}, store);
  picker.setSearchText('没有这样的款');
  const pages = await renderPages({ Home: null, GoodsAddScreenV2 });
  act(() => pages.navigate('GoodsAddScreenV2', { billType: 'purchase', getStore: () => picker }));
  await screen.findByText('关闭“只看当前供应商”可查看全部', { exact: false }, { timeout: 30_000 });
  await LocalSettings.setLocalSettingByKey(defaultSetting.purchaseOnlyShowCurrSuppGoods, false);
});
