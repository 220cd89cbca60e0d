/*
 * Holds the current user and session id as observable state and hands both to NetClient. Saving
 * changes the memory first and then queues the write, which splits the record: the session id goes
 * to the secret store, the rest to AppStorage. At a start, initialSetup reads both parts and joins
 * them. Ending a session clears the user in memory but leaves the stored copy, while clearCache
 * removes that too.
 */
import { makeAutoObservable } from 'mobx';
import { AppStorage } from '../core/AppStorage';
import { leaveShopClock } from '../core/numbers/DateUtl';
import { isBossRecord } from '../core/rights/isBossRecord';
import { stores } from '../core/stores';
import {
  advanceDuoHydrationCommonOwner,
  assertDuoAuthHydrationCurrent,
  type DuoHydrationToken,
  readDuoOwnedAuthCache,
} from '../duo/DuoAuthHydration';
import { secretStore } from '../platform/secretStore';
import type { LoginRecord } from './LoginRecord';
import { NetClient } from './NetClient';

declare module '../core/stores' {
  interface Stores {
    userStore: UserStore;
  }
}

type KeptRecord = Omit<LoginRecord, 'sessionId'>;

const USER_KEY = 'USERINFO';
const SESSION_KEY = 'sessionId';

/** Whoever reads the device's storage must not get a session with it. */
async function keep(record: LoginRecord | null) {
  if (!record) {
    await Promise.all([AppStorage.remove({ key: USER_KEY }), secretStore.remove(SESSION_KEY)]);
    return;
  }
  const { sessionId, ...data } = record;
  await Promise.all([
    AppStorage.save({ key: USER_KEY, data }),
    secretStore.set(SESSION_KEY, sessionId),
  ]);
}

export class UserStore {
  user: LoginRecord | null = null;
  sessionId = '';
  /**
   * Tail of the queue of writes; each new write is chained to it.
   */
  private lastKeep: Promise<void> = Promise.resolve();

  constructor() {
    // A private field has to be named in the type argument before it can be excluded from
    // observation.
    makeAutoObservable<UserStore, 'lastKeep'>(this, { lastKeep: false });
  }

  /** Restores the user of the last start; rejects when there is none. */
  async initialSetup(owner: DuoHydrationToken | null = null) {
    const key = USER_KEY;
    const data = await readDuoOwnedAuthCache<KeptRecord>(AppStorage, { key });
    const sessionId = await secretStore.get(SESSION_KEY);
    // Stands after the awaited reads and before the first change, so a throw here leaves the
    // present user as it was.
    assertDuoAuthHydrationCurrent(owner, stores);
    // A stored record without its session id counts as no user at all.
    if (!sessionId) throw new Error('No session is kept');
    this.become({ ...data, sessionId });
    if (owner) advanceDuoHydrationCommonOwner(owner, stores, stores.commonStore.unitId);
  }

  /** The user holds at once; the promise is for who must know that a restart finds it. */
  saveUser(record: LoginRecord | null) {
    this.become(record);
    // Writes run in the order of the calls: a login followed at once by a logout ends with an
    // empty storage. The catch lets a write run even if the one before failed, while the caller
    // still hears of a failure of his own.
    this.lastKeep = this.lastKeep.catch(() => undefined).then(() => keep(record));
    return this.lastKeep;
  }

  clearCache() {
    return this.saveUser(null);
  }

  isBoss() {
    return isBossRecord(this.user ?? {});
  }

  endSession() {
    leaveShopClock();
    this.user = null;
    this.sessionId = '';
    NetClient.setRequestConfig({ userInfo: undefined });
  }

  private become(record: LoginRecord | null) {
    // Leaves the shop clock only when the user goes, not when one record replaces another.
    if (!record) leaveShopClock();
    this.user = record;
    this.sessionId = record?.sessionId ?? '';
    NetClient.setCommonParams({ sessionId: this.sessionId });
    NetClient.setRequestConfig({ userInfo: record ?? undefined });
  }
}
