import { RoleParamKeys } from '../../src/core/RoleParamKeys';
import { param } from './params';
import { dateText } from './record';
import { rolesOf } from './rights';
import type { Form, Session } from './session';

/** Some positions see only the sales that they made themselves. */
export const seesOwnSalesOnly = (session: Session) =>
  !session.isBoss &&
  rolesOf(session).some(({ id }) => param('role', id, RoleParamKeys.ONLY_SHOW_OWN_SALES) === '1');

export const soldBy = ({ ownerId, ownerIds }: Form, userId: number) =>
  [ownerId, ...String(ownerIds ?? '').split(',')].map(Number).includes(userId);

const DAY_MS = 24 * 60 * 60 * 1000;

/** A day, or the first one that the person's position lets him look back to. */
export function notBeforeAllowed(day: unknown, session: Session) {
  const roles = session.isBoss ? [] : rolesOf(session);
  const days = roles.map(({ id }) => param('role', id, RoleParamKeys.search_prodate_his));
  const limit = Number(days.find(Boolean)) || 0;
  const asked = String(day ?? '');
  if (!limit) return asked;
  const first = dateText(new Date(Date.now() - (limit - 1) * DAY_MS));
  return [asked, first].sort()[1];
}
