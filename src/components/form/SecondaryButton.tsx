import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { IconFont } from '../icons/IconFont';
import type { IconName } from '../icons/IconFontSet';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { ConfirmButtonProps } from './ConfirmButton';
import { DebouncedTouchable } from './DebouncedTouchable';
import { savePress, unlessRefused } from './endEditing';

interface Props extends Omit<ConfirmButtonProps, 'title' | 'onClick' | 'isOutlined'> {
  text?: string;
  icon?: IconName;
  /** Within a row or a card. */
  isSmall?: boolean;
  accessibilityLabel?: string;
  /** What stands in it besides. */
  children?: ReactNode;
}

/** Every button but the one that a page is about. */
export function SecondaryButton(props: Props) {
  const { text, icon, isSmall, disabled, accessibilityHint, style } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <DebouncedTouchable
      style={[styles.button, isSmall && styles.small, disabled && styles.disabled, style]}
      hitSlop={isSmall ? 7 : undefined}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={props.accessibilityLabel ?? text}
      accessibilityHint={accessibilityHint}
      {...savePress}
      onPressIn={() => {
        savePress.onPressIn();
        props.onPressIn?.();
      }}
      onPress={() => unlessRefused(() => props.onPress?.(), props.onRefused)}
    >
      {icon ? <IconFont name={icon} size={18} color={theme.colors.qk_secondaryInfoColor} /> : null}
      {text ? (
        <FittingText style={[styles.text, isSmall && styles.smallText]}>{text}</FittingText>
      ) : null}
      {props.children}
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    button: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      paddingHorizontal: 12,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    small: { height: 30, minWidth: 60, paddingHorizontal: 14, borderRadius: 15 },
    disabled: { opacity: 0.45 },
    text: { ...text.name, flexShrink: 1 },
    smallText: { ...text.note, color: colors.qk_secondaryInfoColor },
  });
}
