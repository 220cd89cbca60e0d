// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../../components/popup/PopupHost';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import { OverlayHost } from '../../platform/overlay';
import { BillCancellationModal } from './BillCancellationModal';
import { getOrderQRCodePayGeometry } from './getOrderQRCodePayGeometry';
import { HIDDEN_CODE } from './hiddenCode';
import { OrderQRCodePayDialog } from './OrderQRCodePayDialog';
import { SecurityCodePrompt } from './SecurityCodePrompt';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
const pass = (ms = 1000) => act(() => vi.advanceTimersByTimeAsync(ms));
const press = (text: string) => fireEvent.click(screen.getAllByText(text).at(-1) as HTMLElement);
const shows = (text: string) => screen.queryByText(text) !== null;

beforeEach(() => {
  vi.useFakeTimers();
  globalThis.kzlog = () => {};
  stores.commonStore = { securityCode: '2468' } as unknown as typeof stores.commonStore;
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
});

afterEach(async () => {
  cleanup();
  await PopupHost.hide();
  vi.useRealTimers();
});

async function enter(code: string) {
  const field = screen.getByPlaceholderText(t('inputSecurityCode'));
  fireEvent.change(field, { target: { value: code } });
  press(t('confirm'));
  await pass();
}

test('a wrong security code can be tried again, an empty one never passes', async () => {
  const answer = SecurityCodePrompt.show();
  await pass();
  for (const wrong of ['', '2469']) {
    await enter(wrong);
    expect(shows(t('securityCodeWrong'))).toBe(true);
  }
  await enter('2468');
  expect(await answer).toBe('2468');
  expect(shows(t('securityCode'))).toBe(false);
});

test('who gives up the prompt has not entered the code', async () => {
  const answer = SecurityCodePrompt.show();
  await pass();
  press(t('cancel'));
  await pass();
  expect(await answer).toBeUndefined();
});

test('a code that only the server knows is asked there, and goes along', async () => {
  stores.commonStore.securityCode = HIDDEN_CODE;
  const post = vi.spyOn(NetClient, 'post').mockImplementation(async (_path, { jsonParam }) => {
    if ((jsonParam as { securityCode: string }).securityCode !== '1357')
      throw new Error('安全码错误');
    return { data: { val: 1 } };
  });
  const answer = SecurityCodePrompt.show();
  await pass();
  await enter('2468');
  expect(shows('安全码错误')).toBe(true);
  press(t('confirm'));
  await pass();
  await enter('1357');
  expect(await answer).toBe('1357');
  post.mockRestore();
});

test('a shop without a code is told so instead of being asked', async () => {
  stores.commonStore.securityCode = '';
  const answer = SecurityCodePrompt.show();
  await pass();
  expect(await answer).toBeUndefined();
  expect(shows(t('securityCodeNotSet'))).toBe(true);
});

test('only what a bill has is offered and undone, and a second question replaces the first', async () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const item = { usedCoupon: 1, hasBilledCash: true, hasGrantCoupon: 0 };
  BillCancellationModal.show({ item, title: '作废甲？', onConfirmCb: first });
  await pass();
  BillCancellationModal.show({ item, title: '作废乙？', onConfirmCb: second });
  await pass();
  expect(shows('作废甲？')).toBe(false);
  expect(shows(t('invalidateGrantedCoupons'))).toBe(false);
  press(t('deleteBilledCash'));
  press(t('voidBill'));
  await pass();
  expect(first).not.toHaveBeenCalled();
  expect(second).toHaveBeenCalledExactlyOnceWith({
    returnChecked: true,
    invalidChecked: false,
    revokeGroupon: false,
    deleteBilledCash: false,
  });
});

test('a code to pay tells its caller when the user gives up, not when the caller closes it', async () => {
  const onCancelCallback = vi.fn();
  const show = () =>
    OrderQRCodePayDialog.show({ qrcodeURL: 'https://pay', title: '余额不足', onCancelCallback });
  show();
  await pass();
  OrderQRCodePayDialog.dismiss();
  await pass();
  expect(shows('余额不足')).toBe(false);
  expect(onCancelCallback).not.toHaveBeenCalled();
  show();
  await pass();
  press(t('cancel'));
  await pass();
  expect(onCancelCallback).toHaveBeenCalledOnce();
});

test.each([
  ['a phone', 375, undefined, [295, 220, 255]],
  ['a low window', 375, 400, [295, 198, 255]],
  ['no window', 0, undefined, [0, 0, 0]],
])('the code fits %s', (_window, width, height, sizes) => {
  expect(Object.values(getOrderQRCodePayGeometry(width, height))).toEqual(sizes);
});
