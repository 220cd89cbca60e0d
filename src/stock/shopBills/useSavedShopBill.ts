import { useEffect } from 'react';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { EventBus } from '../../core/events/EventBus';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { useShopUpdates } from '../../message/useShopUpdates';

const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'sc_dict'];

/**
 * Loads a bill with its page, and again when one of these events says that it changed. Gives what stands
 * there when it couldn't be read.
 */
export function useSavedShopBill(
  store: { syncDetail(): Promise<unknown> },
  changes: readonly string[],
) {
  const { unread } = useReading(() => store.syncDetail(), { subject: store });

  const renew = useRenewal(() => store.syncDetail());

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page hears of the same events all its life
  useEffect(() => {
    // The other shop may have sent goods that aren't on the device yet.
    DbSyncSvc.execTasks(GOODS_TABLES).catch(() => undefined);
    return EventBus.on(changes, renew);
  }, [store]);

  // Another shop may have received or sent it back meanwhile.
  useShopUpdates(renew);

  return unread;
}
