import { findAnswer } from '../../net/findAnswer';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import { fateText, SaveKey } from './SaveKey';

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
  const key = new SaveKey(record, onChanged);
  let sent = '';
  const note = (hashKey: string) => {
    sent = hashKey;
    return send(hashKey);
  };
  try {
    return await key.save(note, { step });
  } catch (error) {
    // Behind the message its page may offer the way back by now: nobody should try that to find out.
    const answer = isUnclear(error as KZError)
      ? await findAnswer({ hashKey: sent }).catch(() => undefined)
      : undefined;
    if (!answer) throw error;
    onChanged?.();
    (error as Error).message = fateText(answer.data);
    // Who reads that somebody has taken it back may take it anew.
    if (answer.data.isEnded) await key.done();
    throw error;
  }
}
