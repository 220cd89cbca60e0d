import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Rec } from '../../../server/core/records/record';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { BillPrintSvc } from '../BillPrintSvc';
import { PrintApi } from '../PrintApi';
import { PrintManager } from '../PrintManager';
import { SkuTagPrintStore } from './SkuTagPrintStore';
import { TagPrintGoodsStore } from './TagPrintGoodsStore';
import { tagSettings } from './tagSettings';

beforeAll(() => openTestShop());
beforeEach(() => vi.restoreAllMocks());

const withoutBarcode = (row: GoodsItem) =>
  runInAction(() => {
    row.barcode = undefined;
  });

async function openList() {
  const store = new TagPrintGoodsStore();
  await store.reload();
  return store;
}

test('what was chosen stays through searches, and all of a list are chosen or let go together', async () => {
  const store = await openList();
  const [first] = store.dataSource;
  store.chosen.togglePrintItem(first);
  store.chosen.setNumber(first, 5);
  const other = store.dataSource.find(({ tenantSpuId }) => tenantSpuId !== first.tenantSpuId);
  store.setSearchToken(other?.code ?? '');
  await store.reload();
  expect(store.isAllSelected).toBe(false);
  store.toggleSelectAll();
  const count = store.dataSource.length;
  expect(store.isAllSelected).toBe(true);
  expect(store.chosen.totalPrintCount).toBe(5 + count);
  expect(store.chosen.selectedDatasource[0].key).toBe(first.key);
  store.toggleSelectAll();
  expect(store.chosen.totalPrintCount).toBe(5);
});

test('goods that change leave no row out of a list that was scrolled down', async () => {
  const store = await openList();
  await store.loadMore();
  const ids = () => store.dataSource.map(({ key }) => key);
  const shown = ids();
  await store.reload();
  expect(ids()).toEqual(shown);
});

test('every colour and size is listed once, page by page, with its barcode', async () => {
  const store = await openList();
  while (!store.isNoMoreData) await store.loadMore();
  const styles: Rec<'dres_style'>[] = ask('vx-syncdata', { table: 'dres_style' }).rows;
  const isListed = ({ flag, servFlag }: Rec<'dres_style'>) => flag === 1 && !servFlag;
  const inUse = new Set(styles.filter(isListed).map(({ id }: { id: number }) => id));
  const details: GoodsItem[] = ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const expected = details.filter(({ tenantSpuId }) => inUse.has(tenantSpuId));
  const barcodes = (rows: GoodsItem[]) => rows.map(({ barcode }) => barcode).sort();
  expect(barcodes(store.dataSource)).toEqual(barcodes(expected));
  expect(await (await openList()).loadAll()).toHaveLength(expected.length);
});

test('where labels need a barcode, "all" passes over goods without one', async () => {
  await setParameters({ rofa_barcode_print_not_blank: '1' });
  const store = await openList();
  const [bare] = store.dataSource;
  withoutBarcode(bare);
  store.toggleSelectAll();
  expect(store.isAllSelected).toBe(true);
  expect(store.chosen.numberOf(bare)).toBeUndefined();

  store.toggleSelectAll();
  store.chosen.togglePrintItem(bare);
  await expect(store.chosen.print()).rejects.toThrow('没有条码');
  await setParameters({ rofa_barcode_print_not_blank: '0' });
});

test('numbers follow the stock where the shop wants that, one at least', async () => {
  await setParameters({ rofa_barcode_print_count_by_stock_num: '1' });
  const store = await openList();
  store.toggleSelectAll();
  for (const row of store.dataSource) {
    const stock = store.chosen.stock.of(row) as number;
    expect(store.chosen.numberOf(row)).toBe(stock > 0 ? Math.ceil(stock) : 1);
  }

  const ofStyle = new SkuTagPrintStore({ SPUID: String(store.dataSource[0].tenantSpuId) });
  await ofStyle.load();
  ofStyle.toggleSelectAll();
  const numbers = (from: TagPrintGoodsStore | SkuTagPrintStore) =>
    ofStyle.dataSource.map((row) => from.chosen.numberOf(row));
  expect(numbers(ofStyle)).toEqual(numbers(store));
  await setParameters({ rofa_barcode_print_count_by_stock_num: '0' });
});

test('the label template says it as long as the basic settings don’t', async () => {
  const { setting } = tagSettings();
  await setParameters({ rofa_barcode_print_count_by_stock_num: '-1' });
  const store = await openList();
  runInAction(() => setting.set('printCountByStockNum', 1));
  const isMany = (one: GoodsItem) => Number(store.chosen.stock.of(one)) > 1;
  while (!store.isNoMoreData && !store.dataSource.some(isMany)) await store.loadMore();
  const row = store.dataSource.find(isMany) as GoodsItem;
  store.chosen.togglePrintItem(row);
  expect(store.chosen.numberOf(row)).toBe(Math.ceil(Number(store.chosen.stock.of(row))));
  store.chosen.togglePrintItem(row);
  await setParameters({ rofa_barcode_print_count_by_stock_num: '0' });
  store.chosen.togglePrintItem(row);
  expect(store.chosen.numberOf(row)).toBe(1);
  runInAction(() => setting.set('printCountByStockNum', 0));
});

test('one day is enough to narrow the goods by when they came on the market', async () => {
  const store = await openList();
  const all = store.dataSource.length;
  const listed = async (date: object) => {
    store.slideFilterChanged({ date });
    await store.reload();
    return store.dataSource.length;
  };
  expect(await listed({ start: '2999-01-01' })).toBe(0);
  expect(await listed({ end: '1999-01-01' })).toBe(0);
  expect(await listed({ start: '1999-01-01' })).toBe(all);
});

test('a step counts from what was just typed, and nothing typed chooses a row again', async () => {
  const { chosen, dataSource } = await openList();
  const [row] = dataSource;
  chosen.togglePrintItem(row);
  chosen.changeNumber(row, () => 12);
  chosen.changeNumber(row, (num) => num + 1);
  expect(chosen.numberOf(row)).toBe(13);
  chosen.togglePrintItem(row);
  chosen.changeNumber(row, () => 12);
  expect(chosen.totalPrintCount).toBe(0);
});

test('labels are printed once, however often the button is pressed', async () => {
  const store = await openList();
  const [row] = store.dataSource;
  store.chosen.togglePrintItem(row);
  store.chosen.setNumber(row, 3);
  const draw = vi.spyOn(PrintApi, 'tagPrint');
  expect(await Promise.all([store.chosen.print(), store.chosen.print()])).toEqual([true, false]);
  expect(draw).toHaveBeenCalledTimes(1);
  const { data } = await draw.mock.results[0].value;
  expect(data.content).toContain(`! 0 200 200 240 3\r\n`);
  expect(data.content).toContain(` ${row.barcode}\r\n`);
});

test('before goods get labels without a price somebody is told which they are', async () => {
  const { chosen, dataSource } = await openList();
  const [row, priced] = dataSource;
  for (const one of [row, priced]) chosen.togglePrintItem(one);
  for (const type of [1, 2, 3, 4, 5] as const) row[`price${type}`] = 0;
  const alert = vi.spyOn(AppAlert, 'alert');
  const draw = vi.spyOn(PrintApi, 'tagPrint').mockClear();
  const answers = ['取消', '继续'];
  alert.mockImplementation((_title, message, buttons) => {
    expect(message).toMatch(new RegExp(`没有售价：${row.code}。`));
    const answer = answers.shift();
    buttons?.find(({ text }) => text === answer)?.onPress?.();
  });
  expect([await chosen.print(), draw.mock.calls.length]).toEqual([false, 0]);
  expect([await chosen.print(), draw.mock.calls.length]).toEqual([true, 1]);
  alert.mockRestore();
});

test('goods of a bill get as many labels as there were pieces', async () => {
  const store = await openList();
  const [one, two] = store.dataSource;
  const labels = new SkuTagPrintStore({ SPUID: '', details: { [one.key]: 4, [two.key]: -1 } });
  await labels.load();
  expect(labels.dataSource.map(({ barcode }) => barcode)).toEqual([one.barcode, two.barcode]);
  expect(labels.chosen.numberOf(one)).toBe(4);
  expect(labels.chosen.numberOf(two)).toBeUndefined();

  const ofStyle = new SkuTagPrintStore({ SPUID: String(one.tenantSpuId) });
  await ofStyle.load();
  expect(ofStyle.dataSource.length).toBeGreaterThan(1);
  expect(ofStyle.chosen.totalPrintCount).toBe(0);
});

test('the same goods of two purchases get their labels together', async () => {
  const purchases: Rec<'purchase'>[] = ask('vx-trade-purBill-findBill', {}).rows;
  // What went back to the supplier needs no labels.
  const bills = purchases.filter(({ totalNum }) => totalNum > 0).slice(0, 2);
  const labels = new SkuTagPrintStore({ billIds: bills.map(({ id }) => id).join() });
  await labels.load();
  const pieces = bills.reduce((sum, { totalNum }) => sum + totalNum, 0);
  expect(bills).toHaveLength(2);
  expect(labels.chosen.totalPrintCount).toBe(pieces);

  const [{ id, totalNum }] = bills;
  const ofOne = new SkuTagPrintStore({ billIds: id });
  await ofOne.load();
  expect(ofOne.chosen.totalPrintCount).toBe(totalNum);
});

test('goods codes without a template lead to the choice, until somebody has chosen one anywhere', async () => {
  runInAction(() => {
    Object.assign(stores.commonStore, { usingPzcode: 1, showPzcode: true, pzCodeTemplateId: 0 });
    stores.commonStore.userParams.print_userPrintMode = '0';
  });
  expect(PrintManager.shared().isPrintV3).toBe(false);
  const store = await openList();
  store.chosen.togglePrintItem(store.dataSource[0]);
  const draw = vi.spyOn(PrintApi, 'getTemplateInstruction');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  expect(await store.chosen.print()).toBe(false);
  expect(draw).not.toHaveBeenCalled();
  expect(alert.mock.calls.map(([, message]) => message)).toEqual(['请先选择货品码标签模板']);

  // Another device chooses one.
  const { rows } = ask('vx-printer-findPZMTemplates', {});
  ask('vx-printer-usePZMTemplate', { id: rows[0].id });
  const print = vi.spyOn(BillPrintSvc, 'printTag').mockResolvedValue(true);
  expect(await store.chosen.print()).toBe(true);
  expect(print.mock.calls[0][0].extParams?.pzCodeTemplateId).toBe(rows[0].id);
});
