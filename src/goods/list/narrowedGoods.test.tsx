// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { WayPicker } from '../../components/popup/WayPicker';
import { stores } from '../../core/stores';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { TagPrintGoodsStore } from '../../print/labels/TagPrintGoodsStore';
import { BATCH_OPTIONS, isMeant } from '../batch/batchOptions';
import { GoodsBatchOptionsStore } from '../batch/GoodsBatchOptionsStore';
import { GoodsApi } from '../GoodsApi';
import type { NarrowedGoods } from '../picker/NarrowedGoods';
import { GoodsListStore } from './GoodsListStore';
import { GoodsSums } from './GoodsSums';

beforeAll(() => openTestShop());

async function found(conditions: object) {
  const { data } = await GoodsApi.loadGoods({ jsonParam: { ...conditions, pageSize: 0 } });
  return (data.rows ?? []).map(({ tenantSpuId }) => tenantSpuId).sort();
}

test('what is done to many goods is done to those that the list shows', async () => {
  const date = { start: '2020-01-01', end: '2020-01-02' };
  const list = new GoodsListStore({ date, filter: { stdpriceGte: 100 } });
  await list.reload();
  const all = list.total;
  const [{ season, classId, name }] = list.dataSource as unknown as Record<string, never>[];
  const filters = list.slideFilterDataSource;
  list.slideFilterChanged(list.panel.choose(filters, 'season', { key: season, name: '' }));
  list.filterChanged({ currentSelectedKey: classId, displayName: '' } as never);
  list.setSearchToken(String(name).slice(-1));
  await list.reload();
  expect([list.total > 0, list.total < all / 2]).toEqual([true, true]);

  let before: NarrowedGoods = list;
  for (const { key, conditions } of BATCH_OPTIONS) {
    const page = new GoodsBatchOptionsStore(key, before);
    await page.reload();
    const asked = page.total ? (await page.range()).spuRange.spuQryParam : page.shownConditions;
    expect(await found(asked)).toEqual(await found({ ...list.shownConditions, ...conditions }));
    before = page;
  }
  const labels = new TagPrintGoodsStore(list);
  await labels.reload();
  await labels.loadAll();
  const labelled = () => [...new Set(labels.dataSource.map(({ tenantSpuId }) => tenantSpuId))];
  expect(labelled().sort()).toEqual(await found(list.shownConditions));

  // Its own filters are all that narrows it as soon as somebody looks for something else.
  labels.setSearchToken('');
  await labels.reload();
  await labels.loadAll();
  const { classId: ofClass, flag } = list.shownConditions;
  expect(labelled().sort()).toEqual(await found({ classId: ofClass, season, flag, servFlag: 0 }));
});

test('whoever looks for a colour and a size gets labels for these alone', async () => {
  const all = new TagPrintGoodsStore();
  await all.reload();
  const [{ colorID, sizeID }] = all.dataSource;
  const list = new GoodsListStore();
  const filters = list.slideFilterDataSource;
  list.panel.choose(filters, 'colorIds', { key: `${colorID},0`, name: '' });
  list.slideFilterChanged(list.panel.choose(filters, 'sizeIds', { key: sizeID, name: '' }));
  const labels = new TagPrintGoodsStore(list);
  await labels.reload();
  const found = await labels.loadAll();
  const skus = found.map((row) => `${row.colorID} ${row.sizeID}`);
  expect([...new Set(skus)]).toEqual([`${colorID} ${sizeID}`]);
  expect(found.length).toBeGreaterThan(1);
});

test('a list of stopped goods leads to nothing that is done to goods in use', () => {
  const offered = BATCH_OPTIONS.filter((option) => isMeant(option, { flag: '0' }));
  expect(offered.map(({ key }) => key)).toEqual(['batchEnable', 'batchOperate', 'batchDel']);
});

test('each page to which the list leads begins with it', () => {
  stores.homeFigures = new HomeFiguresStore();
  vi.spyOn(WayPicker, 'show').mockImplementation(({ ways }) => ways[0].open() as never);
  const open = vi.fn();
  const store = new GoodsListStore();
  render(<GoodsSums store={store} navigation={{ push: open, navigate: open } as never} />);
  for (const button of screen.getAllByRole('button')) fireEvent.click(button);
  expect(open.mock.calls.map(([, params]) => params?.list === store)).toEqual([true, true]);
});
