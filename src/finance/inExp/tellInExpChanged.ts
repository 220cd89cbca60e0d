import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';

/** Money came to an account or left it: lists and balances read themselves again. */
export function tellInExpChanged() {
  EventBus.emit(EventTypes.SYNC_IN_EXP);
  stores.accountsStore.loadAccountsList();
}
