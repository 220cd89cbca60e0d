import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { PopupHost } from '../../components/popup/PopupHost';
import { stores } from '../../core/stores';
import { routeRegistry } from '../../navigation/routeRegistry';
import { storagePicker } from './storagePicker';

const byHand = vi.fn();
const popup = vi.spyOn(PopupHost, 'show').mockReturnValue({ close: async () => undefined });
const show = () => storagePicker.show({ navigation: {} as never, byHand });

beforeAll(() => openTestShop());
beforeEach(() => {
  byHand.mockClear();
  popup.mockClear();
});

test('where goods come in by hand only, nobody is asked how', () => {
  routeRegistry.PurchaseBillEditor = { screen: () => null };
  expect(show()).toBe(false);
  expect([byHand.mock.calls.length, popup.mock.calls.length]).toEqual([1, 0]);
  routeRegistry.ScanStorageScreen = { screen: () => null };
  expect(show()).toBe(true);
  expect([byHand.mock.calls.length, popup.mock.calls.length]).toEqual([1, 1]);
});

test('who may do none of it is told so', () => {
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  stores.commonStore.features = [];
  show();
  expect(byHand).not.toHaveBeenCalled();
});
