import { useContext } from 'react';
import { deepMerge } from './deepMerge';
import { type StickerTheme, type StickerThemeType, useTouchStickerTheme } from './stickerTheme';
import { TouchStickerContext } from './TouchStickerContext';
import { defaultStyle, type StickerStyle } from './touchStickerStyles';

export function useTouchSticker() {
  const value = useContext(TouchStickerContext);
  if (!value) throw new Error('useTouchSticker must be used within a TouchTickerProvider');
  return value;
}

export const useTouchStickerConfig = () => useTouchSticker().config;
export const useTouchStickerConstant = () => useTouchStickerConfig().constant;
export const useTouchStickerHandler = () => useTouchStickerConfig().handler;

const merged = new WeakMap<object, WeakMap<StickerTheme, StickerStyle>>();

/** The package's styles with those of the configuration over them. */
export function useTouchStickerStyle(theme: StickerTheme): StickerStyle {
  const config = useTouchStickerConfig();
  const byTheme = merged.get(config) ?? new WeakMap<StickerTheme, StickerStyle>();
  merged.set(config, byTheme);
  const known = byTheme.get(theme);
  if (known) return known;
  const own = typeof config.style === 'function' ? config.style(theme) : config.style;
  const style = deepMerge(defaultStyle(theme), own);
  byTheme.set(theme, style);
  return style;
}

export const useTouchStickerThemedStyle = (themeType?: StickerThemeType) =>
  useTouchStickerStyle(useTouchStickerTheme(themeType).theme);
