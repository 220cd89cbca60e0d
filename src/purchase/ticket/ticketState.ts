import type { TextKey } from '../../core/i18n';
import type { TicketRow } from './TicketApiSvc';

/** Where the goods of a supplier's paper are. */
export function ticketState({
  doneFlag,
  orderedFlag,
}: Pick<TicketRow, 'doneFlag' | 'orderedFlag'>): TextKey {
  if (!doneFlag) return 'ticketOpen';
  return orderedFlag ? 'ticketOrdered' : 'ticketStored';
}
