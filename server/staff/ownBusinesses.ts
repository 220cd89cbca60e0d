import { isBossRecord } from '../../src/core/rights/isBossRecord';
import { asUnit, chainShops } from '../chain/chainPartners';
import { placesOf } from '../core/people/authorizations';
import { refuse, type Session } from '../core/people/session';
import { get } from '../core/records/record';
import { accountOf } from '../login/methods/login';

/**
 * The other businesses of the chain that the person leads as well. He decides there as he would after
 * changing to one of their shops; nobody else's staff is open to him.
 */
export function ownBusinesses(session: Session): Session[] {
  const inChain = new Set(chainShops(session).map(({ unitId }) => unitId));
  return placesOf(accountOf(session)).flatMap(({ id, unitId, shopId }) => {
    const there = { ...asUnit(unitId, shopId, session), userId: id };
    return isBossRecord(get('hr_staff', id, there)) && inChain.has(unitId) ? there : [];
  });
}

/** The business that a form names; the one in which the person works needs no name. */
export function businessOf(unitId: unknown, session: Session): Session {
  if (!Number(unitId) || Number(unitId) === session.unitId) return session;
  const named = ownBusinesses(session).find((business) => business.unitId === Number(unitId));
  return named ?? refuse('您没有该店铺的权限');
}
