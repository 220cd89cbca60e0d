import type { IconFontProps } from '../components/icons/IconFont';

/** The look of a glyph on a square of its own colour. */
export const paleIcon = (color: string) =>
  ({
    color,
    backgroundColor: `${color}1A`,
    viewSize: 48,
    size: 24,
    radius: 8,
  }) satisfies Partial<IconFontProps>;
