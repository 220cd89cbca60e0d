import type { Session } from '../core/people/session';
import { onWrite, rows, value } from '../core/records/db';
import { PAID } from '../core/records/schema';
import { openBalancesOf } from '../standing/standingOf';

interface Debtor {
  id: number;
  /** Another one after each change of his bills and his purse. */
  mark: number | null;
}

/** Who has something to his credit may owe as much beside it. */
const debtorsOf = ({ unitId }: Session) =>
  rows<Debtor>(
    `SELECT id, mark FROM (
       SELECT json_extract(data, '$.compId') id FROM rec INDEXED BY rec_of_account
       WHERE kind = 'sale' AND json_extract(data, '$.compId') > 0 AND flag = 1 AND unitId = ?1
       AND json_extract(data, '$.due') - ${PAID} > 0.005
       UNION SELECT total.a FROM total JOIN rec ON rec.id = total.a
       WHERE what = 'stored' AND num < 0 AND kind = 'sc_user_cust' AND unitId = ?1)
     LEFT JOIN standingMark ON compId = id`,
    unitId,
  );

/** What was worked out for each debtor, and for all of a business, with the marks that they had. */
let known = new Map<string, { mark: number; owed: number[] }>();
// A shop may say by now that recharged money pays debts, or that it doesn't.
onWrite((kind) => {
  if (['param', 'setting'].includes(kind)) known = new Map();
});

function remembered(key: string, mark: number | null, workOut: () => number[]) {
  const found = known.get(key);
  if (found && found.mark === mark) return found.owed;
  const owed = workOut();
  if (mark) known.set(key, { mark, owed });
  return owed;
}

/** Sales that somebody owes something of by now: that a later bill has paid one, or ended what had paid it, it doesn't say. */
export function owedSales(session: Session) {
  const all = value('SELECT sum(mark) FROM standingMark') ?? null;
  return remembered(`all of ${session.unitId}`, all, () =>
    debtorsOf(session).flatMap(({ id, mark }) =>
      remembered(String(id), mark, () =>
        [...openBalancesOf(id)].flatMap(([sale, money]) => (money < 0 ? sale : [])),
      ),
    ),
  );
}
