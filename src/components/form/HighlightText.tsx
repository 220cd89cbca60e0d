import { useMemo } from 'react';
import { type StyleProp, Text, type TextProps, type TextStyle } from 'react-native';
import { TextUtl } from '../../core/texts/TextUtl';
import { useTheme } from '../theme/ThemeKit';
import { highlightPieces } from './highlightPieces';

interface Props {
  text?: string;
  keyword?: string;
  keywords?: string[];
  /** Names are found by their pinyin too. */
  isName?: boolean;
  ignoreCase?: boolean;
  style?: StyleProp<TextStyle>;
  highlightStyle?: StyleProp<TextStyle>;
  numberOfLines?: number;
  ellipsizeMode?: TextProps['ellipsizeMode'];
}

const noKeywords: string[] = [];

/** A text whose search matches stand out. */
export function HighlightText(props: Props) {
  const { text, keyword, keywords = noKeywords, isName, ignoreCase = true } = props;
  const { colors } = useTheme();
  const pieces = useMemo(() => {
    const spelled = isName && text && keyword ? TextUtl.pyMatchFunc(text, keyword) : '';
    return highlightPieces(text, keyword, [...keywords, spelled], ignoreCase);
  }, [text, keyword, keywords, isName, ignoreCase]);
  if (!text) return null;
  return (
    <Text
      style={[{ color: colors.qk_primaryInfoColor }, props.style]}
      numberOfLines={props.numberOfLines}
      ellipsizeMode={props.ellipsizeMode}
    >
      {pieces.map((piece, index) =>
        piece.highLight ? (
          <Text
            // biome-ignore lint/suspicious/noArrayIndexKey: the same piece may occur twice
            key={`${piece.value}${index}`}
            style={[{ color: colors.qk_primaryColor }, props.highlightStyle]}
          >
            {piece.value}
          </Text>
        ) : (
          piece.value
        ),
      )}
    </Text>
  );
}
