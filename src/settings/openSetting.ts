import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { track } from '../core/usage/track';
import { type SettingsConfigItem, settingsConfigs } from './settingsConfigs';

/** What the user may set, in the order of the list. */
export const offeredSettings = () =>
  settingsConfigs.filter(
    ({ hideFc, needBoss, permissionCode }) =>
      !hideFc?.() &&
      (!needBoss || stores.userStore.isBoss()) &&
      (!permissionCode || PermissionSvc.hasPermission(permissionCode)),
  );

/** `source` tells the page where the user found it. */
export function openSetting(
  navigation: { navigate(name: string, params?: object): void },
  { targetScreen, params, event }: SettingsConfigItem,
  source: 'setting' | 'global_search',
) {
  if (event) track(event.name, { step: event.step });
  navigation.navigate(targetScreen, { ...params, source });
}
