// @vitest-environment jsdom

import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import type { ComponentType } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { endEditing } from '../components/form/endEditing';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { stores } from '../core/stores';
import { ConfigItem } from '../customer/page/ConfigItem';
import { ProviderPriceRateEditScreen } from '../customer/page/ProviderPriceRateEditScreen';
import { EPaymentAddressScreen } from '../finance/onlinePay/EPaymentAddressScreen';
import type { PriceRates } from '../goods/prices/PriceRates';
import { renderPages } from '../navigation/renderPages';
import * as password from '../settings/account/confirmPassword';
import { SecurityCodeScreen } from '../settings/account/SecurityCodeScreen';
import { EditShopQRCodeScreen } from '../staff/shops/profile/EditShopQRCodeScreen';
import { shopApi } from '../staff/shops/shopApi';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

// The stub carries just the two members named here, and the cast lets such a partial store through
// the type check. No code is on record for the shop, since getShopQRCode gives undefined.
beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = { shopId: 1, getShopQRCode: () => undefined } as never;
});
// The one config item serves several tests, so its value is emptied here. restoreAllMocks also
// gives performance.now back its real clock, while laterMs keeps what it has added up.
afterEach(() => {
  prices.set('', undefined);
  endEditing();
  cleanup();
  vi.restoreAllMocks();
});

/**
 * The page gets this very object from getItemForKey, whatever key it asks for, and the case reads
 * the result from it afterwards.
 */
const prices = new ConfigItem({ key: 'calcPriceConfig', title: 'priceCalScale' });
const enter = vi.fn();

interface Case {
  page: ComponentType<never>;
  params?: object;
  field: string;
  typed: string;
  button: string;
  /** What the press was told of the text. */
  taken: () => unknown;
}

const pages: Record<string, Case> = {
  'a ratio of a supplier’s prices': {
    page: ProviderPriceRateEditScreen,
    params: { config: { getItemForKey: () => prices } },
    field: '零售价比例',
    typed: '200',
    button: '确定',
    // The field takes a percentage and the config keeps a factor: 200 typed becomes 200 / 100 = 2.
    taken: () => (prices.paramValue as PriceRates).stdprice1 === 2,
  },
  'what a code of the shop holds': {
    page: EditShopQRCodeScreen,
    field: '二维码内容',
    typed: 'https://example.com/group',
    button: '保存',
    // Before the press there is no last call. JSON.stringify(undefined) is undefined, so the
    // optional call gives undefined instead of throwing, and waitFor tries again.
    taken: () => JSON.stringify(vi.mocked(shopApi.addShopQRCode).mock.lastCall)?.includes('/group'),
  },
  'the security code': {
    page: SecurityCodeScreen,
    field: '新安全码',
    typed: '4711',
    button: '保存',
    // This page goes on to confirm the password, so one call is taken as proof that the press
    // accepted the entry.
    taken: () => vi.mocked(password.confirmPassword).mock.calls.length === 1,
  },
  'the address for online payment': {
    page: EPaymentAddressScreen,
    params: {
      store: { subMchData: { subMchAddress: '浙江省杭州市1号', addrDetail: '1号' }, enter },
    },
    field: '详细地址',
    typed: '2号',
    button: '确定',
    // The old address ends with its detail, 1号. Just that tail may change: 浙江省杭州市 stays and 2号
    // takes the place of 1号.
    taken: () => enter.mock.lastCall?.[0].subMchAddress === '浙江省杭州市2号',
  },
};

/**
 * Bound before a spy is set, so that the mocked clock can ask the real one without calling itself.
 */
const now = performance.now.bind(performance);
let laterMs = 0;

/** Presses that come too soon after one another count as an accident. */
function wait() {
  // The sum is never set back, so a later test's clock is ahead of an earlier one's: 5000 ms after
  // the first wait, 10000 after the second.
  laterMs += 5000;
  vi.spyOn(performance, 'now').mockImplementation(() => now() + laterMs);
}

/** As on a phone: the field keeps the focus whatever is pressed. */
async function type({ page, params, field, typed }: Case) {
  // Home lies beneath the page so that there is something to go back to.
  const ref = await renderPages({ Home: null, Page: page } as never);
  act(() => ref.navigate('Page' as never, params as never));
  const input = await screen.findByLabelText(field);
  // Focus and change are fired but no blur. A page that took its text over on blur alone would not
  // have it when the button is pressed.
  fireEvent.focus(input);
  fireEvent.change(input, { target: { value: typed } });
  return ref;
}

test.each(Object.entries(pages))('%s is what a press finds', async (_what, page) => {
  vi.spyOn(shopApi, 'addShopQRCode').mockResolvedValue({ data: {} } as never);
  vi.spyOn(password, 'confirmPassword').mockReturnValue(undefined as never);
  const say = vi.spyOn(Toast, 'show');
  await type(page);
  wait();
  fireEvent.click(screen.getByText(page.button));
  // Both are compared at once, so that a failure shows the words of a toast that refused the entry
  // next to the result.
  await waitFor(() => expect([page.taken(), say.mock.calls]).toEqual([true, []]));
});

test.each(Object.entries(pages))('%s isn’t dropped by going back', async (_what, page) => {
  // The alert is replaced by one that nobody answers, so the page has to stay for as long as the
  // question is open.
  const ask = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const ref = await type(page);
  act(() => ref.goBack());
  await waitFor(() => expect(ask).toHaveBeenCalledOnce());
  // Two routes, Home and Page, mean that going back was held up and not merely followed by a
  // question.
  expect(ref.current?.getRootState()?.routes).toHaveLength(2);
});
