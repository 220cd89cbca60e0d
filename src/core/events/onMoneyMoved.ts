import { EventBus } from './EventBus';
import { EventTypes } from './EventTypes';

/** Orders too, since their deposits are the customer's credit. */
const CHANGES = [
  EventTypes.SYNC_SALE,
  EventTypes.SYNC_SALE_ORDER,
  EventTypes.SYNC_PURCHASE,
  EventTypes.SYNC_PURCHASE_ORDER,
  EventTypes.SYNC_RCBILL,
];

/**
 * Runs whenever a bill or a payment may have changed what stands between the shop and somebody, until
 * the function that it gives is called.
 */
export function onMoneyMoved(listener: () => void) {
  return EventBus.on(CHANGES, listener);
}
