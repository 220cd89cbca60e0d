import type { TextKey } from '../../core/texts/i18n';
import type { TicketRow } from './TicketApiSvc';

/** Where the goods of a supplier's paper are. */
export function ticketState({
  doneFlag,
  orderedFlag,
  correctedFlag,
}: Pick<TicketRow, 'doneFlag' | 'orderedFlag' | 'correctedFlag'>): TextKey {
  if (!doneFlag) return 'ticketOpen';
  if (correctedFlag) return 'ticketCorrected';
  return orderedFlag ? 'ticketOrdered' : 'ticketStored';
}
