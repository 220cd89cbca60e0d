// @vitest-environment jsdom
import { CommonActions } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { renderPages } from '../../navigation/renderPages';
import { OverlayHost } from '../../platform/overlay';
import { sounds } from '../../platform/sounds';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { BillType } from '../BillType';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { BillPayingScreen } from './BillPayingScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});
let store: SaleEditorStore;
let pages: Awaited<ReturnType<typeof renderPages>>;
let shirt: GoodsItem;
const say = vi.spyOn(Toast, 'show').mockReturnValue();
vi.spyOn(sounds, 'play').mockResolvedValue();

// Two presses within a second are one.
const { now } = performance;
let waited = 0;
vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + waited);

beforeAll(async () => {
  store = await openTestShop();
  await setParameters({ sales_discount_mode: '3' });
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 80 });
});

beforeEach(async () => {
  store.reset();
  await store.addDetailItem(shirt);
  pages = await renderPages({
    SaleBillEditor: null,
    BillPayingScreen,
    BillSuccessScreen: null,
  });
  act(() => pages.navigate('BillPayingScreen', { store, type: BillType.SALE }));
  await screen.findByRole('button', { name: '确认收款 ¥80.00' });
});
afterEach(cleanup);

function type(name: string, text: string) {
  const field = screen.getByRole('textbox', { name });
  act(() => field.focus());
  fireEvent.change(field, { target: { value: text } });
}

/** As a browser does it: the field loses the focus while the button is held. */
async function press(name: string) {
  waited += 2000;
  const button = screen.getByRole('button', { name });
  fireEvent.mouseDown(button, { buttons: 1 });
  await act(async () => (document.activeElement as HTMLElement).blur());
  fireEvent.mouseUp(button);
  fireEvent.click(button);
}

test('who works in several shops sees into whose drawer the money goes', async () => {
  const shops = new ShopManageStore();
  await shops.loadAllShops();
  const here = shops.allShops.find(({ id }) => id === stores.commonStore.shopId)?.name;
  const { shopManageStore } = stores;
  act(() => void Object.assign(stores, { shopManageStore: shops }));
  act(() => pages.goBack());
  act(() => pages.navigate('BillPayingScreen', { store, type: BillType.SALE }));
  await screen.findByText(`收款 · ${here}`);
  Object.assign(stores, { shopManageStore });
});

test.each([
  ['change that is wiped off', '抹零', '2', 78],
  ['another cost', '其他费用', '5.5', 85.5],
])('%s counts while it is typed, and one tap pays what the button says', async (...row) => {
  const [_what, field, text, due] = row;
  const save = vi.spyOn(store, 'save');
  type(field, text);
  await press(`确认收款 ¥${due.toFixed(2)}`);
  await waitFor(() => expect(store.details.size).toBe(0));
  const { data } = await save.mock.results[0].value;
  const { main, payways } = ask('vx-rofa-getBillFull', { id: data.val, isPend: 0 });
  expect([main.totalMoney, payways?.[0].money]).toEqual([due, due]);
  save.mockRestore();
});

test('“seventy will do”: what is taken can be typed as well as what is let off', async () => {
  render(<OverlayHost />);
  const save = vi.spyOn(store, 'save');
  fireEvent.click(screen.getByText('抹零后金额'));
  await screen.findByText('应收金额：¥80.00');
  fireEvent.change(document.activeElement as HTMLElement, { target: { value: '70' } });
  await press('确定');
  await press('确认收款 ¥70.00');
  await waitFor(() => expect(store.details.size).toBe(0));
  const { data } = await save.mock.results[0].value;
  const { main } = ask('vx-rofa-getBillFull', { id: data.val, isPend: 0 });
  expect([main.totalMoney, main.favorMoney]).toEqual([70, 10]);
  save.mockRestore();
});

test('who shows his card only when he pays has his price, and goods that are scanned there change nothing', async () => {
  const { val: id } = ask('vx-amkt-createCustomer', { cardNo: '70078' });
  ask('vx-mdm-saveCustomer', { id, discount: 0.9 });
  await setParameters({ sales_discount_mode: '1' });
  type('抹零', '2');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  act(() => SmartScannerSvc.dispatch(String(shirt.barcode)));
  await waitFor(() => expect(alert.mock.lastCall?.[0]).toContain('付款不变'));
  alert.mockRestore();
  expect([store.totalNum, store.customer]).toEqual([1, null]);
  act(() => SmartScannerSvc.dispatch('70078'));
  await screen.findByRole('button', { name: '确认收款 ¥70.00' });
  expect(store.customer?.id).toBe(id);
  await press('确认收款 ¥70.00');
  await waitFor(() => expect(store.details.size).toBe(0));
  await setParameters({ sales_discount_mode: '3' });
});

test('notes pay all that is still open beside other accounts, and the rest of them is change', async () => {
  render(<OverlayHost />);
  const save = vi.spyOn(store, 'save');
  type('微信', '15');
  type('现金', '50');
  await press('找零');
  type('实收现金', '100');
  expect(screen.getByTestId('change').textContent).toBe('¥35.00');
  await press('完成收款');
  await waitFor(() => expect(store.details.size).toBe(0));
  const { data } = await save.mock.results[0].value;
  const { payways } = ask('vx-rofa-getBillFull', { id: data.val, isPend: 0 });
  expect(payways.map(({ money }: { money: number }) => money).sort()).toEqual([15, 65]);
  save.mockRestore();
});

test('an amount that is refused counts for nothing, and the tap that ends it only says so', async () => {
  type('抹零', '9');
  type('抹零', '90');
  await press('确认收款 ¥80.00');
  await waitFor(() => expect(say.mock.lastCall?.[0]).toContain('请输入不大于¥80.00的数值'));
  expect(store.details.size).toBe(1);
  await press('确认收款 ¥80.00');
  await waitFor(() => expect(store.details.size).toBe(0));
});

test('who left something open without a customer may stay, or is led back to the bill, where he chooses one', async () => {
  fireEvent.click(screen.getByText('不收款'));
  await screen.findByRole('button', { name: '确认欠款 ¥80.00' });
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await press('确认欠款 ¥80.00');
  await waitFor(() => expect(alert).toHaveBeenCalledOnce());
  await act(async () => undefined);
  const [stay, back] = alert.mock.lastCall?.[2] ?? [];
  expect([stay?.text, back?.text]).toEqual(['取消', '返回修改']);
  act(() => back?.onPress?.());
  expect(pages.getCurrentRouteName()).toBe('SaleBillEditor');
  expect(store.details.size).toBe(1);
  alert.mockRestore();
});

test('only the editor closes the page while the bill is saved: somebody else has changed it', async () => {
  const save = vi.spyOn(store, 'save').mockReturnValueOnce(new Promise(() => undefined));
  await press('确认收款 ¥80.00');
  await waitFor(() => expect(save).toHaveBeenCalled());
  act(() => pages.goBack());
  expect(pages.getCurrentRouteName()).toBe('BillPayingScreen');
  const [{ key, name }] = pages.current?.getRootState()?.routes ?? [];
  const close = { ...CommonActions.reset({ index: 0, routes: [{ key, name }] }), source: key };
  act(() => pages.dispatch(close));
  expect(pages.getCurrentRouteName()).toBe('SaleBillEditor');
});

test('who is logged out while the money is awaited leaves the page', async () => {
  const save = vi.spyOn(store, 'save').mockReturnValueOnce(new Promise(() => undefined));
  await press('确认收款 ¥80.00');
  await waitFor(() => expect(save).toHaveBeenCalled());
  await act(() => stores.userStore.clearCache());
  act(() => pages.goBack());
  expect(pages.getCurrentRouteName()).toBe('SaleBillEditor');
});
