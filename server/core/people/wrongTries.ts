import { askingAddress } from './askedFrom';
import { refuse } from './session';

const FREE_TRIES = 5;
const FIRST_PAUSE_MS = 30_000;
const LONGEST_PAUSE_MS = 15 * 60_000;

/** Anybody can invent accounts. */
const MOST_KEPT = 10_000;

const failed = new Map<string, { count: number; until: number }>();
const proven = new Set<string>();

const here = (account: string) => `${account} ${askingAddress()}`;

/** Somebody has shown there, since the start, that the account is his. */
export const isProvenHere = (account: string) => proven.has(here(account));

/**
 * Refuses a wrong answer, and after several of them any answer for a while, which gets longer. Where the
 * account was proven it counts apart: others who guess don't keep its owner out.
 */
export function countTries(name: string, isRight: () => boolean, message: string) {
  const account = isProvenHere(name) ? here(name) : name;
  const { count, until } = failed.get(account) ?? { count: 0, until: 0 };
  const left = Math.ceil((until - Date.now()) / 1000);
  if (left > 0) refuse(`错误次数过多，请${left}秒后再试`);
  if (isRight()) {
    failed.delete(account);
    proven.add(here(name));
    return;
  }
  const pause = count + 1 < FREE_TRIES ? 0 : FIRST_PAUSE_MS * 2 ** (count + 1 - FREE_TRIES);
  if (failed.size >= MOST_KEPT) failed.delete(failed.keys().next().value as string);
  failed.set(account, { count: count + 1, until: Date.now() + Math.min(pause, LONGEST_PAUSE_MS) });
  refuse(message);
}
