import { randomUUID } from 'node:crypto';
import type { Session } from './session';

const VALID_MS = 30 * 60_000;

const holders = new Map<string, { session: Session; until: number }>();

/** Lets a web page act for somebody who is logged in, for a while. */
export function pageToken(session: Session) {
  for (const [token, { until }] of holders) if (until < Date.now()) holders.delete(token);
  const token = randomUUID();
  holders.set(token, { session, until: Date.now() + VALID_MS });
  return token;
}

export function holderOf(token: string) {
  const holder = holders.get(token);
  return holder && holder.until > Date.now() ? holder.session : undefined;
}
