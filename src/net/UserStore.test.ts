/*
 * Plays login, restart and logout against a test server, then tries the store against the device's
 * storage. A restart is imitated by resetting the module registry and importing again: the new
 * instances share no memory with the old ones and know only what was stored. Statically imported
 * functions still belong to the old instances, so both generations live side by side in a test.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { demoLogins } from '../../server/demo/seed';
import type { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { setupLogger } from '../core/usage/AppLogger';
import { fetchBusinessServerURL } from '../login/businessServer';
import { PasswordSvc } from '../login/PasswordSvc';
import { fetchUnitID, loginWithPwd, userLogout } from '../login/sessionSvc';
import type { LoginRecord } from './LoginRecord';
import { sdnSvc } from './sdnSvc';
import { connectTestServer, startTestServer } from './testServer';
import { UserStore } from './UserStore';

beforeAll(() => {
  setupLogger();
  startTestServer();
  stores.commonStore = { setIsSaas: () => undefined } as unknown as CommonStore;
  stores.userStore = new UserStore();
});

test('a login holds over a restart until it is ended', async () => {
  const [{ account, password }] = demoLogins;
  const { urls } = await fetchBusinessServerURL(account);
  sdnSvc.setLinesByCode(urls, 'base');
  const unitId = await fetchUnitID(account);
  await expect(loginWithPwd(account, 'wrong', unitId)).rejects.toMatchObject({ errorCode: -1 });
  const { data } = await loginWithPwd(account, password, unitId);
  // Awaited because the restart below reads the storage, which must hold the record by then.
  await stores.userStore.saveUser(data);

  vi.resetModules();
  const restarted = await import('./NetClient');
  // The fresh NetClient knows nothing of the connection made in the setup.
  connectTestServer(restarted.NetClient);
  const userStore = new (await import('./UserStore')).UserStore();
  await userStore.initialSetup();
  // Imported after the reset, so that it works with the same fresh modules as the new store.
  const { checkSession } = await import('../login/sessionSvc');
  expect(await checkSession()).toEqual(userStore.user);

  await userLogout();
  await expect(checkSession()).rejects.toBeUndefined();
  // A second logout must go through although the session has already ended.
  await userLogout();
  await expect(PasswordSvc.change(password, 'anything')).rejects.toThrow('会话已失效');
});

test('the user outlives a restart, and the session id does not lie in the clear', async () => {
  const record = {
    userId: 7,
    sessionId: 's3cret',
    roleCodes: 'gmx,gm',
    extProps: { commonIndustry: 1 },
  } as LoginRecord;
  const store = new UserStore();
  await store.saveUser(record);
  expect(store.isBoss()).toBe(true);

  vi.resetModules();
  const { AppStorage } = await import('../core/AppStorage');
  expect(JSON.stringify(await AppStorage.load({ key: 'USERINFO' }))).not.toContain('s3cret');
  const restarted = new (await import('./UserStore')).UserStore();
  await restarted.initialSetup();
  // The record and the separately kept session id are joined again without loss.
  expect(restarted.user).toEqual(record);
  expect(restarted.sessionId).toBe('s3cret');

  restarted.endSession();
  expect([restarted.user, restarted.sessionId, restarted.isBoss()]).toEqual([null, '', false]);
  // Succeeds because endSession empties the memory only and leaves the stored copy.
  await restarted.initialSetup();
  // 'gmx' alone must not pass for 'gm', although it begins with the same letters.
  for (const roleCodes of ['gmx', undefined]) {
    // Not awaited: the user changes at once, and the clearCache below queues behind these writes,
    // so its removal comes last.
    restarted.saveUser({ ...record, roleCodes });
    expect(restarted.isBoss()).toBe(false);
  }
  await restarted.clearCache();
  await expect(restarted.initialSetup()).rejects.toThrow('NotFoundError');
});
