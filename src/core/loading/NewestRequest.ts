import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { captureSession } from './captureSession';

/**
 * Requests for the same thing, of which only the newest counts: another one, `drop()`, and another
 * user or shop make what is still under way too late. Whatever comes too late, an error too, is
 * dropped.
 *
 *     private readonly reads = new NewestRequest();
 *
 *     load() {
 *       return this.reads.apply(NoteSvc.list(this.customerId), (notes) => {
 *         this.notes = notes;
 *       });
 *     }
 */
export class NewestRequest {
  private newest?: object = undefined;

  constructor() {
    makeObservable<NewestRequest, 'newest'>(this, { newest: observableRef, isRunning: computed });
  }

  get isRunning(): boolean {
    return this.newest !== undefined;
  }

  /**
   * Hands the answer to `write`, which meets the state as it is then: it reads there what it
   * changes, not from a copy taken before the wait.
   */
  apply<Answer>(request: Promise<Answer>, write: (answer: Answer) => void): Promise<void> {
    return this.run(async (isNewest) => {
      const answer = await request;
      if (isNewest()) runInAction(() => write(answer));
    });
  }

  /**
   * For work of several steps, which asks after each wait whether it still counts. What comes too
   * late gives nothing.
   */
  async run<Result>(
    work: (isNewest: () => boolean) => Promise<Result>,
  ): Promise<Result | undefined> {
    const isSameSession = captureSession();
    const thisRun = {};
    const isNewest = () => this.newest === thisRun && isSameSession();
    runInAction(() => {
      this.newest = thisRun;
    });
    try {
      const result = await work(isNewest);
      return isNewest() ? result : undefined;
    } catch (error) {
      if (isNewest()) throw error;
      return undefined;
    } finally {
      if (this.newest === thisRun) this.drop();
    }
  }

  drop(): void {
    runInAction(() => {
      this.newest = undefined;
    });
  }
}
