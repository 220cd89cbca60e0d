import { notBeforeAllowed } from '../core/people/limits';
import type { Session } from '../core/people/session';
import type { Condition } from '../core/records/record';

const field = (name: string) => `json_extract(rec.data, '$.${name}')`;

/** What of each kind, in force, still waits for its goods or for an answer. */
const WAITS = {
  order: `${field('diffNum')} > 0`,
  purchaseOrder: `${field('diffNum')} > 0`,
  transfer: 'true',
  chainTransfer: `${field('inOutFlag')} = 1`,
  askBill: `${field('doneFlag')} = 1`,
  chainAskBill: `${field('askFlag')} = 1`,
  requisition: `${field('askFlag')} = 1`,
  checkPlan: 'true',
  checkBill: `(SELECT flag FROM rec plan WHERE plan.id = ${field('planId')}) = 1`,
};

export const canWait = (kind: string): kind is keyof typeof WAITS => kind in WAITS;

/** A position may show only the last days of a list: what still waits for somebody stands there however old it is. */
export function seenDays(
  kind: keyof typeof WAITS,
  day: 'proDate' | 'bizDate' | 'askDate',
  session: Session,
): Condition[] {
  const first = notBeforeAllowed('', session);
  if (!first) return [];
  return [[`(${field(day)} >= ? OR rec.flag = 1 AND ${WAITS[kind]})`, first]];
}
