import { isRefusal } from '../../net/isRefusal';
import { captureSession } from './captureSession';

type Load = () => Promise<unknown>;

/** What couldn't be loaded, each with a test whether its user and shop are still at work. */
const missing = new Map<Load, () => boolean>();
let isLoading = false;
let isWanted = false;

/** The load, which may reject again, is repeated when the network returns or a screen opens. */
export function againLater(load: Load, isSameSession = captureSession()) {
  if (isSameSession()) missing.set(load, isSameSession);
}

/** Loads what the screens can do without for a while, now or later. What was refused isn't asked again. */
export async function loadInBackground(load: Load) {
  const isSameSession = captureSession();
  try {
    await load();
  } catch (error) {
    kzlog(`后台加载失败:${(error as Error).message}`);
    if (!isRefusal(error)) againLater(load, isSameSession);
  }
}

/** Called when the network has returned, and when a screen opens that may lack something. */
export async function loadAgain() {
  isWanted = true;
  if (isLoading) return;
  isLoading = true;
  // The network may have returned while some of them still waited in vain.
  while (isWanted && missing.size) {
    isWanted = false;
    const loads = [...missing].filter(([, isSameSession]) => isSameSession());
    missing.clear();
    await Promise.all(loads.map(([load]) => loadInBackground(load)));
  }
  isLoading = false;
}
