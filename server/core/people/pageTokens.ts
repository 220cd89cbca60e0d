import { randomUUID } from 'node:crypto';
import type { Session } from './session';
import { findSession } from './sessions';

const VALID_MS = 30 * 60_000;

/** A web page of the server, or the platform of the suppliers: what opens one doesn't open the other. */
type Place = 'page' | 'platform';

const holders = new Map<string, { session: Session; until: number; place: Place }>();

/** Lets a web page, or another platform, act for somebody who is logged in, for a while. */
export function pageToken(session: Session, place: Place = 'page') {
  for (const [token, { until }] of holders) if (until < Date.now()) holders.delete(token);
  const token = randomUUID();
  holders.set(token, { session, until: Date.now() + VALID_MS, place });
  return token;
}

/** Whose page it is; nobody's after a logout, or when he works in another shop. */
export function sessionOfPage(token: string, wanted: Place = 'page') {
  const { session, until = 0, place } = holders.get(token) ?? {};
  if (place !== wanted) return;
  const now = session && findSession(session.id, session.origin);
  const isSame = now?.userId === session?.userId && now?.shopId === session?.shopId;
  return until > Date.now() && isSame ? now : undefined;
}
