/*
 * Supplies the sticker pages with colours. The application's light and dark themes are translated
 * once into StickerTheme objects. A provider lays the host's colours over one of them, keeps the
 * result in state and shares it, with two setters, through a context. useTouchStickerTheme reads
 * that context or falls back to a built-in theme, and useThemedStyles builds style sheets from
 * what it returns.
 */
import {
  createContext,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet } from 'react-native';
import { darkTheme, lightTheme, type Theme } from '../../components/theme/themes';

type Colors = [string, string];

/** The colours of the sticker pages, by their role. */
export interface StickerTheme {
  primaryColor: string;
  primaryInfoColor: string;
  secondaryInfoColor: string;
  tertiaryInfoColor: string;
  quaternaryInfoColor: string;
  depthBgInfoColor: string;
  primaryBackgroundColor: string;
  secondaryBackgroundColor: string;
  secondaryFillColor: string;
  secondaryBorderColor: string;
  tertiaryBorderColor: string;
  primarySeparatorColor: string;
  redColor: string;
  greenColor: string;
  redGradient1: Colors;
  lightOrangeGradientBackground: Colors;
}

export type StickerThemeType = 'light' | 'dark';

/**
 * Translates the application's colour names into roles. Some names differ between the two:
 * tertiaryBorderColor, for one, is taken from qk_primaryBorderColor. The last pair is put together
 * from two single colours.
 */
const themeOf = ({ colors }: Theme): StickerTheme => ({
  primaryColor: colors.qk_primaryColor,
  primaryInfoColor: colors.qk_primaryInfoColor,
  secondaryInfoColor: colors.qk_secondaryInfoColor,
  tertiaryInfoColor: colors.qk_tertiaryInfoColor,
  quaternaryInfoColor: colors.qk_quaternaryInfoColor,
  depthBgInfoColor: colors.qk_depthBgInfoColor,
  primaryBackgroundColor: colors.qk_primaryBackgroundColor,
  secondaryBackgroundColor: colors.qk_secondaryBackgroundColor,
  secondaryFillColor: colors.qk_secondaryFillColor,
  secondaryBorderColor: colors.qk_secondaryButtonBorderColor,
  tertiaryBorderColor: colors.qk_primaryBorderColor,
  primarySeparatorColor: colors.qk_primarySeparatorColor,
  redColor: colors.qk_redColor,
  greenColor: colors.qk_greenColor,
  redGradient1: colors.gradientColor.colors,
  lightOrangeGradientBackground: [
    colors.qk_secondaryNoticeBackgroundColor,
    colors.qk_primaryBackgroundColor,
  ],
});

/**
 * Made once when the module loads and shared by all readers, so these objects must not be changed
 * in place.
 */
const themes = { light: themeOf(lightTheme), dark: themeOf(darkTheme) };

export const getDefaultTheme = (type: StickerThemeType): StickerTheme => themes[type];

interface ThemeValue {
  theme: StickerTheme;
  themeType: StickerThemeType;
  /** Only a provider has them. */
  setTheme?(colors: Partial<StickerTheme>): void;
  setThemeType?(type: StickerThemeType): void;
}

/**
 * The default has no setters, which is how useTouchStickerTheme recognises that no provider is
 * there.
 */
const ThemeContext = createContext<ThemeValue>({ theme: themes.light, themeType: 'light' });

interface ProviderProps {
  /** Takes the place of single colours, whatever the type. */
  theme?: Partial<StickerTheme>;
  themeType?: StickerThemeType;
  onThemeChange?(theme: StickerTheme): void;
  onThemeTypeChange?(type: StickerThemeType): void;
  children: ReactNode;
}

/** Gives the pages below it their colours. */
export function TouchStickerThemeProvider(props: ProviderProps) {
  const { theme: own, themeType = 'light', children } = props;
  // Lets the setters reach the newest props although they are rebuilt only with the state. A new
  // callback from the host thus doesn't renew the context value.
  const latest = useRef(props);
  latest.current = props;
  const [state, setState] = useState(() => built(themeType, own));
  // Follows later changes of the props, before the screen is painted. It compares own by identity,
  // so the host should keep the same object between renders: a new one rebuilds the theme and
  // drops colours set through setTheme.
  useLayoutEffect(() => setState(built(themeType, own)), [themeType, own]);

  const value = useMemo(
    (): ThemeValue => ({
      ...state,
      // Keeps the type and lays the colours over the current theme. The host is told the complete
      // theme, not just what changed.
      setTheme(colors) {
        const theme = { ...state.theme, ...colors };
        setState({ ...state, theme });
        latest.current.onThemeChange?.(theme);
      },
      // Starts again from the defaults of the new type and the host's colours, so a primaryColor
      // from setTheme is lost but a redColor from the prop stays.
      setThemeType(type) {
        setState(built(type, latest.current.theme));
        latest.current.onThemeTypeChange?.(type);
      },
    }),
    [state],
  );
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

/**
 * The order of the spreads matters: the host's colours come last and win.
 */
const built = (themeType: StickerThemeType, own?: Partial<StickerTheme>) => ({
  themeType,
  theme: { ...getDefaultTheme(themeType), ...own },
});

/** The nearest provider's theme; without one the built-in theme of the type. */
export function useTouchStickerTheme(themeType: StickerThemeType = 'light'): ThemeValue {
  const given = useContext(ThemeContext);
  // Inside a provider the argument is ignored; outside, 'dark' gives the dark defaults and no
  // setters.
  return given.setTheme ? given : { theme: getDefaultTheme(themeType), themeType };
}

/** Styles of a single view, which no configuration changes. */
export function useThemedStyles<Styles extends StyleSheet.NamedStyles<Styles>>(
  builder: (theme: StickerTheme) => Styles,
): Styles {
  const { theme } = useTouchStickerTheme();
  // The builder should be defined outside the component: a new function at each render would
  // create the styles anew each time.
  return useMemo(() => StyleSheet.create(builder(theme)), [builder, theme]);
}
