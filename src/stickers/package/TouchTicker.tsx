import { type ReactNode, useMemo } from 'react';
import type { DefaultConfig } from './DefaultConfig';
import { type StickerThemeType, TouchStickerThemeProvider } from './stickerTheme';
import { type HostServices, TouchStickerContext } from './TouchStickerContext';

interface Props {
  config: DefaultConfig;
  other: HostServices;
  themeType: StickerThemeType;
  children: ReactNode;
}

/** Stands around each page of the package: from here it has its texts, looks and services. */
export function TouchTicker({ config, other, themeType, children }: Props) {
  const value = useMemo(() => ({ config, other }), [config, other]);
  return (
    <TouchStickerContext value={value}>
      <TouchStickerThemeProvider themeType={themeType}>{children}</TouchStickerThemeProvider>
    </TouchStickerContext>
  );
}
