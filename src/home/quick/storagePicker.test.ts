import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { PopupHost } from '../../components/popup/PopupHost';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { storagePicker } from './storagePicker';

const byHand = vi.fn();
const popup = vi.spyOn(PopupHost, 'show').mockReturnValue({ close: async () => undefined });
const show = () => storagePicker.show({ navigation: {} as never, byHand });

beforeAll(() => openTestShop());
beforeEach(() => {
  byHand.mockClear();
  popup.mockClear();
});

test('who may only put in goods by hand isn’t asked how', () => {
  expect(show()).toBe(true);
  expect([byHand.mock.calls.length, popup.mock.calls.length]).toEqual([0, 1]);
  const may = vi
    .spyOn(stores.commonStore, 'hasPermission')
    .mockImplementation((right) => right === Features.purchase.add);
  expect(show()).toBe(false);
  expect([byHand.mock.calls.length, popup.mock.calls.length]).toEqual([1, 1]);
  may.mockRestore();
});

test('who may do none of it is told so', () => {
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  stores.commonStore.features = [];
  show();
  expect(byHand).not.toHaveBeenCalled();
});
