// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { sentCode } from '../../server/core/people/smsCodes';
import { LANGUAGES } from '../../server/core/texts/say';
import { demoLogins } from '../../server/demo/seed';
import { AppAlert } from '../components/popup/AppAlert';
import { AppStorage } from '../core/AppStorage';
import { Base64 } from '../core/Base64';
import { CommonStore } from '../core/CommonStore';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { AppLogger, setupLogger } from '../core/usage/AppLogger';
import { navigationRef } from '../navigation/navigationRef';
import { KZError } from '../net/KZError';
import { NetClient } from '../net/NetClient';
import { NetErrorType } from '../net/NetErrorType';
import { startTestServer } from '../net/testServer';
import { UserStore } from '../net/UserStore';
import { crashReport } from '../platform/crashReport';
import { secretStore } from '../platform/secretStore';

setupLogger();
stores.commonStore = new CommonStore();
stores.userStore = new UserStore();
// The biometric store looks for the current user when its code loads.
const { LoginStore } = await import('./LoginStore');
const { LoginFlow } = await import('./LoginFlow');
const { faceIDStoreInstance: faceIDStore } = await import('./biometric/FaceIDStore');

const [boss, manager] = demoLogins;

beforeAll(startTestServer);
beforeEach(() => runInAction(() => stores.userStore.endSession()));

function openLogin(type?: 'sms' | 'pwd' | 'faceID', account = boss.account) {
  const store = new LoginStore(type);
  store.setAccount(account);
  store.toggleAgreement();
  return store;
}

test.each([
  ['138 0000 0001', true, '13800000001'],
  ['138-0000-0001', true, '13800000001'],
  ['07700 900777', true, '07700900777'],
  ['+1 212 555 0123', true, '+12125550123'],
  ['1380000000', false, '1380000000'],
  ['23800000001', false, '23800000001'],
  [' shop 7 ', false, 'shop 7'],
])('the account %j', (account, isPhone, loginName) => {
  const store = openLogin('sms', account);
  expect(store).toMatchObject({ enableSendVerifyCode: isPhone, loginName, enableLogin: false });
  store.setVerifyCode('1');
  expect(store.enableLogin).toBe(isPhone);
});

test('nothing is sent before the agreements are accepted', async () => {
  const store = new LoginStore('pwd');
  for (const step of [store.login(), store.sendVerifyCode()]) {
    await expect(step).rejects.toThrow('请先阅读并同意');
  }
});

async function logIn({ account, password }: typeof boss) {
  const store = openLogin('pwd', account);
  store.setPassword(password);
  await store.login();
}

test('the kept password belongs to one account and lies nowhere in the clear', async () => {
  await expect(openLogin('faceID').login()).rejects.toThrow('nofaceIDNeed');

  await logIn(boss);
  await faceIDStore.handleSaveFaceInfo(true, Base64.encode(boss.password), true);
  await logIn(manager);
  await faceIDStore.getStorageFaceInfo();
  expect(faceIDStore).toMatchObject({ isAppOpen: false, isHasGrid: false, need: '' });
  await faceIDStore.handleSaveFaceInfo(false, undefined, true);

  runInAction(() => stores.userStore.endSession());
  await faceIDStore.getStorageFaceInfo(boss.account);
  expect(faceIDStore).toMatchObject({ isAppOpen: true, isHasGrid: true });
  await openLogin('faceID').login();
  expect(stores.userStore.user?.loginName).toBe(boss.account);

  await faceIDStore.handleSaveFaceInfo(false);
  await faceIDStore.getStorageFaceInfo();
  expect(faceIDStore).toMatchObject({ isAppOpen: false, isHasNeed: false, isHasGrid: true });
  const kept = await AppStorage.load<object>({ key: StorageKeys.FACEID_INFO });
  expect(Object.keys(kept).sort()).toEqual([boss.account, manager.account, 'defaultFaceType']);
  expect(JSON.stringify(kept)).not.toContain(Base64.encode(boss.password));
});

test('a password that was changed elsewhere is the one for faces, too, once somebody has typed it', async () => {
  await logIn(boss);
  await faceIDStore.handleSaveFaceInfo(true, Base64.encode('former1'), true);
  await faceIDStore.getStorageFaceInfo();
  await expect(openLogin('faceID').login()).rejects.toThrow('账号或密码错误');
  await logIn(boss);
  await faceIDStore.getStorageFaceInfo(boss.account);
  await openLogin('faceID').login();
  expect(stores.userStore.user?.loginName).toBe(boss.account);
  await faceIDStore.handleSaveFaceInfo(false);
});

test('who logged in with his face isn’t kept out by a password that the device can’t read any more', async () => {
  await logIn(boss);
  await faceIDStore.handleSaveFaceInfo(true, Base64.encode(boss.password), true);
  vi.spyOn(secretStore, 'get').mockRejectedValueOnce(new Error('Could not decrypt the value'));
  await logIn(boss);
  await openLogin('faceID').login();
  expect(stores.userStore.user?.loginName).toBe(boss.account);
  await faceIDStore.handleSaveFaceInfo(false);
});

test('an earlier version’s password moves out of the plain storage', async () => {
  const need = Base64.encode(boss.password);
  const old = { [boss.account]: { isAppOpen: true, isHasNeed: true, need } };
  await AppStorage.save({ key: StorageKeys.FACEID_INFO, data: old });
  await logIn(boss);
  await faceIDStore.getStorageFaceInfo();
  expect(faceIDStore.need).toBe(need);
  await faceIDStore.handleSaveFaceInfo(true);
  expect(JSON.stringify(await AppStorage.load({ key: StorageKeys.FACEID_INFO }))).not.toContain(
    need,
  );
  await faceIDStore.getStorageFaceInfo();
  expect(faceIDStore.need).toBe(need);
});

test('a crash report tells what was done, but no secret', async () => {
  const log = vi.spyOn(AppLogger, 'log');
  await logIn(boss);
  const store = openLogin('pwd');
  store.setPassword('wr0ng-secret');
  await expect(store.login()).rejects.toThrow('账号或密码错误');
  const told = JSON.stringify([crashReport.reports, log.mock.calls]);
  expect(crashReport.reports.at(-1)?.breadcrumbs.length).toBeGreaterThan(0);
  expect(told).toContain('账号或密码错误');
  for (const secret of ['wr0ng-secret', boss.password, stores.userStore.sessionId]) {
    expect(secret.length).toBeGreaterThan(5);
    expect(told).not.toContain(secret);
  }
});

test('a code from a message counts once: who is in tries the rest again without another', async () => {
  const store = openLogin('sms');
  await store.sendVerifyCode();
  store.setVerifyCode(String(sentCode(boss.account)));
  stores.startSync = vi
    .fn()
    .mockRejectedValueOnce(new Error('网络连接错误'))
    .mockResolvedValue(undefined);
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue(undefined);
  const say = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const login = vi.spyOn(store, 'login');
  await new LoginFlow(store, { navigate: vi.fn() } as never, '').logIn();
  expect([say.mock.lastCall?.[1], navigate.mock.calls]).toEqual(['网络连接错误', []]);
  await say.mock.lastCall?.[2]?.at(-1)?.onPress?.();
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledOnce());
  expect(login).toHaveBeenCalledOnce();
});

test('a code stays while only the line is gone, and makes room for the next one', async () => {
  const store = openLogin('sms');
  await store.sendVerifyCode();
  const code = String(sentCode(boss.account));
  store.setVerifyCode(code);
  const say = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const offline = new KZError(NetErrorType.NotInternet, '网络未连接');
  vi.spyOn(NetClient, 'post').mockRejectedValueOnce(offline);
  await new LoginFlow(store, { navigate: vi.fn() } as never, '').logIn();
  expect([say.mock.lastCall?.[1], store.verifyCode]).toEqual(['网络未连接', code]);
  await say.mock.lastCall?.[2]?.at(-1)?.onPress?.();
  await vi.waitFor(() => expect(stores.userStore.user?.loginName).toBe(boss.account));
  store.setVerifyCode('123');
  await store.sendVerifyCode();
  expect(store.verifyCode).toBe('');
});

test.each(LANGUAGES)('in %s a number without an account gets help', async (language) => {
  NetClient.setCommonParams({ language });
  onTestFinished(() => NetClient.setCommonParams({ language: 'zh-cn' }));
  const mobile = '13700000009';
  const store = openLogin('sms', mobile);
  await store.sendVerifyCode();
  store.setVerifyCode(String(sentCode(mobile)));
  const say = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await new LoginFlow(store, { navigate: vi.fn() } as never, '').logIn();
  expect(say.mock.lastCall?.[2]?.map(({ text }) => text)).toContain(t('viewAppIntroduction'));
  expect(say.mock.lastCall?.[1]).toContain(t('whoLetsOneIn'));
});
