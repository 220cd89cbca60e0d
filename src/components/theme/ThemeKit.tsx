import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react';
import { useColorScheme } from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { setControlColors } from '../../platform/controlColors';
import { darkTheme, type Gradient, lightTheme, type Theme } from './themes';

export type { Gradient, Theme } from './themes';

export type ThemePreference = 'light' | 'dark' | 'automatic';

/** The stored preference is the place in this list. */
export const themePreferences: ThemePreference[] = ['light', 'dark', 'automatic'];
export const themeStorageKey = 'themeMode';

export const ThemeContext = createContext<Theme>(lightTheme);

export function useTheme(): Theme {
  return useContext(ThemeContext);
}

let preference: ThemePreference | undefined;
const listeners = new Set<(preference: ThemePreference) => void>();

/** Without a mode the theme follows the system. */
export function setPreferences(mode: ThemePreference = 'automatic'): void {
  preference = mode;
  for (const listener of listeners) listener(mode);
}

async function loadPreference(): Promise<void> {
  const stored = await AppStorage.load({ key: themeStorageKey }).catch(() => undefined);
  if (!preference) setPreferences(themePreferences[stored as number]);
}

/** Draws nothing until the stored preference is known, so that no screen flashes in the other theme. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const [current, setCurrent] = useState(preference);
  const isSystemDark = useColorScheme() === 'dark';

  useEffect(() => {
    listeners.add(setCurrent);
    if (preference) setCurrent(preference);
    else loadPreference();
    return () => {
      listeners.delete(setCurrent);
    };
  }, []);

  const isDark = current === 'automatic' ? isSystemDark : current === 'dark';
  useLayoutEffect(() => setControlColors(isDark), [isDark]);
  if (!current) return null;
  return <ThemeContext value={isDark ? darkTheme : lightTheme}>{children}</ThemeContext>;
}

type GetStyles<T> = (theme: Theme) => T;
type GetLayoutStyles<L, T> = (theme: Theme, layout: L) => T;

// Style functions live as long as their module, and there are two themes: each sheet is built once.
const sheets = new WeakMap<object, Map<Theme, unknown>>();

export function withPropsStyles<T>(theme: Theme, getStyles: GetStyles<T>): T {
  let byTheme = sheets.get(getStyles);
  if (!byTheme) {
    byTheme = new Map();
    sheets.set(getStyles, byTheme);
  }
  if (!byTheme.has(theme)) byTheme.set(theme, getStyles(theme));
  return byTheme.get(theme) as T;
}

interface Sized {
  width?: number;
}

const layoutSheets = new WeakMap<object, { args: [Theme, object, Sized]; sheet: unknown }[]>();
const WIDTHS_KEPT = 4;

/** Two calls build the same sheet when theme, style function and width are the same. */
export function compareGenKeyFunc(
  [theme, getStyles, layout]: readonly [Theme, object, Sized],
  [otherTheme, otherGetStyles, otherLayout]: readonly [Theme, object, Sized],
): boolean {
  return theme === otherTheme && getStyles === otherGetStyles && layout.width === otherLayout.width;
}

/** For styles that depend on the width of the pane. Panes side by side keep their own sheets. */
export function withPropsV2<L extends Sized, T>(
  theme: Theme,
  getStyles: GetLayoutStyles<L, T>,
  layout: L,
): T {
  const args: [Theme, object, Sized] = [theme, getStyles, layout];
  const kept = layoutSheets.get(getStyles) ?? [];
  const found = kept.find((entry) => compareGenKeyFunc(entry.args, args));
  if (found) return found.sheet as T;
  const sheet = getStyles(theme, layout);
  layoutSheets.set(getStyles, [{ args, sheet }, ...kept.slice(0, WIDTHS_KEPT - 1)]);
  return sheet;
}

const leftToRight = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

export const PrimaryHeaderColor: Gradient = { colors: ['#fd6339', '#ff392e'], ...leftToRight };

export const SolidColors = {
  red: '#FF584D',
  redLight: '#FFEEE9',
  red1: '#FF7733',
  orange: '#FF9E3D',
  green: '#38C78D',
  blue: '#3DABFF',
  purple: '#6666FF',
  pink: '#FF66B3',
  yellow: '#E6C78A',
};

function diagonal(from: string, to: string): Gradient {
  return { colors: [from, to], start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
}

export const GradientColors = {
  red: diagonal('#FFA099', '#FF2919'),
  red1: diagonal('#FFBB99', '#FF5500'),
  orange: diagonal('#FFE0A3', '#FF8000'),
  green: diagonal('#7AF5C4', '#13C27C'),
  blue: diagonal('#99D3FF', '#199CFF'),
  purple: diagonal('#9999FF', '#4D4DFF'),
  pink: diagonal('#FF99DD', '#FF3478'),
  yellow: diagonal('#F9DFAE', '#DBAF6E'),
};

/** The older palette, the same in both themes. New views take theme colours. */
export const AppColors = {
  title: '#ff392e',
  white: '#ffffff',
  bg: '#f8f8f8',
  contentTitle: '#3d4245',
  secondKeyContent: '#ff3b30',
  content: '#999999',
  keyContent: '#ff5500',
  placeholder: '#c8c8c8',
  border: '#eeeeee',
  return: '#f8cd1c',
  font1: '#3d4245',
  font2: '#999999',
  font4: '#ff5500',
  divide: '#dbdbdb',
  font3: '#ff3b30',
  unEnable: '#c8c8c8',
  transparent: '#00000000',
  halfTransparent: '#FFFFFF33',
  font5: '#f8cd1c',
  fontHint: '#9b9b9b',
  shadow: '#FF3B30',
  font4a: '#4a4a4a',
  itemBg: '#eeeeee',
  font4c: '#4c4c4c',
  font222: '#222222',
  font666: '#666666',
  font00: '#000000',
  swipe_bg: '#70c215',
  fontBlue: '#4a90e2',
  tagBlue: '#29b6f6',
  billTagBlue: '#85b3ce',
  vipBg: '#d8d8d8',
  font9b: '#9b9b9b',
  pinkShadow: 'rgba(255, 59, 48, 0.22)',
  disable: '#c8c8c8',
  btnYellow: '#fd6339',
  tagGreen: '#7ed321',
  topTip: '#ffe6da',
  borderColor: '#D4D4D4',
  lineColor: '#E5E5E5',
  popupTitleColor: '#FF4C62',
  inputBorderColor: '#F9F9F9',
  redTipColor: '#F25149',
  redTipBGColor: '#FFE7E6',
};
