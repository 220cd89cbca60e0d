import { Features } from '../../src/core/Features';
import { type General, Generals, generalDefaults } from '../../src/core/Generals';
import { roleFreedoms } from '../../src/core/roleFreedoms';
import { authorizationOf, shopsOf } from './authorizations';
import { param, saveParam } from './params';
import { type Rec, records, update } from './record';
import { functionsOf, maySee, rolesHeldBy, rolesOf, showsFigure } from './rights';
import { refuse, type Session } from './session';

/*
 * Nobody gives what he hasn't got. The owner has everything; who else may hire people, change
 * positions or let somebody log in does it within his own functions, figures and shops. Otherwise he
 * would only have to log in as the one to whom he gave them.
 */

/** How much somebody has of each function, figure and freedom. */
type Powers = Map<string, number>;

const FUNCTIONS = new Set(Object.values(Features).flatMap((area) => Object.values(area)));
const FIGURES: General[] = Object.values(Generals);

/** A heading says nothing that the functions below it don't. */
const functionPowers = (codes: string[]) =>
  codes.filter((code) => FUNCTIONS.has(code)).map((code) => [code, 1] as const);

const freedomOf = (code: string, roleId: number) =>
  roleFreedoms[code](param('role', roleId, code) ?? '');

/** What a position gives, whoever holds it and whatever else he holds. */
function powersOf(role: Rec<'role'>): Powers {
  return new Map([
    ...functionPowers((role.funcs ?? []).map(({ id }: { id: unknown }) => String(id))),
    ...FIGURES.map((figure) => [figure, Number(showsFigure(figure, [role]))] as const),
    ...Object.keys(roleFreedoms).map((code) => [code, freedomOf(code, role.id)] as const),
  ]);
}

function ownPowers(session: Session): Powers {
  const roles = rolesOf(session);
  return new Map([
    ...functionPowers(functionsOf(session)),
    ...FIGURES.map((figure) => [figure, Number(maySee(figure, session))] as const),
    // Of several positions the strictest counts.
    ...Object.keys(roleFreedoms).map(
      (code) => [code, Math.min(...roles.map(({ id }) => freedomOf(code, id)))] as const,
    ),
  ]);
}

const isWithin = (given: Powers, ...known: Powers[]) =>
  [...given].every(([power, amount]) => known.some((powers) => amount <= (powers.get(power) ?? 0)));

/** Whether the person may put somebody into a position. */
export function mayGive(role: Rec<'role'>, session: Session) {
  return session.isBoss || (role.code !== 'gm' && isWithin(powersOf(role), ownPowers(session)));
}

const tooMuch = ({ name }: Rec<'role'>) => refuse(`职位“${name}”有您没有的权限，请联系老板`);

export function needToGive(roles: Rec<'role'>[], session: Session) {
  for (const role of roles) if (!mayGive(role, session)) tooMuch(role);
}

/** Changes positions: none has more afterwards, unless who changes them has it himself. */
export function givingOwn<Result>(session: Session, change: () => Result): Result {
  if (session.isBoss) return change();
  const own = ownPowers(session);
  const before = new Map(
    records('role', {}, session).map((role) => [role.id, { role, powers: powersOf(role) }]),
  );
  const inUse = rolesOf(session).length;
  const result = change();
  // With it would go what it forbids him, while his other positions stay.
  if (rolesOf(session).length < inUse) refuse('不能停用自己的职位');
  for (const role of records('role', {}, session)) {
    const known = before.get(role.id);
    // Whoever puts a position into use gives all of it.
    const isKept = known && role.flag <= known.role.flag;
    if (!isWithin(powersOf(role), own, ...(isKept ? [known.powers] : []))) tooMuch(role);
  }
  return result;
}

/** A new position begins with what limits the person who makes it. */
export function limitLikeOwn(role: Rec<'role'>, session: Session) {
  if (session.isBoss) return;
  if (!role.cols) {
    const cols = FIGURES.map((colAlias) => {
      const isShown = generalDefaults[colAlias] && maySee(colAlias, session);
      return { colAlias, mode: isShown ? 1 : 0 };
    });
    update('role', role.id, { cols }, session);
  }
  for (const code of Object.keys(roleFreedoms)) {
    for (const own of rolesOf(session)) {
      if (freedomOf(code, own.id) >= freedomOf(code, role.id)) continue;
      saveParam('role', role.id, code, param('role', own.id, code), session);
    }
  }
}

/** Whether the person may let others into all of these shops. */
function hasShops(shops: number[], session: Session) {
  if (session.isBoss) return true;
  const authorization = authorizationOf(session.userId, session);
  const own = authorization ? shopsOf(authorization) : [];
  return shops.every((shop) => own.includes(shop));
}

export function needShops(shops: number[], session: Session) {
  if (!hasShops(shops, session)) refuse('您没有该店铺的权限');
}

/** Whether the person may decide about somebody else: what he is called, and how and where he logs in. */
export function mayDecideAbout(staff: Rec<'hr_staff'>, session: Session, shops?: number[]) {
  if (session.isBoss || staff.id === session.userId) return true;
  const authorization = authorizationOf(staff.id, session);
  const where = shops ?? (authorization ? shopsOf(authorization) : []);
  return (
    hasShops(where, session) && rolesHeldBy(staff, session).every((role) => mayGive(role, session))
  );
}
