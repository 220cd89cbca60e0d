import { StackActions } from '@react-navigation/native';
import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '../../components/popup/Toast';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { navigationRef } from '../../navigation/navigationRef';
import { scanFromHome } from './scanFromHome';

const dispatch = vi.spyOn(navigationRef, 'dispatch').mockReturnValue();
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const scan = vi.spyOn(ScanSvc.shared(), 'scan').mockResolvedValue();

beforeEach(() => vi.clearAllMocks());

test.each([
  ['a garment', '6901234567892', 'GlobalSearchScreen', { searchToken: '6901234567892' }],
  ['a style', 'XC-2040.1', 'GlobalSearchScreen', { searchToken: 'XC-2040.1' }],
  ['a page', 'https://example.com', 'WebScreen', { url: 'https://example.com', isForeign: true }],
])('%s is opened by its code', (_what, code, screen, params) => {
  scanFromHome();
  const adaptor: ScanTask = scan.mock.lastCall?.[0] as ScanTask;
  expect(adaptor.codeType).toBe('all');
  expect(adaptor.parse(code)).toBe(false);
  expect(dispatch).toHaveBeenCalledExactlyOnceWith(StackActions.replace(screen, params));
});

test('another code is refused, and the scan goes on', () => {
  scanFromHome();
  expect(scan.mock.lastCall?.[0].parse('WIFI:S:shop;P:secret;;')).toBe(true);
  expect(dispatch).not.toHaveBeenCalled();
  expect(toast).toHaveBeenCalledExactlyOnceWith('暂不支持此二维码');
});
