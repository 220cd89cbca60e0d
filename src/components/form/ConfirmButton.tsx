import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { DebouncedTouchable } from './DebouncedTouchable';

interface Props {
  text?: string;
  onClick?: () => void;
  title?: string;
  onPress?: () => void;
  disabled?: boolean;
  accessibilityHint?: string;
  style?: StyleProp<ViewStyle>;
}

/** The main button at the end of a form or sheet. */
export function ConfirmButton(props: Props) {
  const { text, onClick, title, onPress, disabled, accessibilityHint, style } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const caption = text ?? title;
  return (
    <DebouncedTouchable
      style={[styles.button, disabled && styles.disabled, style]}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={caption}
      accessibilityHint={accessibilityHint}
      onPress={onClick ?? onPress}
    >
      <LinearGradient {...theme.colors.gradientColor} style={StyleSheet.absoluteFill} />
      <FittingText style={styles.text}>{caption}</FittingText>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    button: {
      height: 44,
      paddingHorizontal: 8,
      borderRadius: 22,
      overflow: 'hidden',
      alignItems: 'center',
      justifyContent: 'center',
    },
    disabled: { opacity: 0.45 },
    text: { ...text.name, fontWeight: '600', color: colors.qk_depthBgInfoColor },
  });
}
