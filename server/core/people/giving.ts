import { Features } from '../../../src/core/rights/Features';
import { type General, Generals, generalDefaults } from '../../../src/core/rights/Generals';
import { roleFreedoms } from '../../../src/core/rights/roleFreedoms';
import { param, saveParam } from '../params';
import { type Rec, records, update } from '../records/record';
import { authorizationOf, shopsOf } from './authorizations';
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

const isWithin = (given: Iterable<[string, number]>, ...known: Powers[]) =>
  [...given].every(([power, amount]) => known.some((powers) => amount <= (powers.get(power) ?? 0)));

/** Whether the person may put somebody into a position. */
export function mayGive(role: Rec<'role'>, session: Session) {
  return session.isBoss || (role.code !== 'gm' && isWithin(powersOf(role), ownPowers(session)));
}

const tooMuch = ({ name }: Rec<'role'>) => refuse(`职位“${name}”有您没有的权限，请联系老板`);

export function needToGive(roles: Rec<'role'>[], session: Session) {
  for (const role of roles) if (!mayGive(role, session)) tooMuch(role);
}

/** What everybody with several positions may do with all of them together. */
const powersTogether = (session: Session) =>
  new Map(
    records('hr_staff', {}, session).flatMap(({ id: userId, roleIds }) => {
      const person = { ...session, userId };
      const holdsSeveral = String(roleIds).includes(',') && rolesOf(person).length > 0;
      return holdsSeveral ? [[userId, ownPowers(person)] as const] : [];
    }),
  );

/**
 * Changes positions. What the person hasn't got himself stays with each of them as it is: nobody takes
 * it away either, since he could then take over the login of who had it.
 */
export function givingOwn<Result>(session: Session, change: () => Result): Result {
  if (session.isBoss) return change();
  const own = ownPowers(session);
  const before = new Map(
    records('role', {}, session).map((role) => [role.id, { role, powers: powersOf(role) }]),
  );
  const togetherBefore = powersTogether(session);
  const inUse = rolesOf(session).length;
  const result = change();
  if (rolesOf(session).length < inUse) refuse('不能停用自己的职位');
  for (const role of records('role', {}, session)) {
    const powers = powersOf(role);
    const known = before.get(role.id);
    if (!known) {
      if (!isWithin(powers, own)) tooMuch(role);
      continue;
    }
    // Whoever puts a position into use, or out of it, decides about all of it.
    const isMoved = role.flag !== known.role.flag;
    const changed = [...known.powers, ...powers].filter(
      ([power]) => isMoved || (powers.get(power) ?? 0) !== (known.powers.get(power) ?? 0),
    );
    if (!isWithin(changed, own)) tooMuch(role);
  }
  // With a position goes what it forbids its holders, while their other positions stay.
  for (const [id, powers] of powersTogether(session)) {
    if (!isWithin(powers, own, togetherBefore.get(id) ?? own)) {
      refuse('有员工会因此得到您没有的权限，请联系老板');
    }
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
  // Without a login he belongs to the shop that hired him.
  const where = shops ?? (authorization ? shopsOf(authorization) : [staff.shopId]);
  return (
    hasShops(where, session) && rolesHeldBy(staff, session).every((role) => mayGive(role, session))
  );
}
