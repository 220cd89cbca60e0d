import { refuse } from './session';

const FREE_TRIES = 5;
const FIRST_PAUSE_MS = 30_000;
const LONGEST_PAUSE_MS = 15 * 60_000;

const failed = new Map<string, { count: number; until: number }>();

/** Refuses a wrong answer, and after several of them any answer for a while, which gets longer. */
export function countTries(account: string, isRight: () => boolean, message: string) {
  const { count, until } = failed.get(account) ?? { count: 0, until: 0 };
  const left = Math.ceil((until - Date.now()) / 1000);
  if (left > 0) refuse(`错误次数过多，请${left}秒后再试`);
  if (isRight()) {
    failed.delete(account);
    return;
  }
  const pause = count + 1 < FREE_TRIES ? 0 : FIRST_PAUSE_MS * 2 ** (count + 1 - FREE_TRIES);
  failed.set(account, { count: count + 1, until: Date.now() + Math.min(pause, LONGEST_PAUSE_MS) });
  refuse(message);
}
