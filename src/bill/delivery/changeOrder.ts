import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/EventBus';
import type { OrderDetailsStore } from './OrderDetailsStore';

/** Changes an order, and shows everywhere what became of it. */
export async function changeOrder(store: OrderDetailsStore, send: () => Promise<unknown>) {
  await withLoading(send);
  EventBus.emit(store.kind.listEvent);
  await store.loadMallDetails();
}
