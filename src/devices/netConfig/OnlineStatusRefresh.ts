import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { OnlineStatus } from './netConfigTypes';

interface Owner {
  /** The set-up leaves the phone's network and the device alone just now. */
  canBeAsked(): boolean;
  query(): Promise<OnlineStatus | undefined>;
}

/** Whether a device is online, asked anew whenever its user comes back to the page. */
export class OnlineStatusRefresh {
  /** The last answer; its status is missing where nobody could tell. */
  refreshed?: { status?: OnlineStatus } = undefined;
  /** Somebody asked, and the moment for it hasn't come yet. */
  isPending = false;
  /** The page is in front. */
  isActive = true;
  private running?: Promise<void> = undefined;

  constructor(private readonly owner: Owner) {
    makeAutoObservable<OnlineStatusRefresh, 'owner' | 'running'>(this, {
      owner: false,
      refreshed: observableRef,
      running: observableRef,
    });
  }

  get isChecking() {
    return this.isPending || this.running !== undefined;
  }

  /** Whoever learns it by another way may tell. */
  get isAwaited() {
    return this.isActive && this.isPending;
  }

  ask() {
    if (this.running) return this.running;
    this.refreshed = undefined;
    this.isPending = true;
    return this.flush();
  }

  /** Asks as soon as it is possible, if anybody wants to know. */
  flush(): Promise<void> | undefined {
    if (!this.isActive || !this.isPending || !this.owner.canBeAsked()) return undefined;
    if (this.running) return this.running;
    this.isPending = false;
    const running = this.owner.query().then((status) => {
      if (running !== this.running) return;
      runInAction(() => {
        this.running = undefined;
        if (this.isActive) this.refreshed = { status };
      });
      this.flush();
    });
    this.running = running;
    return running;
  }

  apply(status?: OnlineStatus) {
    this.refreshed = { status };
    this.isPending = false;
  }

  /** What is still under way doesn't count any more, nor does the last answer unless it is kept. */
  drop(keepsAnswer = false) {
    this.running = undefined;
    if (!keepsAnswer) this.refreshed = undefined;
  }

  setActive(isActive: boolean) {
    this.isActive = isActive;
    this.flush();
  }
}
