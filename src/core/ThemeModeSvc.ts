import {
  setPreferences,
  type ThemePreference,
  themePreferences,
  themeStorageKey,
} from '../components/theme/ThemeKit';
import { device } from '../platform/device';
import { AppStorage } from './AppStorage';
import { t } from './texts/i18n';

const texts = {
  light: { value: 'normalMode', status: 'closed' },
  dark: { value: 'darkMode', status: 'opened' },
  automatic: { value: 'followSys', status: 'followSys' },
} as const;

function toMode(key: ThemePreference) {
  return { key, value: t(texts[key].value), status: t(texts[key].status) };
}

/** Whether the device has a dark appearance that the application could follow. */
function darkSupport(): boolean {
  if (device.os === 'android') return Number(device.systemVersion) >= 29;
  if (device.os === 'ios') return Number.parseInt(device.systemVersion, 10) >= 13;
  return true;
}

/** The appearance that the user has chosen on this device. */
export const ThemeModeSvc = {
  async getLocalTheme() {
    const unset = darkSupport() ? 'automatic' : 'light';
    const stored = await AppStorage.load<number>({ key: themeStorageKey }).catch(() => -1);
    return toMode(themePreferences[stored] ?? unset);
  },
  async setLocalTheme(key: ThemePreference): Promise<void> {
    await AppStorage.save({ key: themeStorageKey, data: themePreferences.indexOf(key) });
    setPreferences(key);
  },
  darkSupport,
  /** The theme kit applies the stored choice itself. */
  init: async () => {},
};
