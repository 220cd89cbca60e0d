import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { tellStored } from '../../purchase/scan/tellStored';

/** Goods of a distribution bill are in stock: lists, figures and the to-do list follow. */
export async function tellStockedIn() {
  await tellStored(false);
  EventBus.emit(EventTypes.SYNC_CHAIN_BILL);
}
