import { askingAddress } from './askedFrom';
import { refuse } from './session';

const FREE_TRIES = 5;
const FIRST_PAUSE_MS = 30_000;
const LONGEST_PAUSE_MS = 15 * 60_000;

/** Of all addresses where nobody has proven the account. */
const MOST_AN_HOUR = 50;
const HOUR_MS = 60 * 60_000;

/** Anybody can invent accounts. */
const MOST_KEPT = 10_000;

const failed = new Map<string, { count: number; until: number }>();
const failedElsewhere = new Map<string, number[]>();
const proven = new Set<string>();

/** The oldest makes room. */
function keep<T>(kept: Map<string, T>, name: string, value: T) {
  if (kept.size >= MOST_KEPT) kept.delete(kept.keys().next().value as string);
  kept.set(name, value);
}

function refuseUntil(time: number) {
  const left = Math.ceil((time - Date.now()) / 1000);
  if (left > 0) refuse(`错误次数过多，请${left}秒后再试`);
}

/** Refuses a wrong answer, and after several of them any answer for a while, which gets longer. */
export function countTries(name: string, isRight: () => boolean, message: string) {
  const { count, until } = failed.get(name) ?? { count: 0, until: 0 };
  refuseUntil(until);
  if (isRight()) {
    failed.delete(name);
    return;
  }
  const pause = count + 1 < FREE_TRIES ? 0 : FIRST_PAUSE_MS * 2 ** (count + 1 - FREE_TRIES);
  keep(failed, name, {
    count: count + 1,
    until: Date.now() + Math.min(pause, LONGEST_PAUSE_MS),
  });
  refuse(message);
}

const fromHere = (name: string) => `${name} ${askingAddress()}`;

/** Whoever has this account has been where the request comes from. */
export const isProvenHere = (account: string) => proven.has(fromHere(account));

/**
 * The same for what anybody can try without a login. Each address counts apart, so that nobody who guesses
 * keeps the owner out; only many addresses together do, and not where the owner has been before.
 */
export function countStrangersTries(
  name: string,
  isRight: () => boolean,
  message: string,
  account = name,
) {
  const isProven = isProvenHere(account);
  const failures = isProven ? [] : (failedElsewhere.get(name) ?? []);
  const lately = failures.filter((time) => time + HOUR_MS > Date.now());
  if (lately.length >= MOST_AN_HOUR) refuseUntil(lately[0] + HOUR_MS);
  const isRightHere = () => {
    if (isRight()) {
      proven.add(fromHere(account));
      return true;
    }
    if (!isProven) keep(failedElsewhere, name, [...lately, Date.now()]);
    return false;
  };
  countTries(fromHere(name), isRightHere, message);
}
