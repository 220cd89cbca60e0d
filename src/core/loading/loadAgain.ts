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
/** Hundreds may gather in a day, and the next sale doesn't wait behind them. */
const AT_ONCE = 3;
/** So many refusals, one after the other, say enough for this time. */
const MOST_REFUSALS = 30;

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

/**
 * A few at a time. Where so many in a row get lost or are refused once more, the others would be too: they
 * wait, and are the first next time.
 */
async function askInTurn(lost: Load[], refused: Load[]) {
  let inVain = 0;

  async function askNext(): Promise<void> {
    const wasRefused = !lost.length;
    const load = lost.shift() ?? refused.shift();
    if (!load) return;
    const isWanted = missing.get(load)?.isSameSession();
    missing.delete(load);
    if (isWanted) await loadInBackground(load);
    // Who refuses what got lost before can be reached.
    inVain = missing.has(load) && (wasRefused || !pauseOf(load)) ? inVain + 1 : 0;
    if (inVain >= AT_ONCE) lost.length = 0;
    if (inVain >= MOST_REFUSALS) {
      for (const other of refused.splice(0)) {
        const one = missing.get(other);
        if (one) one.from = Date.now() + LONGEST_PAUSE_MS;
      }
    }
    await askNext();
  }

  await Promise.all(Array.from({ length: AT_ONCE }, askNext));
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
    await askInTurn(lost, refused);
  }
  isLoading = false;
}

/** Called when a screen opens that may lack something. */
export const loadDue = () => loadMissing(Date.now());

/** Called when the server can be reached again: no pause counts any more. */
export const loadAgain = () => loadMissing(Number.POSITIVE_INFINITY);
