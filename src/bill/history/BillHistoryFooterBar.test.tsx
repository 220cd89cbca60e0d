// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test } from 'vitest';
import { BillHistoryFooterBar } from './BillHistoryFooterBar';

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};

afterEach(cleanup);

test.each([
  ['thousands stand apart', 764746, '欠款764,746 元'],
  ['parts of the money are whole', 1688.4, '欠款1,688.40 元'],
  ['a hidden sum stays hidden', '***', '欠款*** 元'],
])('%s', (_reason, value, shown) => {
  const options = [{ key: 'arrears', title: '欠款', value, unit: '元' }];
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <BillHistoryFooterBar options={options} />
    </SafeAreaProvider>,
  );
  expect(screen.getByTestId('sum-bar').textContent).toBe(shown);
});
