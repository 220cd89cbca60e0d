import { showError } from '../../../components/popup/showError';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { isRefusal } from '../../../net/isRefusal';

type Load = () => Promise<unknown>;

/** Reads what a sale's prices depend on, all at once, and each until it is there. */
export class OfferReading {
  private readonly missing = new Set<Load>();
  /** What was asked for last has come, or won't for now. */
  settled: Promise<unknown> = Promise.resolve();

  constructor(private readonly isWanted: () => boolean) {}

  begin(loads: readonly Load[]) {
    this.missing.clear();
    for (const load of loads) this.missing.add(load);
    return this.readMissing();
  }

  /** Gives what is missing another chance, and tells whether all is there. */
  async isComplete() {
    await this.settled;
    if (this.missing.size) await this.readMissing();
    return !this.missing.size;
  }

  private readMissing() {
    this.settled = Promise.all(
      Array.from(this.missing, (load) => loadInBackground(() => this.read(load))),
    );
    return this.settled;
  }

  private async read(load: Load) {
    const isMissing = () => this.isWanted() && this.missing.has(load);
    if (!isMissing()) return;
    try {
      await load().catch((error) => {
        if (isRefusal(error) || !isMissing()) throw error;
        return load();
      });
    } catch (error) {
      if (!isMissing()) return;
      if (!isRefusal(error)) throw error;
      showError(error);
    }
    this.missing.delete(load);
  }
}
