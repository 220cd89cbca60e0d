import {
  constants,
  createCipheriv,
  createDecipheriv,
  privateDecrypt,
  randomBytes,
  randomUUID,
} from 'node:crypto';
import type { Fields } from '../forms/form';
import { gatewayKey } from './gatewayKey';
import { refuse } from './session';

const VALID_MS = 10 * 60_000;

/** Anybody gets one; a caller whose key is no longer known asks for another. */
const MOST_KEYS = 10_000;

/** The last keys handed out since the start, by version. */
const handedOut = new Map<string, Buffer>();

const cipherName = (key: Buffer) => `aes-${key.length * 8}-ecb`;

function encrypt(content: Buffer | string, key: Buffer) {
  const cipher = createCipheriv(cipherName(key), key, null);
  return Buffer.concat([cipher.update(content), cipher.final()]).toString('base64');
}

function decrypt(text: string, key: Buffer) {
  const decipher = createDecipheriv(cipherName(key), key, null);
  return Buffer.concat([decipher.update(Buffer.from(text, 'base64')), decipher.final()]).toString();
}

/** Node refuses to open this old padding by itself: 0, 2, random bytes, 0, then the text. */
function openRsa(text: unknown) {
  const padded = privateDecrypt(
    { key: gatewayKey(), padding: constants.RSA_NO_PADDING },
    Buffer.from(String(text), 'base64'),
  );
  if (padded[0] !== 0 || padded[1] !== 2) throw new Error('The text has another padding');
  return padded.subarray(padded.indexOf(0, 2) + 1);
}

const isRecent = (timeStamp: string) => Math.abs(Date.now() - Number(timeStamp)) < VALID_MS;

/** Whoever tries damaged texts doesn't learn from the answer what was wrong with them. */
function opened<T>(open: () => T | undefined, refusal: string): T {
  try {
    const found = open();
    if (found) return found;
  } catch {}
  return refuse(refusal);
}

export function exchangeKey({ token, authcode }: Fields<'token' | 'authcode'>) {
  const ownKey = opened(
    () => (isRecent(openRsa(authcode).toString()) ? openRsa(token) : undefined),
    '密钥交换失败',
  );
  const key = randomBytes(16);
  const keyVer = randomUUID();
  if (handedOut.size >= MOST_KEYS) handedOut.delete(handedOut.keys().next().value as string);
  handedOut.set(keyVer, key);
  return { key: opened(() => encrypt(key, ownKey), '密钥交换失败'), keyVer };
}

/** The answer to a caller that asks for it under its key. */
export function sealed(
  { _sec_keyVer: keyVer, _sec_token: token }: Fields<'_sec_keyVer' | '_sec_token'>,
  data: unknown,
) {
  const key = opened(() => {
    const known = handedOut.get(String(keyVer));
    return known && isRecent(decrypt(String(token), known)) ? known : undefined;
  }, '密钥已失效');
  return { val: encrypt(JSON.stringify(data), key) };
}
