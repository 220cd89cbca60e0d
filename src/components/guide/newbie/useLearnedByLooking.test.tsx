// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import { navigationRef } from '../../../navigation/navigationRef';
import { NewbieTaskManager } from './NewbieTaskManager';
import { useLearnedByLooking } from './useLearnedByLooking';

test('who is shown a page can look at it before he hears that he knows it', async () => {
  await openTestShop();
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  const manager = NewbieTaskManager.shared();
  await manager.setup();
  manager.startTask('functionSettings');
  const page = renderHook(() => useLearnedByLooking('functionSettings'));
  expect(navigate).not.toHaveBeenCalled();
  page.unmount();
  expect(navigate).toHaveBeenCalledWith('NewbieTaskDoneScreen', { taskName: '功能设置' });
});
