// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { loadAgain } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { setupLogger } from '../../core/usage/AppLogger';
import { useRenewal } from './useRenewal';

setupLogger();
Object.assign(stores, { commonStore: {}, userStore: {} });

test('what several events asked for in vain is read once, and not for a page that was left', async () => {
  const read = vi.fn().mockRejectedValue(new Error('单据不存在'));
  const { result, unmount } = renderHook(() => useRenewal(() => read()));
  const follow = async () => {
    for (let events = 0; events < 3; events += 1) await act(result.current);
    read.mockClear();
  };
  await follow();
  await loadAgain();
  expect(read).toHaveBeenCalledTimes(1);
  await follow();
  unmount();
  await loadAgain();
  expect(read).not.toHaveBeenCalled();
});
