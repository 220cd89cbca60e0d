import { useCallback, useEffect, useState } from 'react';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { useShopUpdates } from '../../message/useShopUpdates';

const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'sc_dict'];

/** Loads a bill with its page, and again when one of these events says that it changed. */
export function useSavedShopBill(
  store: { syncDetail(): Promise<unknown> },
  changes: readonly string[],
) {
  const [hasFailed, setFailed] = useState(false);
  const load = useCallback(() => {
    setFailed(false);
    withLoading(() => store.syncDetail()).catch((error) => {
      setFailed(true);
      showError(error);
    });
  }, [store]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page hears of the same events all its life
  useEffect(() => {
    load();
    // The other shop may have sent goods that aren't on the device yet.
    DbSyncSvc.execTasks(GOODS_TABLES).catch(() => undefined);
    const renew = () => store.syncDetail().catch(() => undefined);
    for (const change of changes) EventBus.on(change, renew);
    return () => {
      for (const change of changes) EventBus.off(change, renew);
    };
  }, [store, load]);

  // Another shop may have received or sent it back meanwhile.
  useShopUpdates(useCallback(() => store.syncDetail().catch(() => undefined), [store]));

  return { hasFailed, load };
}
