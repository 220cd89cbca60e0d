// @vitest-environment jsdom
import { fireEvent, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useStandsBesideBill } from './DuoBillSceneBridges';

vi.mock('./isDuoNavigatorCapableAtLaunch', () => ({ isDuoNavigatorCapableAtLaunch: true }));

test('goods that stood beside their bill lead back to it as soon as the tablet is turned', () => {
  // jsdom does no layout, so the width is stubbed, and the resize event announces each new value.
  const width = vi.spyOn(document.documentElement, 'clientWidth', 'get');
  const turn = (to: number) => {
    width.mockReturnValue(to);
    fireEvent(window, new Event('resize'));
  };
  // The window has to be wide before the hook renders, because the first expectation concerns its
  // initial answer.
  turn(1180);
  // Computed at each call: false at 1180, true at 820.
  const navigation = { canGoBack: () => document.documentElement.clientWidth < 840 };
  const { result } = renderHook(() => useStandsBesideBill(navigation as never));
  expect(result.current).toBe(true);
  turn(820);
  expect(result.current).toBe(false);
});
