import { SaveKey } from './SaveKey';

/**
 * What a saved record does once, such as its cancellation. Asked for again after a lost answer, from
 * wherever, it is the same; after another step of the record it is meant anew.
 */
export const saveStep = <Reply>(
  record: string,
  step: string,
  send: (hashKey: string) => Promise<Reply>,
  onChanged?: () => void,
) => new SaveKey(record, onChanged).save(send, { step });
