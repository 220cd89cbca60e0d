import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { seenCaption } from '../core/records/captions';
import { rows } from '../core/records/db';
import { listed } from '../core/texts/say';
import { USES_LEFT } from './timesCards';

const NAMED = 5;
/** Sums of decimals may leave a rest. */
const NOTHING = 0.004;

type Party = Fields<'id'>;

/** Those of them who owe something, are owed it, have money to spend, or visits that they have paid for. */
function withOpenMoney(parties: Party[]) {
  const open = rows<{ id: number }>(
    `SELECT a id FROM total
     WHERE what IN ('balance', 'stored', 'gift') AND a IN (SELECT value FROM json_each(?1))
     GROUP BY a, what HAVING abs(sum(num)) > ?2
     UNION SELECT json_extract(data, '$.compId') FROM rec
     WHERE kind = 'timesCard' AND flag = 1 AND ${USES_LEFT} > 0
     AND json_extract(data, '$.compId') IN (SELECT value FROM json_each(?1))`,
    JSON.stringify(parties.map(({ id }) => id)),
    NOTHING,
  );
  const ids = new Set(open.map(({ id }) => id));
  return parties.filter(({ id }) => ids.has(id));
}

/** What is owed either way, and what they could still spend, is easily forgotten with them. */
export function warnOfOpenMoney(stopped: Party[], session: Session) {
  const open = withOpenMoney(stopped);
  if (!open.length) return [];
  const names = listed(open.slice(0, NAMED).map(({ id }) => seenCaption('compId', id, session)));
  return [
    open.length > NAMED
      ? `${names}等${open.length}位还有未结清的款项或余额`
      : `${names}还有未结清的款项或余额`,
  ];
}
