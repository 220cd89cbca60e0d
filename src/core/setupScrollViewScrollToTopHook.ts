import { device } from '../platform/device';
import { scrollDefaults } from '../platform/scrollDefaults';
import { LocalEventKeys, LocalSettings } from './parameters/LocalSettings';
import { stores } from './stores';

function isAtLeast(version: string, bound: string): boolean {
  const parts = version.split('.').map(Number);
  for (const [index, limit] of bound.split('.').map(Number).entries()) {
    const difference = (parts[index] ?? 0) - limit;
    if (difference) return difference > 0;
  }
  return true;
}

/** Whether the server lets users of this iOS version choose what a tap on the status bar does. */
export function canChooseScrollToTop(): boolean {
  if (device.os !== 'ios') return false;
  // At the very start, before anybody has logged in, there is no store yet.
  const versions = stores.commonStore?.scrollsToTopDisableVersion;
  if (!versions) return false;
  const [lowest, end] = versions.split(',');
  return isAtLeast(device.systemVersion, lowest) && !(end && isAtLeast(device.systemVersion, end));
}

export function setupScrollViewScrollToTopHook(): void {
  if (!canChooseScrollToTop()) return;
  scrollDefaults.scrollsToTop =
    LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.scrollsToTop) === '1';
}
