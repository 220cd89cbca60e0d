// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { KZMessageType } from './KZMessageType';
import { BETWEEN_UPDATES_MS, pushMessageCenter } from './pushMessageCenter';
import { useShopUpdates } from './useShopUpdates';

test('the first sale elsewhere shows at once, and those that follow it together', () => {
  vi.useFakeTimers();
  const follow = vi.fn();
  const { unmount } = renderHook(() => useShopUpdates(follow));
  const sell = () =>
    pushMessageCenter.handleMessage({
      msgBean: { bizType: KZMessageType.KZMessageQuilloIndexUpdate },
    });
  for (let sale = 0; sale < 5; sale += 1) sell();
  expect(follow).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(BETWEEN_UPDATES_MS);
  expect(follow).toHaveBeenCalledTimes(2);
  unmount();
  sell();
  vi.advanceTimersByTime(BETWEEN_UPDATES_MS);
  expect(follow).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});
