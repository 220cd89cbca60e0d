import { randomBytes } from 'node:crypto';
import { atShop } from '../places/shopClock';
import { row, rows, run } from '../records/db';
import { find } from '../records/record';
import type { Session } from './session';

interface StoredSession {
  unitId: number;
  shopId: number;
  loginTime: string;
}

export function openSession(userId: number, data: StoredSession) {
  const id = randomBytes(24).toString('base64url');
  run('INSERT INTO session VALUES(?, ?, ?)', id, userId, JSON.stringify(data));
  return id;
}

export function changeSession(id: string, data: StoredSession) {
  run('UPDATE session SET data = ? WHERE id = ?', JSON.stringify(data), id);
}

export const endSession = (id: string) => run('DELETE FROM session WHERE id = ?', id);

/** Each tells the time of its own shop. */
const begunAt = (session: StoredSession) => atShop(session, () => Date.parse(session.loginTime));

/** The sessions of a person, the oldest first. */
export function sessionsOf(userId: number) {
  return rows<{ id: string; data: string }>('SELECT id, data FROM session WHERE userId = ?', userId)
    .map(({ id, data }) => ({ id, ...(JSON.parse(data) as StoredSession) }))
    .sort((a, b) => begunAt(a) - begunAt(b));
}

/** Who is behind a session id, or nothing when it has ended or the person was stopped. */
export function findSession(id: unknown, origin: string): Session | undefined {
  if (typeof id !== 'string' || !id) return;
  const found = row<{ userId: number; data: string }>(
    'SELECT userId, data FROM session WHERE id = ?',
    id,
  );
  if (!found) return;
  const { unitId, shopId } = JSON.parse(found.data) as StoredSession;
  const staff = find('hr_staff', found.userId, { unitId });
  if (staff?.flag !== 1) return;
  const isBoss = String(staff.roleCodes).split(',').includes('gm');
  return { id, unitId, shopId, userId: found.userId, isBoss, origin };
}
