import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

export function hashPassword(password: string) {
  const salt = randomBytes(16);
  return `${salt.toString('base64')}.${scryptSync(password, salt, 32).toString('base64')}`;
}

const NONE = [Buffer.alloc(16), Buffer.alloc(32)];

/** An account may have no password yet; then none is right, which takes as long to hear. */
export function isPassword(password: unknown, hash: string) {
  const [salt, kept] = hash ? hash.split('.').map((part) => Buffer.from(part, 'base64')) : NONE;
  return timingSafeEqual(scryptSync(String(password ?? ''), salt, 32), kept) && Boolean(hash);
}
