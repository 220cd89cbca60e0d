import { push } from '../background/push';
import type { Fields } from '../forms/form';
import { param } from '../params';
import { rows } from '../records/db';
import { find, get, insert, type Rec, records, timeText, update } from '../records/record';
import { refuse, type Session } from './session';
import { endStoredSession, sessionsOf } from './sessions';

/**
 * Who may log in where. Nothing else lets anybody in: the number in a person's record is only where he
 * is reached.
 */
export interface Authorization extends Rec<'authorization'> {
  staffId: number;
  /** What is typed at the login: a phone number or an issued account. */
  account: string;
  /** The shops, separated by commas. */
  shopIds: string;
  /** 1 when it was given for several shops at once. */
  special: number;
}

type Own = Pick<Session, 'unitId'>;

export const shopsOf = ({ shopIds }: Fields<'shopIds'>): number[] =>
  String(shopIds).split(',').filter(Boolean).map(Number);

export const authorizations = (conditions: Partial<Authorization>, session: Own) =>
  records('authorization', { flag: 1, ...conditions }, session as Session) as Authorization[];

export const authorizationOf = (staffId: number, session: Own): Authorization | undefined =>
  authorizations({ staffId }, session)[0];

export const mayEnter = (shopId: number, session: Session) =>
  session.isBoss ||
  shopId === session.shopId ||
  shopsOf(authorizationOf(session.userId, session) ?? { shopIds: '' }).includes(shopId);

/** To which of the shops where he works somebody belongs; who can't log in anywhere stays where he was. */
const homeAmong = (shops: number[], shopId: number) =>
  !shops.length || shops.includes(shopId) ? shopId : shops[0];

/** Where a shop finds somebody among the staff: at home, or in this very shop if he works there as well. */
export function placeOf({ id, shopId }: Rec<'hr_staff'>, session: Session) {
  const shops = shopsOf(authorizationOf(id, session) ?? { shopIds: '' });
  return homeAmong(shops, shops.includes(session.shopId) ? session.shopId : shopId);
}

/** The person behind an account in each unit where it works, with the shops that it opens there. */
export function placesOf(account: string): Rec<'authorization'>[] {
  return rows<{ data: string }>(
    `SELECT data FROM rec
     WHERE kind = 'authorization' AND flag = 1 AND json_extract(data, '$.account') = ? ORDER BY id`,
    account,
  ).flatMap(({ data }) => {
    const authorization: Authorization = JSON.parse(data);
    const staff = find('hr_staff', authorization.staffId, authorization);
    if (staff?.flag !== 1) return [];
    const shops = shopsOf(authorization);
    const shopId = homeAmong(shops, staff.shopId);
    return { ...staff, shopId, shopIds: authorization.shopIds };
  });
}

/** Units whose staff have no phones of their own get accounts from the server. */
export const issuesAccounts = ({ unitId }: Own) =>
  param('unit', unitId, 'rofa_auth_without_mobile') === '1';

type LiveSession = ReturnType<typeof sessionsOf>[number];

/** Ends a login, and tells the device why. */
export function endLogin({ id, loginTime }: LiveSession, reason: string) {
  endStoredSession(id);
  // Devices compare it with the time of their login, and whoever ends it may be in another time zone.
  const newLoginTime = timeText(new Date(Date.parse(loginTime) + 1000));
  const body = { text: reason, data: { newLoginTime } };
  push({ type: 'KZMessageLoginInOtherDevice', body }, { sessionId: id });
}

/** Ends logins of a person, and tells the devices why. */
export function endSessionsOf(
  staffId: number,
  reason: string,
  isMeant = (_session: LiveSession) => true,
) {
  for (const session of sessionsOf(staffId).filter(isMeant)) endLogin(session, reason);
}

/** Where nobody has let him in any more, he doesn't stay either. */
const endInOtherShops = (staffId: number, shops: number[]) =>
  endSessionsOf(staffId, '您在此店铺的登录授权已取消', ({ shopId }) => !shops.includes(shopId));

/** Whoever moves to other shops belongs to one of them from now on. */
function moveTo(shops: number[], staffId: number, fields: { code?: string }, session: Session) {
  const { shopId } = get('hr_staff', staffId, session);
  update('hr_staff', staffId, { ...fields, shopId: homeAmong(shops, shopId) }, session);
}

interface Grant {
  staff: Rec<'hr_staff'>;
  account: string;
  shops: number[];
  special?: boolean;
}

/** A boss leads all shops, whichever of them he was let in from. */
export function bossGrant(session: Own) {
  const shops = records('shop', { flag: 1 }, session as Session).map(({ id }) => id);
  return { shops, special: shops.length > 1 };
}

/** Lets a person log in with an account, and with no other. */
export function authorize({ staff, account, shops, special }: Grant, session: Session) {
  for (const other of authorizations({ account }, session)) {
    if (other.staffId === staff.id) continue;
    if (find('hr_staff', other.staffId, session)?.flag === 1) refuse('此账号已授权给其他员工');
    // Whoever has left doesn't keep others from the number.
    withdraw(other, shopsOf(other), session);
  }
  const known = authorizationOf(staff.id, session);
  const fields = { account, shopIds: shops.join(), special: special ? 1 : 0 };
  if (known) update('authorization', known.id, fields, session);
  else insert('authorization', { ...fields, staffId: staff.id }, session);
  if (known && known.account !== account)
    endSessionsOf(staff.id, '您的登录账号已变更，请用新账号登录');
  endInOtherShops(staff.id, shops);
  moveTo(shops, staff.id, { code: account }, session);
}

/** Takes shops from a person, or all of them; who has none left can't log in any more. */
export function withdraw(authorization: Authorization, taken: number[], session: Session) {
  const { staffId } = authorization;
  const left = shopsOf(authorization).filter((id) => !taken.includes(id));
  update(
    'authorization',
    authorization.id,
    left.length ? { shopIds: left.join() } : { flag: 0 },
    session,
  );
  moveTo(left, staffId, left.length ? {} : { code: '' }, session);
  endInOtherShops(staffId, left);
}

/** People who logged in by the number of their record, before authorisations were kept apart. */
export function authorizeFormerLogins(accounts: string[]) {
  const people = rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'hr_staff' AND flag = 1
     AND json_extract(data, '$.mobile') IN (SELECT value FROM json_each(?)) ORDER BY id`,
    JSON.stringify(accounts),
  );
  for (const { data } of people) {
    const staff: Rec<'hr_staff'> & { shopIds?: string } = JSON.parse(data);
    const session = { ...staff, id: '', userId: staff.id, isBoss: true, origin: '' };
    const shops = shopsOf({ shopIds: String(staff.shopIds ?? staff.shopId) });
    authorize({ staff, account: staff.mobile, shops, special: shops.length > 1 }, session);
  }
}
