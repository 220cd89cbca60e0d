import { createHash, randomBytes } from 'node:crypto';
import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import { atShop } from '../places/shopClock';
import { row, rows, run, value } from '../records/db';
import { find } from '../records/record';
import type { Session } from './session';

interface StoredSession {
  unitId: number;
  shopId: number;
  loginTime: string;
}

/** How the file knows a session: nobody logs in with what stands in a copy of it. */
export const storedId = (id: string) => createHash('sha256').update(id).digest('base64url');

const today = () => Math.floor(Date.now() / 86_400_000);

export function openSession(userId: number, data: StoredSession) {
  const id = randomBytes(24).toString('base64url');
  run(
    'INSERT INTO session VALUES(?, ?, ?, ?)',
    storedId(id),
    userId,
    JSON.stringify(data),
    today(),
  );
  return id;
}

export function changeSession(id: string, data: StoredSession) {
  run('UPDATE session SET data = ? WHERE id = ?', JSON.stringify(data), storedId(id));
}

export const endStoredSession = (id: string) => run('DELETE FROM session WHERE id = ?', id);

export const endSession = (id: string) => endStoredSession(storedId(id));

/** A tablet can lie in a drawer for a season. */
const MOST_UNUSED_DAYS = 60;

/** Keeps a session that is in use, and ends those of lost devices. */
export function noteUse({ id }: Session) {
  const day = today();
  const isNew = value('SELECT 1 FROM session WHERE id = ? AND usedDay < ?', storedId(id), day);
  if (!isNew) return;
  run('UPDATE session SET usedDay = ? WHERE id = ?', day, storedId(id));
  run('DELETE FROM session WHERE usedDay < ?', day - MOST_UNUSED_DAYS);
}

/** Sessions of older files lay there as they are sent. */
export function hideFormerSessions() {
  for (const { id } of rows<{ id: string }>('SELECT id FROM session WHERE length(id) < 43')) {
    run('UPDATE session SET id = ?, usedDay = ? WHERE id = ?', storedId(id), today(), id);
  }
}

/** Each tells the time of its own shop. */
const begunAt = (session: StoredSession) => atShop(session, () => Date.parse(session.loginTime));

/** The sessions of a person as they are stored, the oldest first. */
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
    storedId(id),
  );
  if (!found) return;
  const { unitId, shopId } = JSON.parse(found.data) as StoredSession;
  const staff = find('hr_staff', found.userId, { unitId });
  if (staff?.flag !== 1) return;
  return { id, unitId, shopId, userId: found.userId, isBoss: isBossRecord(staff), origin };
}
