import { beforeEach, expect, test } from 'vitest';
import { themeStorageKey } from '../components/theme/ThemeKit';
import { device } from '../platform/device';
import { AppStorage } from './AppStorage';
import { ThemeModeSvc } from './ThemeModeSvc';
import { t } from './texts/i18n';

const realDevice = { ...device };

beforeEach(async () => {
  Object.assign(device, realDevice);
  await AppStorage.remove({ key: themeStorageKey });
});

test.each([
  ['android', '28', 'light', 'closed'],
  ['android', '29', 'automatic', 'followSys'],
  ['ios', '12.5', 'light', 'closed'],
  ['ios', '13.0', 'automatic', 'followSys'],
] as const)('unset on %s %s the appearance is "%s"', async (os, systemVersion, key, status) => {
  Object.assign(device, { os, systemVersion });
  expect(await ThemeModeSvc.getLocalTheme()).toMatchObject({ key, status: t(status) });
});

test('a choice is kept', async () => {
  await ThemeModeSvc.setLocalTheme('dark');
  expect(await AppStorage.load({ key: themeStorageKey })).toBe(1);
  expect(await ThemeModeSvc.getLocalTheme()).toEqual({
    key: 'dark',
    value: t('darkMode'),
    status: t('opened'),
  });
});
