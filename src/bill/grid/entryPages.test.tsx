// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { AppStorage } from '../../core/AppStorage';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { DictSvc } from '../../db/DictSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { navigationRef } from '../../navigation/navigationRef';
import { renderPages } from '../../navigation/renderPages';
import { routeRegistry } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { sounds } from '../../platform/sounds';
import { testKey } from '../../platform/testKey';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { CheckBillEditorStore } from '../../stock/check/CheckBillEditorStore';
import { ApplyGoodsEditStore } from '../../stock/requisition/ApplyGoodsEditStore';
import { TransfersEditorStore } from '../../stock/shopBills/TransfersEditorStore';
import { takePickedGoods } from '../editorPage/takePickedGoods';
import { useBillEditorPage } from '../editorPage/useBillEditorPage';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import routes from '../routes';
import { SaleEditorStore } from '../sale/SaleEditorStore';
import { SaleEditorSession } from '../sale/screen/SaleEditorSession';
import { openTestShop, setParameters } from '../testShop';
import { BillDetailEditor } from './BillDetailEditor';
import { BillDetailEditorStore } from './BillDetailEditorStore';
import { DiffPriceGroupGoodsSelScreen } from './DiffPriceGroupGoodsSelScreen';
import { GroupGoodsSelectionScreen } from './GroupGoodsSelectionScreen';

const ask = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
const answer = (button: 0 | 1) => act(async () => ask.mock.lastCall?.[2]?.[button].onPress?.());
vi.spyOn(sounds, 'play').mockResolvedValue();
let pages: Awaited<ReturnType<typeof renderPages>>;

const front = () => pages.getCurrentRouteName();

beforeAll(async () => {
  Object.assign(routeRegistry, routes);
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
});
beforeEach(async () => {
  ask.mockClear();
  for (const key of await AppStorage.keys('')) await AppStorage.remove({ key });
  await openPages();
});

async function openPages() {
  pages = await renderPages(
    {
      Home: null,
      SaleBillEditor: Bill,
      GoodsAddScreenV2: null,
      GroupGoodsSelectionScreen,
      DiffPriceGroupGoodsSelScreen,
      BillDetailEditor,
      GoodsEditScreen: null,
    },
    { keepsBeneath: true },
  );
  navigationRef.current = pages.current;
}
afterEach(cleanup);

let editor: SaleEditorSession;

function Bill(props: ScreenProps) {
  [editor] = useState(() => new SaleEditorSession(props.navigation, props.route));
  useBillEditorPage(editor, props);
  return null;
}

/** Opens a style and enters two pieces of its last size. */
async function fill(store: PickerEditorStore, priceBySku = false, button = /增加$/) {
  const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({});
  const isMeant = (goods: (typeof styles)[0]) =>
    Boolean(goods.priceBySku) === priceBySku && !goods.isSpecialPrice;
  const goods = styles.find(isMeant) as (typeof styles)[0];
  const [{ codeName }] = await DictSvc.getAllColorItems(goods.colorIDs);
  const SPUItem = store.newStyle(goods);
  const name = priceBySku ? 'DiffPriceGroupGoodsSelScreen' : 'GroupGoodsSelectionScreen';
  act(() => pages.navigate(name, { store, SPUItem, item: SPUItem }));
  if (!priceBySku) {
    const color = await screen.findByRole('button', { name: codeName });
    await act(async () => fireEvent.click(color));
  }
  // A line that is edited beneath has such a button too.
  const more = (await screen.findAllByRole('button', { name: button })).at(-1) as HTMLElement;
  await act(async () => fireEvent.click(more));
  await act(async () => fireEvent.click(more));
  await waitFor(() => expect(store.isFilling).toBe(true));
}

const order = () => Object.assign(new SaleEditorStore(), { isOrder: true });

test.each([
  ['a sale', () => new SaleEditorStore()],
  ['an order', order],
  ['a purchase', () => new PurchaseEditorStore()],
  ['a transfer', () => new TransfersEditorStore()],
  ['a requisition', () => new ApplyGoodsEditStore()],
  ['a stock check', () => new CheckBillEditorStore()],
])('%s takes what is typed beside it, and the next one gets none of it', async (_bill, open) => {
  const store = open();
  await fill(store);
  expect(store.totalNum).toBe(0);
  await act(() => takePickedGoods(store));
  expect([store.totalNum, store.isFilling, front()]).toEqual([2, false, 'Home']);

  await fill(store);
  act(() => store.reset());
  expect([store.totalNum, store.isFilling, front()]).toEqual([0, false, 'Home']);
  expect(ask).not.toHaveBeenCalled();
});

test('a colour that a delivery brings is added on the way, and what is entered waits', async () => {
  const editGoods = '编辑货品';
  await fill(new SaleEditorStore());
  expect(screen.queryByText(editGoods)).toBeNull();
  act(() => pages.goBack());
  await answer(1);

  const store = new PurchaseEditorStore();
  await fill(store, true);
  await act(async () => fireEvent.click(screen.getByText(editGoods)));
  expect(front()).toBe('GoodsEditScreen');
  act(() => pages.goBack());
  expect(front()).toBe('DiffPriceGroupGoodsSelScreen');
  await act(() => takePickedGoods(store));
  expect(store.totalNum).toBe(2);

  const may = vi.spyOn(PermissionSvc, 'hasPermission');
  onTestFinished(() => may.mockRestore());
  may.mockImplementation((right) => right !== Features.goods.goodsEditSpec);
  await fill(new PurchaseEditorStore());
  expect(screen.queryByText(editGoods)).toBeNull();
});

test('each size shows the number that is being typed for all of them, and gets it at its end', async () => {
  const store = new SaleEditorStore();
  await fill(store);
  const all = screen.getByLabelText('全部尺码') as HTMLInputElement;
  const fields = [...document.querySelectorAll('input')];
  const sizes = fields.slice(fields.indexOf(all) + 1);
  const shown = () => sizes.map(({ value }) => value);
  const former = shown();
  fireEvent.focus(all);
  for (const [value, expected] of [
    ['8', sizes.map(() => '8')],
    ['', former],
    ['80', sizes.map(() => '80')],
    ['3', sizes.map(() => '3')],
  ] as const) {
    fireEvent.change(all, { target: { value } });
    expect(shown()).toEqual(expected);
  }
  await act(async () => fireEvent.blur(all));
  expect([all.value, ...shown()]).toEqual(['', ...sizes.map(() => '3')]);
  await act(() => takePickedGoods(store));
  expect(store.totalNum).toBe(3 * sizes.length);
});

test('a number that was typed over itself goes with its pieces', async () => {
  await fill(new SaleEditorStore());
  const field = screen.getByDisplayValue('2');
  fireEvent.focus(field);
  for (const value of ['8', '2']) fireEvent.change(field, { target: { value } });
  await act(async () => fireEvent.blur(field));
  fireEvent.click(screen.getByRole('button', { name: '清空' }));
  expect(screen.getByText(/^合计/).textContent).toMatch(/：0/);
});

/** The sale that is open in its editor. */
async function openBill() {
  const store = new SaleEditorStore();
  stores.saleEditorStore = store;
  act(() => pages.navigate('SaleBillEditor'));
  await waitFor(() => expect(editor.isReady || ask.mock.calls.length).toBeTruthy());
  return store;
}

/** Opens a line of the bill and takes one piece more. */
async function editLine(store: PickerEditorStore) {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await act(async () => store.addDetailItem(shirt));
  act(() => pages.navigate('BillDetailEditor', { store, item: store.detailItems[0] }));
  const more = await screen.findByRole('button', { name: /增加$/ });
  await act(async () => fireEvent.click(more));
}

/** Opens a line of the bill and types that there are two of it, without an end. */
async function typeNum(store: PickerEditorStore) {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await act(async () => store.addDetailItem(shirt));
  act(() => pages.navigate('BillDetailEditor', { store, item: store.detailItems[0] }));
  const field = await screen.findByRole('textbox', { name: '数量' });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '2' } });
}

/** Opens a line of the bill and makes it one of the last size. */
async function correctSize(store: PickerEditorStore) {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await act(async () => store.addDetailItem(shirt, 2));
  act(() => pages.navigate('BillDetailEditor', { store, item: store.detailItems[0] }));
  const sheet = vi
    .spyOn(ActionSheet, 'showActionSheetWithOptions')
    .mockImplementation(({ options }, choose) => choose(options.length - 1));
  const row = await screen.findByRole('button', { name: /^尺码/ });
  await act(async () => fireEvent.click(row));
  await waitFor(() => expect(store.isFilling).toBe(true));
  sheet.mockRestore();
  return shirt;
}

test('a wrong size is put right in its line, also after the application ended in between', async () => {
  const store = await openBill();
  const { sizeID, key } = await correctSize(store);
  expect([...store.details.keys()]).toEqual([`${key}_1`]);
  await store.keepDraft();
  cleanup();
  await openPages();
  const next = await openBill();
  await answer(1);
  await waitFor(() => expect(next.isFilling).toBe(true));
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '确定' })));
  const [line, ...others] = next.detailItems;
  expect([line.num, others]).toEqual([2, []]);
  expect(line.goodsItem.sizeID).not.toBe(sizeID);
});

test('who corrects a line comes from there to the other colours and sizes of its goods', async () => {
  const store = new SaleEditorStore();
  await editLine(store);
  const [line] = store.detailItems;
  const row = await screen.findByText('添加其他颜色尺码');
  await act(async () => fireEvent.click(row));
  expect(front()).toMatch(/GoodsSel/);
  expect(await screen.findByText(/已有/)).toBeTruthy();
  expect(store.detailItems).toEqual([line]);
});

test.each([
  ['one price', fill],
  ['a line', editLine],
])('who may not change a price reads which right it takes: %s', async (_page, enter) => {
  const right = /需要有“修改售价”权限/;
  await enter(new SaleEditorStore());
  expect(screen.queryByText(right)).toBeNull();
  cleanup();
  const { hasPermission } = PermissionSvc;
  const rights = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((one) => one !== Features.sale.modifyPrice && hasPermission(one));
  onTestFinished(() => rights.mockRestore());
  await openPages();
  await enter(new SaleEditorStore());
  expect(screen.getByText(right)).toBeTruthy();
});

test.each([
  ['one price', fill],
  ['a price for each size', (store: PickerEditorStore) => fill(store, true)],
  ['a line', editLine],
])('who goes back is asked before what he typed is lost: %s', async (_page, enter) => {
  const store = new SaleEditorStore();
  await enter(store);
  const num = store.totalNum;
  const page = front();
  const goBack = () => act(async () => pages.goBack());
  await goBack();
  await answer(0);
  expect([front(), store.isFilling]).toEqual([page, true]);
  await goBack();
  await answer(1);
  expect([front(), store.isFilling, store.totalNum]).toEqual(['Home', false, num]);

  await enter(store);
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '确定' })));
  expect([front(), store.totalNum, ask.mock.calls.length]).toEqual(['Home', num + 2, 2]);
});

test.each([
  ['one price', fill],
  ['a price for each size', (store: PickerEditorStore) => fill(store, true)],
  ['a line', editLine],
])('a price that isn’t taken leaves the page open: %s', async (_page, enter) => {
  await enter(new SaleEditorStore());
  const page = front();
  const price = screen.getByRole('textbox', { name: /(单价|零售价)$/ });
  const button = screen.getByRole('button', { name: '确定' });
  const press = () =>
    act(async () => {
      fireEvent.mouseDown(button);
      price.blur();
      fireEvent.mouseUp(button);
      fireEvent.click(button);
    });
  act(() => price.focus());
  await act(async () => fireEvent.change(price, { target: { value: '.' } }));
  await press();
  expect(front()).toBe(page);
});

test('what is typed for several colours stays in sight beside its sum', async () => {
  await fill(new PurchaseEditorStore());
  await act(async () => fireEvent.click(screen.getByRole('switch', { name: '多选颜色' })));
  // One has been chosen.
  const [other] = screen.getAllByRole('button', { pressed: false });
  await act(async () => fireEvent.click(other));
  expect(screen.queryAllByText('2 + – =')).toHaveLength(1);
  const [field] = screen.getAllByRole<HTMLInputElement>('textbox', { name: /^\S{1,3}$/ }).slice(-1);
  const type = async (value: string) => {
    act(() => field.focus());
    fireEvent.change(field, { target: { value } });
    const meanwhile = screen.queryAllByText(/=$/).length;
    await act(async () => field.blur());
    return [
      meanwhile,
      field.value,
      ...screen.queryAllByText(/=$/).map((terms) => terms.textContent),
    ];
  };
  expect(await type('8')).toEqual([0, '16', '2 个颜色 × 8\u00a0=']);
  expect(await type('8')).toEqual([0, '16', '2 个颜色 × 8\u00a0=']);
  // Who types the sum means it for each colour, too.
  expect(await type('16')).toEqual([0, '32', '2 个颜色 × 16\u00a0=']);
  await act(async () => fireEvent.click(other));
  expect(await type('5')).toEqual([0, '5']);
  await act(async () => fireEvent.click(other));
  const asBefore = () => [field.value, screen.queryAllByText('5 + 16 =').length];
  expect(asBefore()).toEqual(['21', 1]);

  // Taken away again, it was for none of them.
  act(() => field.focus());
  expect([field.value, field.placeholder]).toEqual(['', '21']);
  fireEvent.change(field, { target: { value: '3' } });
  fireEvent.change(field, { target: { value: '' } });
  expect(field.placeholder).toBe('21');
  await act(async () => field.blur());
  expect(asBefore()).toEqual(['21', 1]);
});

test('who enters more of a style reads what the bill has of it, in one line also after a whole delivery', async () => {
  const store = new PurchaseEditorStore();
  const note = () => screen.getByText(/^单据上已有/).textContent;
  await fill(store);
  await act(() => takePickedGoods(store));
  await fill(store);
  expect(note()).toMatch(/^单据上已有：\S+ \S+ ×\u00a02。此处数量会累加$/);
  for (const color of screen.getAllByRole('button', { pressed: false })) {
    await act(async () => fireEvent.click(color));
    const all = screen.getByRole('textbox', { name: '全部尺码' });
    act(() => all.focus());
    fireEvent.change(all, { target: { value: '3' } });
    await act(async () => all.blur());
  }
  await act(() => takePickedGoods(store));
  await fill(store);
  expect(note()).toBe(`单据上已有：${store.totalNum}件。此处数量会累加`);
});

test('the price that the goods have anyway can be typed for those on the bill', async () => {
  const store = new SaleEditorStore();
  await fill(store);
  await act(() => takePickedGoods(store));
  const [line] = store.detailItems;
  const { realPrice: usual } = line;
  act(() => line.costLike({ realPrice: 1, isTyped: true }));
  const { goodsItem } = line;
  const item = store.newStyle(goodsItem);
  act(() => pages.navigate('GroupGoodsSelectionScreen', { store, item }));
  const price = await screen.findByRole<HTMLInputElement>('textbox', { name: '单价' });
  expect(Number(price.value)).toBe(usual);
  act(() => price.focus());
  fireEvent.change(price, { target: { value: '' } });
  fireEvent.change(price, { target: { value: String(usual) } });
  await act(async () => price.blur());
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '确定' })));
  await waitFor(() => expect(line.realPrice).toBe(usual));
});

test('the price and the discount of a line follow each other while one of them is typed', async () => {
  const store = new SaleEditorStore();
  await editLine(store);
  const [{ price: full }] = store.detailItems;
  const price = screen.getByRole<HTMLInputElement>('textbox', { name: '单价' });
  const discount = screen.getByRole<HTMLInputElement>('textbox', { name: '折扣(%)' });
  const type = (field: HTMLElement, value: number) => {
    act(() => field.focus());
    fireEvent.change(field, { target: { value: String(value) } });
    return [Number(price.value), Number(discount.value)];
  };
  expect(type(price, full * 0.8)).toEqual([full * 0.8, 80]);
  expect(screen.getByText(`%（原价${moneyText(full)}）`)).toBeTruthy();
  await act(async () => price.blur());
  expect(type(discount, 90)).toEqual([full * 0.9, 90]);
  await act(async () => discount.blur());
  expect([Number(price.value), Number(discount.value)]).toEqual([full * 0.9, 90]);
});

test('a line isn’t put on the bill while its discount is asked about, nor when it was a slip', async () => {
  const store = new SaleEditorStore();
  await editLine(store);
  const field = screen.getByRole('textbox', { name: '折扣(%)' });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '30' } });
  await act(async () => field.blur());
  const taking = takePickedGoods(store);
  await answer(0);
  expect(await act(() => taking)).toBe(false);
  expect([front(), store.totalNum]).toEqual(['BillDetailEditor', 1]);
});

test('in a browser, the press that ends an entry goes on once it is clear that the entry is meant', async () => {
  const refusal = { message: '', flag: true };
  vi.spyOn(BillDetailEditorStore.prototype, 'enableReturn').mockReturnValueOnce(refusal);
  const store = new SaleEditorStore();
  await typeNum(store);
  const button = screen.getByRole('button', { name: '确定' });
  fireEvent.mouseDown(button);
  await act(async () => (document.activeElement as HTMLElement).blur());
  // A question over the button would take the press.
  expect(ask).not.toHaveBeenCalled();
  fireEvent.mouseUp(button);
  fireEvent.click(button);
  await waitFor(() => expect(ask).toHaveBeenCalled());
  await answer(1);
  await waitFor(() => expect(front()).toBe('Home'));
  expect(store.totalNum).toBe(2);
});

test('a bill isn’t paid without what can’t be put on it, and says why', async () => {
  const store = new SaleEditorStore();
  await fill(store);
  vi.spyOn(store, 'minDiscount', 'get').mockReturnValue(1.1);
  vi.spyOn(store, 'realPriceOf').mockReturnValue(99_999);
  expect(await act(() => takePickedGoods(store))).toBe(false);
  expect(ask.mock.lastCall?.[0]).toContain('低于最低折扣');
  expect([front(), store.isFilling]).toEqual(['GroupGoodsSelectionScreen', true]);
});

test.each([
  ['a line', editLine],
  ['a number on its way', typeNum],
  ['one price', fill],
  ['a price for each size', (store: PickerEditorStore) => fill(store, true)],
])('the next piece is scanned beside what is typed, and both count: %s', async (_page, enter) => {
  const store = await openBill();
  await enter(store);
  const [{ spuID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const [piece] = await GoodsSvc.fetchGoodsItemsWithID(spuID, true);
  const before = store.totalNum;
  act(() => SmartScannerSvc.dispatch(String(piece.barcode)));
  await waitFor(() => expect(store.totalNum).toBe(before + 1));
  expect(store.isFilling).toBe(true);
  await act(() => takePickedGoods(store));
  expect([store.totalNum, front()]).toEqual([3, 'SaleBillEditor']);
});

test('a code that a scanner types into the remark of a line is the next piece', async () => {
  const store = await openBill();
  await editLine(store);
  const [{ spuID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const [piece] = await GoodsSvc.fetchGoodsItemsWithID(spuID, true);
  const remark = screen.getByRole('textbox', { name: '备注' });
  for (const key of [...String(piece.barcode), 'Enter']) fireEvent(remark, testKey(key));
  await waitFor(() => expect(store.totalNum).toBe(2));
});

test('who takes up another bill leaves what he typed on the former one', async () => {
  const store = await openBill();
  await fill(store);
  const payload = { name: 'SaleBillEditor', params: { type: 'pending' }, pop: true };
  act(() => pages.dispatch({ type: 'NAVIGATE', payload }));
  await waitFor(() => expect(front()).toBe('SaleBillEditor'));
  expect([store.totalNum, ask.mock.calls]).toEqual([2, []]);
});

test.each([
  ['one price', fill],
  ['a price for each size', (store: PickerEditorStore) => fill(store, true)],
  ['a line', editLine],
])('what was typed is there again after the application ended: %s', async (_page, enter) => {
  const store = await openBill();
  await enter(store);
  const num = store.totalNum;
  const page = front();
  await store.keepDraft();
  cleanup();
  await openPages();
  const next = await openBill();
  await answer(1);
  await waitFor(() => expect(front()).toBe(page));
  await waitFor(() => expect(next.isFilling).toBe(true));
  await act(() => takePickedGoods(next));
  expect(next.totalNum).toBe(num + (num || 2));
});

test('a grid doesn’t open over the line that was edited beside it', async () => {
  const store = await openBill();
  await editLine(store);
  await fill(store);
  await store.keepDraft();
  cleanup();
  await openPages();
  const next = await openBill();
  await answer(1);
  await waitFor(() => expect(front()).toBe('BillDetailEditor'));
  await waitFor(() => expect(next.isFilling).toBe(true));
  await act(() => takePickedGoods(next));
  expect(next.totalNum).toBe(4);
});

test('a grid with the goods of one wholesaler ends with the choice of another one', async () => {
  const store = new PurchaseEditorStore();
  store.setKind({ isWr: true });
  store.setSupplier({ id: 1, name: '' });
  await fill(store, false, /减少$/);
  act(() => store.setSupplier({ id: 2, name: '' }));
  expect([store.isFilling, front()]).toEqual([false, 'Home']);
});

test.each([
  ['the grid', fill],
  ['a line', editLine],
])('an activity that holds the price can be switched off, says %s', async (_page, enter) => {
  await setParameters({ full_reduction_model: '0' });
  const { promotions } = await openBill();
  const offer = { id: 7, actType: 0, actName: '', spuRange: 1 };
  act(() => Object.assign(promotions, { acts: { ...promotions.acts, common: [offer] } }));
  await enter(stores.saleEditorStore as SaleEditorStore);
  const price = screen.getByRole<HTMLInputElement>('textbox', { name: '单价' });
  expect([price.readOnly, screen.queryAllByText(/关闭该活动$/).length]).toEqual([true, 1]);
  act(() => promotions.switch(offer, false));
  expect([price.readOnly, screen.queryAllByText(/关闭该活动$/).length]).toEqual([false, 0]);
});
