import { hasEnded } from '../../net/alreadySaved';
import { isChangedMeanwhile } from '../../net/changedMeanwhile';
import type { KZError } from '../../net/KZError';
import { t } from '../texts/i18n';
import { listed } from '../texts/punctuation';

/** From `readAnew`: the user has decided what counts, and nothing else is new to him. */
export const GO_ON = Symbol('go on');

/**
 * Does something with a record that is on the screen:
 *
 *     await asSeen(() => BillSvc.receive({ id, ver }), () => this.load());
 *
 * If somebody has changed it meanwhile, nothing is done. `readAnew` shows it as it is now, and may name
 * what is new; the error then tells the user to look before he tries again.
 */
export async function asSeen<Reply>(
  act: () => Promise<Reply>,
  readAnew: () => Promise<unknown>,
): Promise<Reply> {
  try {
    return await act();
  } catch (error) {
    // It was done the first time, and somebody has taken it back since: he hears of it, and sees it.
    const isTakenBack =
      (error as KZError).extErrorInfo?.data?.isSaved && hasEnded(error as KZError);
    if (isTakenBack) await readAnew().catch(() => undefined);
    if (!isChangedMeanwhile(error)) throw error;
    const parts = await readAnew();
    if (parts === GO_ON) return asSeen(act, readAnew);
    (error as Error).message =
      Array.isArray(parts) && parts.length
        ? t('partsChangedMeanwhile', { parts: listed(parts) })
        : t('changedMeanwhile');
    throw error;
  }
}
