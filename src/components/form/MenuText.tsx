import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';

interface Props {
  text: string;
  textStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
}

/** What is chosen from a list, with the mark of all that open one. */
export function MenuText({ text, textStyle, style }: Props) {
  const { colors } = useTheme();
  return (
    <View style={[styles.line, style]}>
      <Text style={[styles.text, textStyle]} numberOfLines={1}>
        {text}
      </Text>
      <IconFont name="ic_arrow_10_down" size={9} color={colors.qk_tertiaryInfoColor} />
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: { flexShrink: 1 },
});
