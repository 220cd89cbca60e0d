import { Text, View } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { SolidColors } from '../theme/ThemeKit';

interface Props {
  rank: number;
  size: number;
  showType?: 'text' | 'icon';
}

const { red, red1, orange, blue } = SolidColors;
const first = { text: red, icon: red, glyph: 'order_1' } as const;
const badges = [
  first,
  { text: red1, icon: orange, glyph: 'order_2' },
  { text: orange, icon: blue, glyph: 'order_3' },
] as const;

/** The badge of the first three. */
export function RankIcon({ rank, size, showType = 'text' }: Props) {
  const badge = badges[rank - 1] ?? first;
  const isText = showType === 'text';
  return (
    <View
      accessibilityLabel={String(rank)}
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: isText ? badge.text : 'transparent',
      }}
    >
      {isText ? (
        <Text style={{ color: '#FFF', fontSize: size * 0.8, lineHeight: size }}>{rank}</Text>
      ) : (
        <IconFont name={badge.glyph} size={size} color={badge.icon} />
      )}
    </View>
  );
}
