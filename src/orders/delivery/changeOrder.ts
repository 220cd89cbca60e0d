import { withConsent } from '../../bill/refund/withConsent';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { loadInBackground } from '../../core/loading/loadAgain';
import { asSeen } from '../../core/saving/asSeen';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { tellMoneyChanged } from '../../customer/pay/tellMoneyChanged';
import type { OrderDetailsStore } from './OrderDetailsStore';

/** Changes an order, and shows everywhere what became of it. */
export async function changeOrder(store: OrderDetailsStore, send: () => Promise<unknown>) {
  await withLoading(() => asSeen(send, () => store.loadMallDetails()));
  EventBus.emit(store.kind.listEvent);
  // With a cancelled order its deposit goes back.
  tellMoneyChanged(store.kind.deposit, store.orderOriginalData?.main.compId);
  await loadInBackground(() => store.loadMallDetails());
}

/** Takes it out of force, after whatever the server wants to know. */
export const voidOrder = (store: OrderDetailsStore, seen: SeenRecord, choices?: object) =>
  withConsent((consent, moneyDay) =>
    changeOrder(store, () => store.orderCancellation(seen, { ...choices, consent, moneyDay })),
  );
