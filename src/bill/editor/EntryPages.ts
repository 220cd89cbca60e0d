import { action, computed, makeObservable, observable } from 'mobx';

/** What opens a page again as it stands, after the application has ended. */
export interface PageDraft {
  name: string;
  params: object;
  /** The line of the bill that is edited there. */
  line?: { key: string; isGift: boolean };
}

/** A page on which something is entered for a bill. */
export interface EntryPage {
  /** Whether something is entered that would be lost with the page. */
  hasEntries(): boolean;
  /** Whether there is anything for the bill, also what the page has only proposed. */
  hasGoods(): boolean;
  /** Puts it on the bill, or rejects with what keeps it from there. */
  commit(): Promise<unknown>;
  /** Closes the page without a question. */
  close(): void;
  draft(): PageDraft | undefined;
}

/** The pages beside a bill, or over it, on which something is entered for it. They end with the bill. */
export class EntryPages {
  /** Takes what is scanned while one of them is in front: the bill itself hears no scanner then. */
  readCode?: (code: string) => unknown;
  private readonly pages = observable.set<EntryPage>([], { deep: false });

  constructor() {
    makeObservable(this, { hasEntries: computed, hasGoods: computed, join: action, leave: action });
  }

  get hasEntries() {
    return [...this.pages].some((page) => page.hasEntries());
  }

  get hasGoods() {
    return [...this.pages].some((page) => page.hasGoods());
  }

  get drafts(): PageDraft[] {
    return [...this.pages].flatMap((page) => (page.hasEntries() && page.draft()) || []);
  }

  join(page: EntryPage) {
    this.pages.add(page);
  }

  leave(page: EntryPage) {
    this.pages.delete(page);
  }

  /** Puts what is entered on the bill. What can't be put there stays on its page, and the error says why. */
  async take() {
    for (const page of [...this.pages].filter((one) => one.hasGoods())) {
      await page.commit();
      page.close();
    }
  }

  /** The bill has ended: what is still entered mustn't reach the next one. */
  end() {
    for (const page of this.pages) page.close();
  }
}
