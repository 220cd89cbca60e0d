import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

export function hashPassword(password: string) {
  const salt = randomBytes(16);
  return `${salt.toString('base64')}.${scryptSync(password, salt, 32).toString('base64')}`;
}

/** An account may have no password yet; then none is right. */
export function isPassword(password: unknown, hash: string) {
  if (!hash) return false;
  const [salt, kept] = hash.split('.').map((part) => Buffer.from(part, 'base64'));
  return timingSafeEqual(scryptSync(String(password ?? ''), salt, 32), kept);
}
