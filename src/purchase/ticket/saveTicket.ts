import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { TicketApiSvc } from './TicketApiSvc';

export const sendTicket = (form: object, hashKey: string) =>
  TicketApiSvc.fetchSaveReceipt({ jsonParam: { ...form, hashKey } });

/** Tells the list, also after a failure: when only the answer was lost, the ticket is there. */
export async function saveTicket(saving: Promise<unknown>) {
  try {
    await saving;
  } finally {
    EventBus.emit(EventTypes.ELECTRONIC_TICKET_SAVED);
  }
}
