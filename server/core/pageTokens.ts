import { randomUUID } from 'node:crypto';
import type { Session } from './session';
import { findSession } from './sessions';

const VALID_MS = 30 * 60_000;

const holders = new Map<string, { session: Session; until: number }>();

/** Lets a web page act for somebody who is logged in, for a while. */
export function pageToken(session: Session) {
  for (const [token, { until }] of holders) if (until < Date.now()) holders.delete(token);
  const token = randomUUID();
  holders.set(token, { session, until: Date.now() + VALID_MS });
  return token;
}

/** Whose page it is; nobody's after a logout, or when he works in another shop. */
export function sessionOfPage(token: string) {
  const { session, until = 0 } = holders.get(token) ?? {};
  const now = session && findSession(session.id, session.origin);
  const isSame = now?.userId === session?.userId && now?.shopId === session?.shopId;
  return until > Date.now() && isSame ? now : undefined;
}
