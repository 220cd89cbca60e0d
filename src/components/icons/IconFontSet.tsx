import { loadAsync } from 'expo-font';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import glyphs from '../../resource/icons/glyphMap.json';
import iconfont from '../../resource/icons/iconfont.ttf';

export type IconName = keyof typeof glyphs;

export const glyphMap: Record<IconName, number> = glyphs;
export const iconNames = Object.keys(glyphs) as IconName[];

// Phones have the font from their build. A browser fetches it and shows the icons when it comes,
// even if that takes longer than the loader waits. Outside of both it throws at once.
(async () => loadAsync({ iconfont }))().catch(() => {});

interface Props {
  name: IconName;
  size?: number;
  color?: string;
  style?: StyleProp<TextStyle>;
}

/** Draws a glyph without a box around it. */
export function IconFontSet({ name, size = 16, color, style }: Props) {
  return (
    <Text
      aria-hidden
      selectable={false}
      // Its box doesn't grow with the texts of who reads larger ones.
      allowFontScaling={false}
      style={[{ fontFamily: 'iconfont', fontSize: size, lineHeight: size, color }, style]}
    >
      {String.fromCodePoint(glyphMap[name])}
    </Text>
  );
}
