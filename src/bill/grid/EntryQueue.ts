/**
 * Entries that still wait for a price or for the user's answer. Whoever puts goods on the bill waits
 * for them first, and stops when the last one was refused: the field shows the former number by then.
 */
export class EntryQueue {
  private last?: Promise<unknown>;

  add<Result>(entry: Promise<Result>): Promise<Result> {
    const former = this.last?.catch(() => undefined);
    this.last = Promise.all([former, entry]);
    this.last.catch(() => undefined);
    return entry;
  }

  async settle() {
    const { last } = this;
    this.last = undefined;
    await last;
  }
}
