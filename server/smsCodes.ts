import { randomInt } from 'node:crypto';
import { refuse } from './session';

interface SentCode {
  code: string;
  until: number;
  triesLeft: number;
}

const VALID_MS = 5 * 60_000;
const TRIES = 5;

const sent = new Map<string, SentCode>();

/** No message leaves this machine: the code stands on the console. */
export function sendCode(mobile: unknown) {
  const number = String(mobile ?? '').replace(/\s/g, '');
  if (!/^\+?\d{5,15}$/.test(number)) refuse('手机号不正确');
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  sent.set(number, { code, until: Date.now() + VALID_MS, triesLeft: TRIES });
  if (!process.env.VITEST) console.log(`  SMS to ${number}: ${code}`);
  return { val: 1 };
}

/** Refuses a wrong or old code; a right one serves once. */
export function checkCode(mobile: unknown, code: unknown) {
  const number = String(mobile ?? '').replace(/\s/g, '');
  const last = sent.get(number);
  if (!last || last.until < Date.now() || last.triesLeft <= 0) refuse('验证码已失效，请重新获取');
  last.triesLeft -= 1;
  if (last.code !== String(code ?? '').trim()) refuse('验证码错误');
  sent.delete(number);
}

/** The last code that a number got, for tests. */
export const sentCode = (mobile: string) => sent.get(mobile)?.code;
