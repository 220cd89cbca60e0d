// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { BillType } from '../bill/BillType';
import { BillHistoryCoreStore } from '../bill/history/BillHistoryCoreStore';
import { BillHistoryScreen } from '../bill/history/BillHistoryScreen';
import { ask, openTestShop } from '../bill/testShop';
import { ListBaseStore } from '../components/list/ListBaseStore';
import { stores } from '../core/stores';
import { GoodsBatchOptionsScreen } from '../goods/batch/GoodsBatchOptionsScreen';
import { GoodsAdjustmentStore } from '../goods/batch/records/GoodsAdjustmentStore';
import { GoodsBatchEnableAndDisableDetailScreen } from '../goods/batch/records/GoodsStateDetails';
import { GoodsApi } from '../goods/GoodsApi';
import { measurePages } from '../navigation/measurePages';
import { renderPages } from '../navigation/renderPages';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(async () => {
  measurePages();
  await openTestShop();
  stores.purchaseHistoryStore = new BillHistoryCoreStore(BillType.PURCHASE);
  // With two rows a page the lists are longer than what is first loaded, so a tick that reached
  // just the loaded rows would give a smaller number than the tests expect.
  ListBaseStore.prototype.pageSize = 2;
});
afterEach(cleanup);

const open = async (page: Parameters<typeof renderPages>[0][string], params?: object) => {
  const pages = await renderPages({ Home: null, Page: page, BillPrintBarCodeScreen: null });
  act(() => pages.current?.navigate('Page', params));
  return pages;
};
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByText(name));

test('all goods of a batch are ticked, not only those on show', async () => {
  await open(GoodsBatchOptionsScreen, { first: 'batchDisable' });
  // The pattern wants a number that doesn't begin with 0, so the query waits until a real count is
  // shown. From "将操作全店12款" the next line takes the string "12", which must come back in the label
  // of the ticked goods.
  const whole = await screen.findByText(/将操作全店[1-9]\d+款/);
  const [count] = whole.textContent?.match(/\d+/) ?? [];
  await press('全选');
  expect(await screen.findByText(`已选${count}款`)).toBeTruthy();
});

test('all purchases get their labels, not only those on show', async () => {
  const { total } = ask('vx-trade-purBill-findBill', { flag: 1, shopId: 11 });
  // A total of two or less would fit on one page, and the test would then prove nothing.
  expect(total).toBeGreaterThan(2);
  const date = { start: '2000-01-01', end: '2999-01-01' };
  const pages = await open(BillHistoryScreen, { billType: BillType.PURCHASE, date });
  fireEvent.click(await screen.findByLabelText('打印标签'));
  await screen.findAllByTestId('history-bill');
  await press('全选');
  // The label carries the number of ticked bills, so this press finds its button only if the tick
  // covers the total and not the two of a page.
  await press(`打印标签(${total})`);
  const opened = pages.current?.getCurrentRoute()?.params as { billIds: string } | undefined;
  expect(opened?.billIds.split(',')).toHaveLength(total);
});

test('all goods of a record are taken back, not only those on show', async () => {
  const { data } = await GoodsApi.loadGoods({ jsonParam: { flag: 1, pageSize: 5 } });
  const { rows = [] } = data;
  const tenantSpuIds = rows.map((row) => row.tenantSpuId).join();
  ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds } });
  const records = new GoodsAdjustmentStore('state');
  await records.reload();
  const [{ id }] = records.dataSource;
  await open(GoodsBatchEnableAndDisableDetailScreen, { id, enableGoods: false });
  // Ticking has to wait for the rows. The matcher skips elements without text of their own and
  // compares the whole text content, so a name that is put together from several nodes is found
  // too.
  await screen.findAllByText(
    ({ length }, element) =>
      length > 0 && rows.some(({ name }) => element?.textContent?.includes(name)),
  );
  await press('全选');
  await press('恢复启用');
  // Enabling goes on after the click, hence the retries. All five goods must be back under flag 1;
  // a tick on one page would bring back two.
  await vi.waitFor(() => expect(ask('vx-dres-spu-list', { tenantSpuIds, flag: 1 }).total).toBe(5));
});
