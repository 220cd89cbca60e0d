import { type TextKey, t } from '../../core/texts/i18n';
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

/** The same in words, with who has said so where no goods came in. */
export const ticketStateText = (
  ticket: Parameters<typeof ticketState>[0] & { markedBy?: string },
) => (ticket.markedBy ? t('ticketMarkedBy', { name: ticket.markedBy }) : t(ticketState(ticket)));
