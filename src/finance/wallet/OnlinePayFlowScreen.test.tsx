// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { OnlinePayFlowScreen } from './OnlinePayFlowScreen';
import { OnlinePayFlowStore } from './OnlinePayFlowStore';

vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false, addEventListener: () => undefined }) as never;
});

test('a payment shows to whoever waits for it on the page', async () => {
  await openTestShop();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const payment = { amount: 288, shopName: '人民路店', tradeTime: '2026-12-29 10:00:00' };
  const answers = [[], [payment]];
  vi.spyOn(OnlinePayFlowStore.prototype, 'executeRequest').mockImplementation(async () => {
    const rows = answers.shift() ?? [];
    return { code: 0, msg: '', data: { rows, total: rows.length } };
  });
  await renderPages({ OnlinePayFlowScreen });
  await screen.findByText('暂无数据');
  act(() => {
    vi.advanceTimersByTime(15_000);
  });
  expect(await screen.findByText('已加载全部数据')).toBeTruthy();
  vi.useRealTimers();
});
