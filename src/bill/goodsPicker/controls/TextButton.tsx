import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type TouchableOpacityProps,
} from 'react-native';
import { AppColors } from '../../../components/theme/ThemeKit';

interface Props extends TouchableOpacityProps {
  text: string;
  textStyle?: StyleProp<TextStyle>;
}

export function TextButton({ text, style, textStyle, ...touch }: Props) {
  return (
    <TouchableOpacity accessibilityRole="button" {...touch} style={[styles.button, style]}>
      <Text style={[styles.text, textStyle]}>{text}</Text>
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    paddingVertical: 3,
  },
  text: { textAlign: 'center', color: AppColors.white },
});
