import { findAnswer } from '../../net/findAnswer';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import { t } from '../texts/i18n';
import { SaveKey } from './SaveKey';

/**
 * What a saved record does once, such as its cancellation. Asked for again after a lost answer, from
 * wherever, it is the same; after another step of the record it is meant anew.
 */
export async function saveStep<Reply>(
  record: string,
  step: string,
  send: (hashKey: string) => Promise<Reply>,
  onChanged?: () => void,
) {
  let sent = '';
  const note = (hashKey: string) => {
    sent = hashKey;
    return send(hashKey);
  };
  try {
    return await new SaveKey(record, onChanged).save(note, { step });
  } catch (error) {
    // Behind the message its page may offer the way back by now: nobody should try that to find out.
    const answer = isUnclear(error as KZError)
      ? await findAnswer({ hashKey: sent }).catch(() => undefined)
      : undefined;
    if (answer) onChanged?.();
    if (answer && !answer.data.isEnded) (error as Error).message = t('savedBefore');
    throw error;
  }
}
