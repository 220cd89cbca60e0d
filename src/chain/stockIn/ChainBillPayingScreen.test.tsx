// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { ChainBillPayingScreen } from './ChainBillPayingScreen';
import type { ChainPayParams } from './ChainBillPayingStore';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test('a delivery that is taken in can be paid later, by one tap', async () => {
  const ref = await renderPages({ ChainPurchaseScreen: null, ChainBillPayingScreen });
  const params: ChainPayParams = {
    details: [
      { id: 1, dresCode: 'A10', dresName: '外套', num: 1, price: 100, money: 100, chainSpuId: 1 },
    ],
    prices: [],
    proDate: '2026-01-01',
    rem: '',
    chainBillInfo: { distBillId: 5 } as ChainPayParams['chainBillInfo'],
    isReturn: false,
    isWr: false,
  };
  ref.navigate('ChainBillPayingScreen', params);
  const confirm = await screen.findByRole('button', { name: '确认付款 ¥100' });
  fireEvent.click(screen.getByText('不付款'));
  expect(confirm.textContent).toBe('欠款 ¥100');
});
