import { randomInt } from 'node:crypto';
import { reaches } from '../outside';
import { say } from '../texts/say';
import { askingAddress } from './askedFrom';
import { realPhone } from './phoneNumbers';
import { refuse, type Session } from './session';
import { countStrangersTries, countTries } from './wrongTries';

interface SentCode {
  purpose: Purpose;
  mobile: string;
  code: string;
  sentAt: number;
  /** Who had it sent. */
  from: string;
  /** The number belongs to somebody who works here: it has no part in what others use up. */
  isKnown: boolean;
  /** The business whose card, coupons or receipts it brings, and nobody else's: its people can read it. */
  unitId?: number;
}

const VALID_MS = 5 * 60_000;
const SAME_MS = 60_000;

/** What a code is good for, and how many digits it has. A short one shows nobody what is somebody else's. */
const DIGITS = { login: 6, pay: 4, merchant: 6, clearing: 6, claim: 6, card: 6, ticket: 6 };

export type Purpose = keyof typeof DIGITS;

/** Messages cost money, and pages and logins have them sent to any number. */
const MOST_A_MINUTE = { ofAddress: 10, ofStrangers: 20, ofAll: 60 };
const OF_STRANGERS: Purpose[] = ['login', 'claim', 'card', 'ticket'];

/** An address gets these also while others ask for many. */
const FIRST_OF_ADDRESS = 2;

export const WRONG_CODE = '验证码错误';
const TOO_MANY = '验证码发送过于频繁，请稍后再试';

const sent = new Map<string, SentCode>();

const keyOf = (purpose: Purpose, number: string, unitId = 0) => `${purpose} ${number} ${unitId}`;

const isYounger = (code: SentCode | undefined, ms: number): code is SentCode =>
  Boolean(code && code.sentAt + ms > Date.now());

/** Whether no more may be sent for it now; who asks for many is refused himself. */
function isCrowded(purpose: Purpose) {
  for (const [key, code] of sent) if (!isYounger(code, VALID_MS)) sent.delete(key);
  const alike = [...sent.values()].filter(
    (code) => code.purpose === purpose && isYounger(code, SAME_MS),
  );
  if (!OF_STRANGERS.includes(purpose)) return alike.length >= MOST_A_MINUTE.ofAll;
  const own = alike.filter(({ from }) => from === askingAddress());
  if (own.length >= MOST_A_MINUTE.ofAddress) refuse(TOO_MANY);
  const { ofAll, ofStrangers } = MOST_A_MINUTE;
  const most = own.length < FIRST_OF_ADDRESS ? ofAll : ofStrangers;
  return alike.filter(({ isKnown }) => !isKnown).length >= most;
}

/** Whoever waits for a code hears where it is. */
const answer = () => ({
  val: 1,
  ...(!reaches('sms') && { note: say('短信不会发出：验证码显示在启动店铺的窗口里') }),
});

/**
 * No message leaves this machine: the code stands on the console. Each number gets one a minute. Who asks
 * for a login hears the same whether his number has one and whether anything was sent to it.
 */
export function sendCode(
  mobile: unknown,
  purpose: Purpose = 'login',
  { isKnown = true, unitId }: Partial<Pick<SentCode, 'isKnown' | 'unitId'>> = {},
) {
  const number = realPhone(mobile);
  if (!/^\+?\d{5,15}$/.test(number)) refuse('手机号不正确');
  const key = keyOf(purpose, number, unitId);
  if (isYounger(sent.get(key), SAME_MS)) return answer();
  const isLogin = purpose === 'login';
  const isTooMany = isCrowded(purpose) && !(isLogin && isKnown);
  if (isTooMany && !isLogin) refuse(TOO_MANY);
  const digits = DIGITS[purpose];
  const code = String(randomInt(10 ** digits)).padStart(digits, '0');
  const from = askingAddress();
  sent.set(key, {
    purpose,
    mobile: number,
    code,
    sentAt: Date.now(),
    from,
    isKnown: isLogin && isKnown,
    unitId,
  });
  if (!process.env.VITEST && !isTooMany) console.log(`  SMS to ${number}: ${code}`);
  return answer();
}

function findCode(mobile: unknown, code: unknown, purpose: Purpose, unitId?: number) {
  const number = realPhone(mobile);
  const key = keyOf(purpose, number, unitId);
  const last = sent.get(key);
  if (!isYounger(last, VALID_MS)) refuse('验证码已失效，请重新获取');
  // Another code brings no other tries.
  const count = OF_STRANGERS.includes(purpose) ? countStrangersTries : countTries;
  count(`code ${key}`, () => last.code === String(code ?? '').trim(), WRONG_CODE, number);
  return key;
}

/** Refuses a wrong or old code; a right one serves once. */
export function checkCode(mobile: unknown, code: unknown, purpose: Purpose = 'login') {
  sent.delete(findCode(mobile, code, purpose));
}

/** The same for what may still be refused: the code then serves for the next try. */
export function withCode<T>(mobile: unknown, code: unknown, use: () => T): T {
  const key = findCode(mobile, code, 'login');
  const result = use();
  sent.delete(key);
  return result;
}

/** With which code somebody got in last. */
const letIn = new Map<string, { code: string; from: string; at: number }>();

/** The same for a login. Whoever got no answer asks once more from where he did; a wrong guess ends that. */
export function letInWithCode<T>(mobile: unknown, typed: unknown, logIn: () => T): T {
  const [number, code, from] = [realPhone(mobile), String(typed ?? '').trim(), askingAddress()];
  const last = letIn.get(number);
  const isAgain = last?.code === code && last.from === from && last.at + SAME_MS > Date.now();
  if (isAgain) return logIn();
  letIn.delete(number);
  const result = withCode(mobile, code, logIn);
  letIn.set(number, { code, from, at: Date.now() });
  return result;
}

/** The same for what changes nothing when it is done again: the code goes on serving. */
export function provesNumber(
  mobile: unknown,
  code: unknown,
  purpose: Purpose,
  { unitId }: Pick<Session, 'unitId'>,
) {
  findCode(mobile, code, purpose, unitId);
}

/** The numbers for which somebody takes a business's card, coupons or receipts, each with its code. */
export const askedCodes = (unitId: number) =>
  [...sent.values()]
    .filter((code) => code.unitId === unitId && isYounger(code, VALID_MS))
    .map(({ mobile, code, purpose }) => ({ mobile, code, purpose }));

/** The last code that a number got, for tests. */
export const sentCode = (mobile: string, purpose: Purpose = 'login') =>
  [...sent.values()].findLast((code) => code.purpose === purpose && code.mobile === mobile)?.code;
