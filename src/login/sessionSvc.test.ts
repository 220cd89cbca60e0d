import { beforeEach, expect, test, vi } from 'vitest';
import type { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { DUO_STALE_SESSION_RESULT } from '../duo/DuoSessionOwner';
import { KZError } from '../net/KZError';
import type { LoginRecord } from '../net/LoginRecord';
import { NetErrorType } from '../net/NetErrorType';
import { crashReport } from '../platform/crashReport';
import { authApi } from './authApi';
import { formatBusinessServerUrls, resolveBusinessServerURL } from './businessServer';
import { checkSession, fetchUnitID, userLogout } from './sessionSvc';

let isSaas: boolean | undefined;

beforeEach(() => {
  vi.restoreAllMocks();
  globalThis.kzlog = () => undefined;
  globalThis.kzconsole = { log: () => undefined };
  stores.commonStore = { setIsSaas: (flag: boolean) => (isSaas = flag) } as unknown as CommonStore;
});

const record = { userId: 7, sessionId: 's1' } as LoginRecord;

test.each([
  [['http://a/'], [{ domain: 'http://a/', ip: undefined }]],
  [[{ ipUrl: 'http://1/' }, { domainUrl: 'b', ipUrl: 'c' }], [{ domain: 'b', ip: 'c' }]],
  ['http://a/', []],
])('lines out of %j', (urls, lines) => {
  expect(formatBusinessServerUrls(urls)).toEqual(lines);
});

test('the answer of a line lookup', async () => {
  const lookup = { urls: ['http://a/'], proAuthType: 1 };
  expect(await resolveBusinessServerURL(lookup, '13800000000')).toMatchObject({ clusterId: 0 });
  expect(isSaas).toBe(true);
  await resolveBusinessServerURL({ urls: ['http://a/'] }, '13800000000');
  expect(isSaas).toBe(false);
  await expect(resolveBusinessServerURL({ urls: [] }, '138', 'trace')).rejects.toThrow('服务器');
  expect(crashReport.reports.at(-1)).toMatchObject({ message: '获取业务地址失败[138]' });
});

test.each([
  [
    [
      { id: 1, isDefault: 0 },
      { id: 2, isDefault: 1 },
    ],
    2,
  ],
  [
    [
      { id: 3, isDefault: 0 },
      { id: 4, isDefault: 0 },
    ],
    3,
  ],
])('the unit out of %j', async (rows, id) => {
  vi.spyOn(authApi, 'fetchUnitId').mockResolvedValue({ data: { rows } });
  expect(await fetchUnitID('138')).toBe(id);
});

test('a session without its user is none', async () => {
  const check = vi.spyOn(authApi, 'checkSession');
  check.mockResolvedValue({ data: { val: true } });
  await expect(checkSession()).rejects.toBeUndefined();
  check.mockResolvedValue({ data: { val: true, sessionBean: record } });
  expect(await checkSession()).toEqual(record);
});

test('who has no session left can log out, in whatever language the server refuses it', async () => {
  const logout = vi.spyOn(authApi, 'logout');
  const check = vi.spyOn(authApi, 'checkSession').mockResolvedValue({ data: { val: false } });
  logout.mockRejectedValue(new KZError(NetErrorType.BusinessError, 'Your session has expired'));
  await userLogout();
  check.mockResolvedValue({ data: { val: true, sessionBean: record } });
  await expect(userLogout()).rejects.toThrow('expired');
  logout.mockRejectedValue(new KZError(NetErrorType.NotInternet, '网络未连接'));
  await expect(userLogout()).rejects.toThrow('网络未连接');
});

test.each([
  ['an answer', () => Promise.resolve({ data: { val: true, sessionBean: record } })],
  ['a failure', () => Promise.reject(new Error('down'))],
])('%s for an ended login is dropped', async (_reason, answer) => {
  vi.resetModules();
  vi.doMock('../duo/isDuoNavigatorCapableAtLaunch', () => ({
    isDuoNavigatorCapableAtLaunch: true,
  }));
  const [service, api, { stores: own }] = await Promise.all([
    import('./sessionSvc'),
    import('./authApi'),
    import('../core/stores'),
  ]);
  Object.assign(own, { commonStore: { unitId: 1 }, userStore: { user: record, sessionId: 's1' } });
  vi.spyOn(api.authApi, 'checkSession').mockImplementation(answer);
  const check = service.checkSession();
  Object.assign(own.userStore, { user: null, sessionId: '' });
  await expect(check).rejects.toBe(DUO_STALE_SESSION_RESULT);
});
