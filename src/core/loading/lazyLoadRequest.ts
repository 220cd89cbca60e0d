import { askTwice } from '../../net/askTwice';
import { AppStorage } from '../AppStorage';
import { renewInBackground } from '../renewals';
import { captureSession } from './captureSession';

/**
 * Applies the answer that is kept under the key and asks for a fresh one behind it; waits for the
 * server only where none is kept. An answer that comes after a change of user or shop isn't applied.
 * Gives whether a kept answer served.
 */
export async function lazyLoadRequest<Answer>(
  fetch: () => Promise<Answer>,
  key: string,
  apply: (answer: Answer) => void,
): Promise<boolean> {
  const isSameSession = captureSession();
  const refresh = async (ask = fetch) => {
    const answer = await ask();
    if (!isSameSession()) return;
    apply(answer);
    AppStorage.save({ key, data: answer }).catch(() => undefined);
  };
  try {
    const kept = await AppStorage.load<Answer>({ key });
    if (isSameSession()) apply(kept);
  } catch {
    // Somebody's first visit needs a dozen answers: one that gets lost doesn't end it.
    await refresh(() => askTwice(fetch));
    return false;
  }
  renewInBackground(() => refresh());
  return true;
}

/** The same answer is kept for each user in each shop. */
export function sessionKey(
  name: string,
  user?: { unitId: number; shopId: number; userId: number } | null,
) {
  return `${name}${user?.unitId}${user?.shopId}${user?.userId}`;
}
