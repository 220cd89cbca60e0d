import { isRefusal } from '../../net/isRefusal';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { captureSession } from './captureSession';

type Load = () => Promise<unknown>;

interface Missing {
  /** Whether its user and shop are still at work. */
  isSameSession: () => boolean;
  pauseMs: number;
  /** Before that moment it isn't asked for. */
  from: number;
}

const SHORTEST_PAUSE_MS = 5000;
const LONGEST_PAUSE_MS = 120_000;

/** What couldn't be loaded. */
const missing = new Map<Load, Missing>();
let isLoading = false;
let isWanted = false;

/** The load, which may reject again, is repeated when the network returns or a screen opens. */
export function againLater(load: Load, isSameSession = captureSession(), pauseMs = 0) {
  if (isSameSession()) missing.set(load, { isSameSession, pauseMs, from: Date.now() + pauseMs });
}

/** Where nobody answered, the next page may have more luck; a refusal or a fault of the server lasts longer. */
const wasAnswered = (error: unknown) =>
  isRefusal(error) ||
  (error as Partial<KZError>).type === NetErrorType.HttpError ||
  error instanceof TypeError;

/**
 * Loads what the screens can do without for a while, now or later. What the server refuses is asked for again after
 * a pause, each time a longer one up to two minutes: it may only have been busy, but isn't asked with every screen.
 */
export async function loadInBackground(load: Load, formerPauseMs = 0) {
  const isSameSession = captureSession();
  try {
    await load();
  } catch (error) {
    kzlog(`后台加载失败:${(error as Error).message}`);
    const pauseMs = Math.min(Math.max(SHORTEST_PAUSE_MS, 2 * formerPauseMs), LONGEST_PAUSE_MS);
    againLater(load, isSameSession, wasAnswered(error) ? pauseMs : 0);
  }
}

/** Called when the network has returned, and when a screen opens that may lack something. */
export async function loadAgain() {
  isWanted = true;
  if (isLoading) return;
  isLoading = true;
  // The network may have returned while some of them still waited in vain.
  while (isWanted) {
    isWanted = false;
    const due = [...missing].filter(([, { from }]) => from <= Date.now());
    for (const [load] of due) missing.delete(load);
    const wanted = due.filter(([, { isSameSession }]) => isSameSession());
    await Promise.all(wanted.map(([load, { pauseMs }]) => loadInBackground(load, pauseMs)));
  }
  isLoading = false;
}
