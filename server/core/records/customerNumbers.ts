import type { Session } from '../people/session';
import type { Kind } from './recordFields';
import { sees } from './sight';

/** Where customers' telephone numbers stand. */
const FIELDS: Partial<Record<Kind, string[]>> = {
  sc_user_cust: ['mobile'],
  cardVisitor: ['mobile'],
  receiverAddress: ['contactPhone'],
  custChange: ['changes'],
  parcel: ['receiverMobile', 'receiverPhone'],
};

/** Whether a field has numbers that the person may not read. */
export const hidesNumber = (kind: Kind, field: string, session: Session) =>
  Boolean(FIELDS[kind]?.includes(field)) && !sees('numbers', session);

const ALL_OR_END = /^\d{4,}$/;

/**
 * A number with this in it. Who may not read numbers finds somebody only by all of his or by its last four
 * digits, as people say them: asking digit by digit would tell him the rest.
 */
export function numberSays(
  column: string,
  word: string,
  session: Session,
): [sql: string, ...values: string[]] {
  if (sees('numbers', session)) return [`instr(${column}, ?)`, word];
  const digits = word.replace(/[+-]/g, '');
  if (!ALL_OR_END.test(digits)) return ['0'];
  const plain = `replace(replace(replace(${column}, ' ', ''), '-', ''), '+', '')`;
  if (digits.length === 4) return [`substr(${plain}, -4) = ?`, digits];
  return [`${plain} IN (?, ?)`, digits, `86${digits}`];
}
