import { isRefusal } from '../../net/isRefusal';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { captureSession } from './captureSession';

type Load = () => Promise<unknown>;

interface Missing {
  /** Whether its user and shop are still at work. */
  isSameSession: () => boolean;
  /** Before that moment no screen asks for it. */
  from: number;
}

const SHORTEST_PAUSE_MS = 5000;
const LONGEST_PAUSE_MS = 120_000;
/** Hundreds may gather in a day. Asked for at once, they would keep the next sale waiting behind them. */
const MOST_AT_ONCE = 30;

/** What couldn't be loaded. */
const missing = new Map<Load, Missing>();
/** How long each has waited last. */
const pauses = new WeakMap<Load, number>();
const pauseOf = (load: Load) => pauses.get(load) ?? 0;
let isLoading = false;
/** What is due by then is wanted. */
let wantedBy = 0;

/** Where nobody answered, the next page may have more luck; a refusal or a fault of the server lasts longer. */
const wasAnswered = (error: unknown) =>
  isRefusal(error) ||
  (error as Partial<KZError> | undefined)?.type === NetErrorType.HttpError ||
  error instanceof TypeError;

/**
 * Repeats the load, which may reject again, when the network returns or a screen opens. What the server refuses
 * is asked for after a pause, each time a longer one up to two minutes: it may only have been busy, but isn't
 * asked with every screen. For who does something about the `error` himself; others take `loadInBackground`.
 */
export function againLater(load: Load, error?: unknown, isSameSession = captureSession()) {
  if (!isSameSession() || missing.get(load)?.isSameSession()) return;
  const longer = Math.max(SHORTEST_PAUSE_MS, 2 * pauseOf(load));
  const pauseMs = wasAnswered(error) ? Math.min(longer, LONGEST_PAUSE_MS) : 0;
  pauses.set(load, pauseMs);
  missing.set(load, { isSameSession, from: Date.now() + pauseMs });
}

/** Loads what the screens can do without for a while, now or later. */
export async function loadInBackground(load: Load) {
  const isSameSession = captureSession();
  try {
    await load();
    // It may have failed all the same, and said so itself.
    if (!missing.has(load)) pauses.delete(load);
  } catch (error) {
    kzlog(`后台加载失败:${(error as Error).message}`);
    againLater(load, error, isSameSession);
  }
}

async function ask(loads: Load[]) {
  const wanted = loads.filter((load) => missing.get(load)?.isSameSession());
  for (const load of loads) missing.delete(load);
  await Promise.all(wanted.map(loadInBackground));
}

/** Where none of some comes, the others wouldn't either: they wait, and are the first next time. */
async function askInTurn(loads: Load[]) {
  const some = loads.slice(0, MOST_AT_ONCE);
  const others = loads.slice(MOST_AT_ONCE);
  await ask(some);
  if (!others.length) return;
  if (some.some((load) => !missing.has(load))) {
    await askInTurn(others);
    return;
  }
  for (const load of others) {
    const one = missing.get(load);
    if (one && pauseOf(load)) one.from = Date.now() + LONGEST_PAUSE_MS;
  }
}

async function loadMissing(by: number) {
  wantedBy = Math.max(wantedBy, by);
  if (isLoading) return;
  isLoading = true;
  // The network may have returned while some of them still waited in vain.
  while (wantedBy) {
    const due = [...missing].filter(([, { from }]) => from <= wantedBy).map(([load]) => load);
    wantedBy = 0;
    // What is refused for good, and by now waits longest, keeps nothing back.
    const refused = due.filter(pauseOf).sort((one, other) => pauseOf(one) - pauseOf(other));
    const lost = due.filter((load) => !pauseOf(load));
    await Promise.all([askInTurn(lost), askInTurn(refused)]);
  }
  isLoading = false;
}

/** Called when a screen opens that may lack something. */
export const loadDue = () => loadMissing(Date.now());

/** Called when the server can be reached again: no pause counts any more. */
export const loadAgain = () => loadMissing(Number.POSITIVE_INFINITY);
