import { device } from '../../platform/device';
import { ScreenScale } from './ScreenScale';

export const ThemeFont = {
  Small: 'Small',
  Normal: 'Normal',
  Middle: 'Middle',
  Large: 'Large',
  ExtraLarge: 'ExtraLarge',
} as const;

export type ThemeFont = keyof typeof ThemeFont;

function isPortraitIPad(): boolean {
  return device.isIPad && !ScreenScale.isLandscape();
}

/** Picks values made for one size of device. */
export const ThemeConfig = {
  font: (): ThemeFont => (isPortraitIPad() ? ThemeFont.Large : ThemeFont.Normal),

  selectFont<T extends object>(table: Partial<Record<ThemeFont, T>>): T | Record<string, never> {
    const nearest = isPortraitIPad() ? ThemeFont.Middle : ThemeFont.Normal;
    const key = [ThemeConfig.font(), nearest].find((name) => Object.hasOwn(table, name));
    return (key && table[key]) ?? {};
  },
};
