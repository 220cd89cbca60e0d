import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { DebouncedTouchable } from './DebouncedTouchable';
import { savePress, unlessRefused } from './endEditing';
import { SecondaryButton } from './SecondaryButton';

export interface ConfirmButtonProps {
  text?: string;
  onClick?: () => void;
  title?: string;
  onPress?: () => void;
  /** A press begins, by whichever means: the field that is being typed in still has the focus. */
  onPressIn?: () => void;
  disabled?: boolean;
  /** It stands beside the main one. */
  isOutlined?: boolean;
  accessibilityHint?: string;
  /** The press ended an entry that was refused, and does nothing else: the page may say more about it. */
  onRefused?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** The main button at the end of a form or sheet. */
export function ConfirmButton(props: ConfirmButtonProps) {
  const { text, onClick, title, onPress, disabled, isOutlined, accessibilityHint, style } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const caption = text ?? title;
  if (isOutlined) return <SecondaryButton {...props} text={caption} onPress={onClick ?? onPress} />;
  return (
    <DebouncedTouchable
      style={[styles.button, disabled && styles.disabled, style]}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={caption}
      accessibilityHint={accessibilityHint}
      {...savePress}
      onPressIn={() => {
        savePress.onPressIn();
        props.onPressIn?.();
      }}
      onPress={() => unlessRefused(() => (onClick ?? onPress)?.(), props.onRefused)}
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
