import { StackActions } from '@react-navigation/native';
import { Linking } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';
import { NetClient } from '../../net/NetClient';
import { codeTarget, isOlderThan } from './codeTarget';
import { scanFromHome } from './scanFromHome';

const dispatch = vi.spyOn(navigationRef, 'dispatch').mockReturnValue();
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const scan = vi.spyOn(ScanSvc.shared(), 'scan').mockResolvedValue();

beforeEach(() => vi.clearAllMocks());

test.each([
  ['a garment', '6901234567892', 'GlobalSearchScreen', { searchToken: '6901234567892' }],
  ['a style', 'XC-2040.1', 'GlobalSearchScreen', { searchToken: 'XC-2040.1' }],
])('%s is opened by its code', (_what, code, screen, params) => {
  scanFromHome();
  const adaptor: ScanTask = scan.mock.lastCall?.[0] as ScanTask;
  expect(adaptor.codeType).toBe('all');
  expect(adaptor.parse(code)).toBe(false);
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(StackActions.replace(screen, params));
});

test('a code that means nothing here is refused, and the scan goes on', () => {
  scanFromHome();
  expect(scan.mock.lastCall?.[0].parse('WIFI:S:shop;P:secret;;')).toBe(true);
  expect(dispatch).not.toHaveBeenCalled();
  expect(toast).toHaveBeenCalledExactlyOnceWith('暂不支持此二维码');
});

test('who may not connect the shop reads why before the scanner closes', () => {
  stores.userStore = { isBoss: () => false } as typeof stores.userStore;
  scanFromHome();
  const code = 'https://a.b/c?eventType=wriConnect&upUniCode=QL1';
  expect(() => scan.mock.lastCall?.[0].parse(code)).toThrow('老板');
  expect(dispatch).not.toHaveBeenCalled();
});

test.each([
  ['a scanner', 2, 'SmartScannerConfigScreen', { code: 'D1', serialNo: 'S1' }],
  ['a printer', '1', 'PrintTemplateEditScreen', { code: 'D1', connectTypeId: 3 }],
])('%s is added by the code on it', async (_what, deviceType, screen, params) => {
  vi.spyOn(NetClient, 'postFullUrl').mockResolvedValue({ data: { deviceType } } as never);
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  stores.commonStore = { thirdPartyServerUrl: {} } as typeof stores.commonStore;
  scanFromHome();
  expect(scan.mock.lastCall?.[0].parse('https://a.b/c?s=S1&m=M1&d=D1')).toBe(false);
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith(screen, params));
});

test('a strange address is opened once the user has seen it', async () => {
  const ask = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined as never);
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
  scanFromHome();
  expect(scan.mock.lastCall?.[0].parse('https://example.com/x')).toBe(false);
  const [, message, buttons] = ask.mock.lastCall ?? [];
  expect(message).toContain('https://example.com/x');
  expect(open).not.toHaveBeenCalled();
  buttons?.at(-1)?.onPress?.();
  await vi.waitFor(() => expect(open).toHaveBeenCalledWith('https://example.com/x'));
});

test('an address is opened as it was understood, however a device would read it', () => {
  const url = `${AppConfig.commonWebDocUrl}@example.com/`;
  const target = codeTarget(url.replace(/\/web\/@/, '\\web\\@'));
  expect(target).toEqual({ kind: 'page', name: 'WebScreen', params: { url } });
});

test('kinds of codes that the maker has set lead where he says, or to a newer version', () => {
  stores.commonStore = {
    scanQrCodeAnalyzeStrategy: [
      { match: '(' },
      { match: '^QK:new', screenName: 'NotThereYetScreen' },
      { match: '^QK:help', webUrl: 'https://help.test' },
      { match: '^QK:later', webUrl: 'https://help.test', minVersion: '999.0' },
    ],
  } as typeof stores.commonStore;
  expect(codeTarget('QK:new 1')).toEqual({ kind: 'upgrade' });
  expect(codeTarget('QK:later')).toEqual({ kind: 'upgrade' });
  const page = { name: 'WebScreen', params: { isForeign: true } };
  expect(codeTarget('QK:help')).toMatchObject(page);
});

test.each([
  ['1.10.0', '1.9.9', true],
  ['1.9', '1.9.0', false],
  ['1.8.9', '1.9', false],
])('%s is newer than %s: %s', (version, own, isOlder) =>
  expect(isOlderThan(version, own)).toBe(isOlder),
);
