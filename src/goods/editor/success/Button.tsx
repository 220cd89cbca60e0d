import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, Text, TouchableOpacity, type ViewStyle } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';

interface Props {
  text: string;
  handler: () => void;
  type?: 'normal' | 'primary';
  style?: StyleProp<ViewStyle>;
  /** Of a normal button. */
  fontSize?: number;
}

/** One of the ways on from a finished step. */
export function Button({ text, handler, type = 'normal', style, fontSize = 16 }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  if (type === 'normal') {
    return (
      <Touchable
        hitSlop={3}
        style={[styles.frame, style]}
        accessibilityRole="button"
        onPress={handler}
      >
        <Text style={[styles.text, { fontSize: ScreenScale.fontSize(fontSize) }]}>{text}</Text>
      </Touchable>
    );
  }
  return (
    <TouchableOpacity accessibilityRole="button" onPress={handler}>
      <LinearGradient {...theme.colors.gradientColor} style={[styles.frame, style]}>
        <Text style={[styles.text, styles.primary]}>{text}</Text>
      </LinearGradient>
    </TouchableOpacity>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    frame: {
      width: 348,
      maxWidth: '100%',
      height: 39,
      marginBottom: 10,
      borderRadius: 95,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { fontSize: ScreenScale.fontSize(16), color: colors.qk_primaryColor },
    primary: { color: colors.qk_depthBgInfoColor },
  });
}
