import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { value } from '../core/records/db';
import { addFlows, type Counted, total } from '../core/records/ledger';
import { dateText, records } from '../core/records/record';

const keptOf = (billId: number, what: Counted) =>
  value('SELECT sum(num) FROM flow WHERE bill = ? AND what = ?', billId, what) ?? 0;

/**
 * A customer keeps what he had spent of a paid rank when the shop took it back, for as long as he has it no more: the
 * goods that it paid for may come back.
 */
export function takeBackSpentBenefits(compId: number, session: Session) {
  for (const { id, spentBenefits } of records('svipBill', { compId, flag: -1 }, session)) {
    for (const [what, spent] of Object.entries(spentBenefits ?? {}) as [Counted, number][]) {
      const kept = keptOf(id, what);
      const missing = sum([kept, -total(what, compId)]);
      const change = sum([Math.min(spent, Math.max(0, missing)), -kept]);
      addFlows(id, dateText(), [{ what, a: compId, num: change }]);
    }
  }
}
