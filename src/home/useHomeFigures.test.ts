// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { stores } from '../core/stores';
import { useHomeFigures } from './useHomeFigures';

test('yesterday’s figures don’t stand under "today" until somebody sells', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 2, 23, 59) });
  onTestFinished(() => void vi.useRealTimers());
  const load = vi.fn();
  const today = { queryStartDate: '2027-01-02', queryEndDate: '2027-01-02' };
  Object.assign(stores, { homeFigures: { ...today, load } });
  const navigation = { isFocused: () => false, addListener: () => () => undefined };
  renderHook(() => useHomeFigures(navigation as never));
  vi.advanceTimersByTime(10_000);
  expect(load).not.toHaveBeenCalled();
  vi.advanceTimersByTime(120_000);
  expect(load).toHaveBeenCalledOnce();
});
