// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { openTestShopAs } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { CustomerPayRecordsScreen } from './CustomerPayRecordsScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
afterEach(cleanup);

test.each([
  ['the owner may, for one', '13800000001', 1],
  ['a cashier takes recharges alone', '13800000003', 0],
])('money of a balance is given back by who may end a recharge: %s', async (_who, login, num) => {
  await openTestShopAs(login);
  const pages = await renderPages({ Home: null, CustomerPayRecordsScreen } as never);
  act(() => pages.navigate('CustomerPayRecordsScreen', { dwxxId: 1 }));
  // It may have come either way.
  for (const list of ['充值明细', '收款明细']) {
    fireEvent.click(await screen.findByText(list));
    expect(screen.queryAllByText('退余额')).toHaveLength(num);
  }
});
