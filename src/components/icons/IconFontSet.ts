import createIconSet from '@expo/vector-icons/createIconSet';
import glyphs from '../../resource/icons/glyphMap.json';
import font from '../../resource/icons/iconfont.ttf';

export type IconName = keyof typeof glyphs;

export const glyphMap: Record<IconName, number> = glyphs;
export const iconNames = Object.keys(glyphs) as IconName[];
export const iconCount = iconNames.length;

/** Draws a glyph without a box around it. */
export const IconFontSet = createIconSet(glyphMap, 'iconfont', font);
