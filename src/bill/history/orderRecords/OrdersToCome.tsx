import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { NoteLink } from '../../../components/form/NoteLink';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { t } from '../../../core/texts/i18n';
import { useShopUpdates } from '../../../message/useShopUpdates';
import { PurchaseOrderRecordStore } from './PurchaseOrderRecordStore';

const CHANGES = [EventTypes.SYNC_PURCHASE_ORDER, EventTypes.SYNC_PUR_ORDER_DELIVER];

/** Leads from what has come to what was ordered and hasn't, if there is any. */
export const OrdersToCome = observer(function OrdersToCome({ onPress }: { onPress: () => void }) {
  const [orders] = useState(() => new PurchaseOrderRecordStore());
  const [reload] = useState(() => () => orders.reload());
  const count = useCallback(() => loadInBackground(reload), [reload]);
  useShopUpdates(count);

  useEffect(() => {
    count();
    return EventBus.on(CHANGES, count);
  }, [count]);

  return orders.total ? (
    <NoteLink text={t('purchaseOrdersToCome', { count: orders.total })} onPress={onPress} />
  ) : null;
});
