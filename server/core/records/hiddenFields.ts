import type { Session } from '../people/session';
import type { Kind } from './recordFields';
import { type Part, sees } from './sight';

/** Where customers' telephone numbers stand, and what tells who supplies the shop. */
const FIELDS: Partial<Record<Kind, [part: Part, fields: string[]]>> = {
  sc_user_cust: ['numbers', ['mobile']],
  cardVisitor: ['numbers', ['mobile']],
  receiverAddress: ['numbers', ['contactPhone']],
  custChange: ['numbers', ['changes']],
  parcel: ['numbers', ['receiverMobile', 'receiverPhone']],
  sc_org_supp: [
    'suppliers',
    ['name', 'namePy', 'nameShort', 'code', 'telephone', 'address', 'rem', 'remark'],
  ],
};

/** What somebody may not read of a field, if it is hidden from him. No list may tell it either. */
export function hiddenPart(kind: Kind, field: string, session: Session) {
  const [part, fields] = FIELDS[kind] ?? [];
  return part && fields?.includes(field) && !sees(part, session) ? part : undefined;
}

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
  const plain = `replace(replace(${column}, ' ', ''), '-', '')`;
  if (digits.length === 4) return [`substr(${plain}, -4) = ?`, digits];
  // What was typed comes without what people dial before it. Asked of all, it would take seconds.
  return [`instr(${plain}, ?) AND homeNumber(${column}) = ?`, digits, digits];
}
