import { functionCodes } from '../src/core/Features';
import { find } from './record';
import { refuse, type Session } from './session';

/** The positions that the person holds and that are in use. */
export function rolesOf(session: Session) {
  const staff = find('hr_staff', session.userId, session);
  return String(staff?.roleIds ?? '')
    .split(',')
    .flatMap((id) => {
      const role = find('role', id, session);
      return role?.flag === 1 ? role : [];
    });
}

/** The codes of all functions that the person may use. */
export function functionsOf(session: Session): string[] {
  if (session.isBoss) return functionCodes;
  const granted = rolesOf(session).flatMap(({ funcs = [] }) => funcs as { id: string }[]);
  return [...new Set(granted.map(({ id }) => String(id)))];
}

export const may = (feature: string, session: Session) => functionsOf(session).includes(feature);

/** Refuses who lacks a right; the application doesn't offer them the action either. */
export function need(feature: string, session: Session) {
  if (!may(feature, session)) refuse('您当前暂无该权限');
}
