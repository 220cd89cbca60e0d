import type { KZError } from '../net/KZError';
import { stores } from './stores';

/** Another form was saved under the same key; `data` holds the answer that got lost. */
export const ALREADY_SAVED = -5002;

let lastTime = 0;

/**
 * No two saves get the same one, however quickly they follow each other. Tills that share a login save
 * within one millisecond, too: what lies below that is left to chance.
 */
function nextTime() {
  lastTime = Math.max(Date.now(), lastTime + 1);
  return lastTime + Math.random().toFixed(6).slice(1);
}

/**
 * Names a save to the server, which does the same key only once. The key stays until the save has
 * succeeded, also while the form changes: after a lost answer the record may be there already, and
 * there must not be a second one.
 */
export class SaveKey {
  private key = '';
  private hasArrived = false;
  private savedId?: number;

  get current() {
    this.key ||= ['Quillo', stores.userStore.user?.deviceNo, nextTime()].join(' ');
    return this.key;
  }

  /** After the save was accepted: the next one is another. */
  done() {
    this.key = '';
    this.hasArrived = false;
    this.savedId = undefined;
  }

  /**
   * Sends a record's form. If an earlier form of it has arrived without an answer, what was changed
   * since goes over that record: `send` gets its id for the form.
   */
  async save<Reply>(send: (hashKey: string, savedId?: number) => Promise<Reply>): Promise<Reply> {
    try {
      const reply = await send(this.current, this.savedId);
      this.done();
      return reply;
    } catch (error) {
      const { errorCode, extErrorInfo } = error as KZError;
      if (errorCode !== ALREADY_SAVED) throw error;
      if (this.hasArrived) {
        // It has no record to go over: the user reads that it was done, and may mean the next one.
        this.done();
        throw error;
      }
      this.hasArrived = true;
      this.savedId = extErrorInfo?.data.val;
      return this.save(send);
    }
  }
}
