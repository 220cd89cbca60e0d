import { timers } from '../../platform/timers';

const REMINDER_MS = 300_000;

/** What is more urgent comes first. */
const KINDS = ['update', 'password', 'report', 'invite', 'message', 'poster'] as const;

export type NoticeKind = (typeof KINDS)[number];

/**
 * What the home page shows by itself, such as the request of a chain or the invitation of a wholesaler.
 * Nothing opens over another page: a notice whose time comes there waits for the next moment at home.
 */
export class HomeNotices {
  private readonly waiting = new Map<NoticeKind, () => void>();
  private readonly reminders = new Map<NoticeKind, () => void>();

  /** `mayShow`: the home page is in use, nothing lies over it, and the application is in front. */
  constructor(readonly mayShow: () => boolean) {}

  /** Shows a notice as soon as may be. A newer one of its kind takes its place. */
  request(kind: NoticeKind, show: () => void) {
    // Who asked to be reminded later isn't asked before.
    if (this.reminders.has(kind)) return;
    this.waiting.set(kind, show);
    this.refresh();
  }

  /** The user has put the notice off for five minutes, which pass on a locked device too. */
  remindLater(kind: NoticeKind, show: () => void) {
    this.reminders.get(kind)?.();
    this.waiting.delete(kind);
    const stop = timers.start(REMINDER_MS, () => {
      this.reminders.delete(kind);
      this.request(kind, show);
    });
    this.reminders.set(kind, stop);
  }

  /** To be called whenever the home page may have come to the front. One notice at a time. */
  refresh() {
    const kind = KINDS.find((each) => this.waiting.has(each));
    if (!kind || !this.mayShow()) return;
    const show = this.waiting.get(kind);
    this.waiting.delete(kind);
    show?.();
  }

  /** With the page, or with the session. */
  dispose() {
    for (const stop of this.reminders.values()) stop();
    this.reminders.clear();
    this.waiting.clear();
  }
}
