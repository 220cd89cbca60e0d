// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { OnlinePayItemView } from './OnlinePayItemView';

stores.commonStore = new CommonStore();

test.each([
  [1288, '¥1,288.00'],
  ['1288', '¥1,288.00'],
  ['1,288.00', '1,288.00'],
])('a payment of %j reads "%s"', (amount, text) => {
  const item = { amount, shopName: '人民路店', tradeTime: '2026-12-29 10:00:00' };
  render(<OnlinePayItemView item={item} />);
  expect(screen.getByText(/288/).textContent).toBe(text);
  cleanup();
});
