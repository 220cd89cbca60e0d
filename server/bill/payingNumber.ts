import { refuse, type Session } from '../core/people/session';
import { value } from '../core/records/db';
import { dateText, find, get, records } from '../core/records/record';

/** What the customer had when a record was made. */
const moneyBefore = (custId: number, recordId: number) =>
  value(
    `SELECT max(num) FROM (SELECT round(sum(num), 2) num FROM flow
     WHERE what IN ('stored', 'gift', 'balance') AND a = ? AND bill < ? GROUP BY what)`,
    custId,
    recordId,
  ) ?? 0;

const wasOwner = (userId: number, session: Session) =>
  String(find('hr_staff', userId, session)?.roleCodes)
    .split(',')
    .includes('gm');

/** What the customer's number was before somebody changed it today, while he had money, and the owner hasn't seen it. */
function formerNumber(custId: number, session: Session) {
  const today = { custId, createdDateGte: `${dateText()} 00:00:00` };
  const changed = records('custChange', today, session).flatMap(({ id, createdBy, changes }) => {
    const own = (changes as { field: string; old: unknown }[]).find(
      ({ field }) => field === 'mobile',
    );
    return own ? { id, old: String(own.old), isOwners: wasOwner(createdBy, session) } : [];
  });
  return changed
    .slice(changed.findLastIndex(({ isOwners }) => isOwners) + 1)
    .find(({ id }) => moneyBefore(custId, id) > 0)?.old;
}

/**
 * Where the code goes that lets a customer's money pay. Whoever serves him could give him a number of his own for that:
 * until the next day it proves nothing for money that was there before, unless the owner takes it himself.
 */
export function payingNumber(custId: unknown, session: Session): string {
  const { id, mobile } = get('sc_user_cust', custId, session);
  const former = session.isBoss ? undefined : formerNumber(id, session);
  if (former === undefined) return mobile;
  return former || refuse('客户的手机号今天才登记，余额请由老板收取或明天再用');
}
