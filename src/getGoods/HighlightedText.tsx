import { type StyleProp, Text, type TextStyle } from 'react-native';
import { useTheme } from '../components/theme/ThemeKit';
import type { TextPiece } from '../core/texts/foundPieces';

interface Props {
  /** Stands before it and is never marked. */
  prefix?: string;
  pieces: readonly TextPiece[];
  style?: StyleProp<TextStyle>;
  numberOfLines?: number;
}

/** A text in which stands out what was searched for. */
export function HighlightedText({ prefix, pieces, style, numberOfLines = 1 }: Props) {
  const { colors } = useTheme();
  return (
    <Text style={style} numberOfLines={numberOfLines}>
      {prefix}
      {pieces.map(({ value, highLight }, index) => (
        <Text
          // biome-ignore lint/suspicious/noArrayIndexKey: the same piece may occur twice
          key={index}
          style={highLight && { color: colors.qk_primaryColor }}
        >
          {value}
        </Text>
      ))}
    </Text>
  );
}
