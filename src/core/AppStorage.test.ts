import { afterEach, expect, test, vi } from 'vitest';
import { AppStorage } from './AppStorage';
import { LocalEventKeys, LocalSettings } from './parameters/LocalSettings';

afterEach(() => void vi.useRealTimers());

test.each([[false], [0], [''], [null], [['a', 1]], [{ a: { b: '衣' } }]])(
  '%j comes back as it was',
  async (data) => {
    await AppStorage.save({ key: 'value', data });
    expect(await AppStorage.load({ key: 'value' })).toEqual(data);
  },
);

test('entries last for good unless they were given a time', async () => {
  await expect(AppStorage.load({ key: 'never saved' })).rejects.toHaveProperty(
    'name',
    'NotFoundError',
  );
  await AppStorage.save({ key: 'draft', data: 1 });
  await AppStorage.save({ key: 'short', data: 1, expires: 1000 });
  vi.useFakeTimers({ now: Date.now() + 10 * 365 * 86_400_000, toFake: ['Date'] });
  expect(await AppStorage.load({ key: 'draft' })).toBe(1);
  await expect(AppStorage.load({ key: 'short' })).rejects.toHaveProperty('name', 'ExpiredError');
  await AppStorage.remove({ key: 'draft' });
  await expect(AppStorage.load({ key: 'draft' })).rejects.toHaveProperty('name', 'NotFoundError');
});

test('a device setting holds at once, after a restart, and against a running refresh', async () => {
  const key = LocalEventKeys.SALE_JUMP_PAGE;
  expect(LocalSettings.getLocalSettingByKeyAsync(key)).toBeUndefined();
  const refresh = LocalSettings.refreshSetting();
  const saved = LocalSettings.setLocalSettingByKey(key, 'goods');
  expect(LocalSettings.getLocalSettingByKeyAsync(key)).toBe('goods');
  await Promise.all([refresh, saved]);
  expect(LocalSettings.getLocalSettingByKeyAsync(key)).toBe('goods');

  vi.resetModules();
  const restarted = (await import('./parameters/LocalSettings')).LocalSettings;
  await restarted.refreshSetting();
  expect(restarted.getLocalSettingByKeyAsync(key)).toBe('goods');
});
