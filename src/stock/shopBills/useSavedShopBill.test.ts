// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { useSavedShopBill } from './useSavedShopBill';

test('with a bill of another shop come the goods that are new to this device', async () => {
  const sync = vi.spyOn(DbSyncSvc, 'execTasks').mockRejectedValue(new Error('offline'));
  const store = { syncDetail: vi.fn().mockResolvedValue({}) };
  const { rerender } = renderHook(() => useSavedShopBill(store, []));
  rerender();
  expect(store.syncDetail).toHaveBeenCalledOnce();
  expect(sync).toHaveBeenCalledExactlyOnceWith(['dres_style', 'dres_style_detail', 'sc_dict']);
});
