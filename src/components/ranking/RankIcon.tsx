import { Text, View } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';

interface Props {
  rank: number;
  size: number;
  showType?: 'text' | 'icon';
}

/** Gold, silver and bronze, as dark as a white figure needs, and as light as a dark ground does. */
const BADGES = [
  { color: '#986200', inDark: '#e8ad35', glyph: 'order_1' },
  { color: '#686e77', inDark: '#b4bac2', glyph: 'order_2' },
  { color: '#98552f', inDark: '#d9915f', glyph: 'order_3' },
] as const;

/** The badge of the first three. */
export function RankIcon({ rank, size, showType = 'text' }: Props) {
  const { isDark } = useTheme();
  const { color, inDark, glyph } = BADGES[rank - 1] ?? BADGES[0];
  const isText = showType === 'text';
  return (
    <View
      accessibilityLabel={String(rank)}
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: isText ? color : 'transparent',
      }}
    >
      {isText ? (
        <Text style={{ color: '#FFF', fontSize: size * 0.8, lineHeight: size }}>{rank}</Text>
      ) : (
        <IconFont name={glyph} size={size} color={isDark ? inDark : color} />
      )}
    </View>
  );
}
