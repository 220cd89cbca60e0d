/*
 * Opens a shop for the login found in the page's address: it sets up the network client and fresh
 * stores, saves the user, then configures and syncs the database, reporting its progress as text.
 */
import { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { DbSyncCore } from '../db/DbSyncCore';
import type { LoginRecord } from '../net/LoginRecord';
import { NetClient } from '../net/NetClient';
import { UserStore } from '../net/UserStore';

export const address = new URLSearchParams(globalThis.location?.search);

/** As a start does it, for the login that the address brings as "&user=" with a JSON record. */
export async function openDemoShop(onProgress: (state: string) => void) {
  // Without the parameter this parses 'null', so the function stops before it replaces any store.
  const user: LoginRecord = JSON.parse(address.get('user') ?? 'null');
  if (!user) return onProgress('没有登录');
  NetClient.setBaseUrl(globalThis.location.origin);
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.commonStore.setUnitId(user.unitId);
  await stores.userStore.saveUser(user);
  await DbSyncCore.configureDB();
  onProgress('正在同步');
  // A rejected sync becomes its message and is reported as progress, so it doesn't reject
  // `openDemoShop`; errors from the steps before it do.
  const failure = await DbSyncCore.syncData().catch((error: Error) => error.message);
  onProgress(failure ?? '已同步');
}
