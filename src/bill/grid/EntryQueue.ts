import { makeObservable, observable, runInAction } from 'mobx';

/** Nobody reads a refusal and presses a button in less time. */
const READING_MS = 1000;

/**
 * Entries that still wait for a price or for the user's answer. Whoever puts goods on the bill waits
 * for them first, and stops when the last one was refused just now: leaving the field for the button
 * may have brought the refusal about, and the field shows the former number by then.
 */
export class EntryQueue {
  private last?: Promise<unknown>;
  private refusedAt = 0;
  private waitingNum = 0;

  constructor() {
    makeObservable<EntryQueue, 'waitingNum'>(this, { waitingNum: observable });
  }

  /** Something is entered that isn't taken over yet. */
  get isWaiting() {
    return this.waitingNum > 0;
  }

  add<Result>(entry: Promise<Result>): Promise<Result> {
    const former = this.last?.catch(() => undefined);
    this.count(1);
    entry
      .catch(() => {
        this.refusedAt = performance.now();
      })
      .then(() => this.count(-1));
    this.last = Promise.all([former, entry]);
    this.last.catch(() => undefined);
    return entry;
  }

  private count(change: number) {
    runInAction(() => {
      this.waitingNum += change;
    });
  }

  async settle() {
    const { last } = this;
    this.last = undefined;
    try {
      await last;
    } catch (error) {
      if (performance.now() - this.refusedAt < READING_MS) throw error;
    }
  }
}
