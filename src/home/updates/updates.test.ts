import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { navigationRef } from '../../navigation/navigationRef';
import { NetClient } from '../../net/NetClient';
import { appVersion } from '../../platform/appVersion';
import { codeUpdates } from '../../platform/codeUpdates';
import { UpdateModule } from '../../platform/UpdateModule';
import { CodePushSvc } from './CodePushSvc';
import { createUpgradeCheck } from './createUpgradeCheck';

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
const told = vi.spyOn(Toast, 'show').mockReturnValue();
vi.spyOn(Toast, 'loading').mockReturnValue();
vi.spyOn(Toast, 'endLoading').mockReturnValue();
vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());

beforeEach(() => {
  alert.mockClear();
  navigate.mockClear();
  told.mockClear();
});

test.each([
  ['none', { upgradeFlag: 0 }, []],
  ['none, as a text', { upgradeFlag: '0' }, []],
  ['nothing said', undefined, []],
  ['one that may wait', { upgradeFlag: 1 }, [['升级', '取消']]],
  ['one that may wait, as a text', { upgradeFlag: '1' }, [['升级', '取消']]],
  ['one that is urged once', { upgradeFlag: 3 }, [['升级']]],
  [
    'one that has to be',
    { upgradeFlag: 2, upgradeDocId: '7' },
    Array(2).fill(['帮助文档', '升级']),
  ],
])('a newer version: %s', async (_which, data, offers) => {
  const post = vi.spyOn(NetClient, 'post').mockResolvedValue({ code: 0, data });
  const check = createUpgradeCheck();
  for (const _comingHome of [1, 2]) (await check())?.();
  post.mockRestore();
  const buttons = alert.mock.calls.map(([, , given = []]) => given.map(({ text }) => text));
  expect(buttons).toEqual(offers);
});

test('a newer version without an address is looked for on the page that tells where to have it', async () => {
  const data = { upgradeFlag: 1, downloadUrl: '' };
  const post = vi.spyOn(NetClient, 'post').mockResolvedValue({ code: 0, data });
  const accepts = vi.spyOn(UpdateModule, 'accepts').mockReturnValue(false);
  (await createUpgradeCheck()())?.();
  alert.mock.lastCall?.[2]?.[0].onPress?.();
  const url = expect.stringMatching(/upgrade$/);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('WebScreen', { url });
  for (const spy of [post, accepts]) spy.mockRestore();
});

test('a package leads to its page; without one only who asked for it is told', async () => {
  const packageInfo = { label: 'abc' };
  const check = vi.spyOn(codeUpdates, 'check').mockResolvedValue(undefined);
  await CodePushSvc.upgrade(false);
  expect(told).not.toHaveBeenCalled();
  await CodePushSvc.upgrade();
  expect(told).toHaveBeenCalledExactlyOnceWith('暂无新的版本');
  check.mockResolvedValue(packageInfo);
  await CodePushSvc.checkForUpdate({ matchVer: 'another' });
  expect(navigate).not.toHaveBeenCalled();
  await CodePushSvc.checkForUpdate({ matchVer: appVersion });
  const params = expect.objectContaining({ packageInfo });
  expect(navigate).toHaveBeenCalledExactlyOnceWith('IncrementalUpgradeScreen', params);
  check.mockRejectedValue(new Error('offline'));
  await CodePushSvc.upgrade(false);
  expect(alert).toHaveBeenCalledExactlyOnceWith('offline');
});
