import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import type { SaveKey } from '../../core/SaveKey';
import { TicketApiSvc } from './TicketApiSvc';

/** Saves a photographed ticket once; `form` gets the id of one that arrived without an answer. */
export async function saveTicket(saveKey: SaveKey, form: (savedId?: number) => object) {
  try {
    await saveKey.save((hashKey, savedId) =>
      TicketApiSvc.fetchSaveReceipt({ jsonParam: { ...form(savedId), hashKey } }),
    );
  } finally {
    // Also after a failure: when only the answer was lost, the list shows that the ticket is there.
    EventBus.emit(EventTypes.ELECTRONIC_TICKET_SAVED);
  }
}
