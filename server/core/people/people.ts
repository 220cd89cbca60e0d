import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import { records } from '../records/record';
import { authorizationOf, shopsOf } from './authorizations';
import { may } from './rights';
import type { Session } from './session';

/** Everybody who may work in a shop and has one of these rights, as if he were logged in there. */
export const peopleWith = (
  rights: string[],
  shopId: number,
  { unitId }: Pick<Session, 'unitId'>,
) => {
  const nobody: Session = { id: '', unitId, shopId, userId: 0, isBoss: false, origin: '' };
  return records('hr_staff', { flag: 1 }, nobody).flatMap((staff) => {
    const userId = staff.id;
    const authorization = authorizationOf(userId, nobody);
    if (!authorization || !shopsOf(authorization).includes(shopId)) return [];
    const person = { ...nobody, userId, isBoss: isBossRecord(staff) };
    return rights.some((right) => may(right, person)) ? person : [];
  });
};
