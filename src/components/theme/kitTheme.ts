import { StyleSheet } from 'react-native';
import type { Theme } from './ThemeKit';

/** Sizes and colours that alerts, sheets and option groups share. */
export function kitTheme({ colors }: Theme) {
  return {
    radius_xs: 4,
    h_spacing_xs: 4,
    h_spacing_lg: 20,
    v_spacing_xs: 8,
    v_spacing_sm: 16,
    v_spacing_md: 24,
    list_lg: 52,
    fill_base: colors.qk_popupPrimaryBackgroundColor,
    border_color: colors.qk_popBorderColor,
    color_text_disabled: colors.qk_quaternaryInfoColor,

    alert_width_container: 315,
    alert_fontSize_primaryButton: 15,
    alert_color_primaryButton: colors.qk_primaryColor,
    alert_fontSize_button: 15,
    alert_color_button: colors.qk_primaryInfoColor,
    alert_layout_bottom: 'space-between' as 'space-between' | 'right',
    alert_borderRadius_input: 4,
    alert_fill_input: colors.qk_quaternaryBackgroundColor,
    alert_borderWidth_input: 0,
    alert_borderBottomWidth_content: StyleSheet.hairlineWidth,

    actionSheet_fill: 'transparent',
    actionSheet_marginBottom: 12,
    actionSheet_marginHorizontal: 12,
    actionSheet_borderRadius: 14,
    actionSheet_color_message: colors.qk_tertiaryInfoColor,
    actionSheet_fontSize_message: 13,
    actionSheet_fontSize_option: 16,
    actionSheet_color_option: colors.qk_primaryInfoColor,
    actionSheet_color_option_destructive: colors.qk_redColor,
    actionSheet_fill_bottomContent_background: colors.qk_popupPrimaryBackgroundColor,

    check_color: colors.qk_primaryColor,
    uncheck_color: colors.qk_quaternaryInfoColor,
    check_color_disabled: colors.qk_secondaryButtonBorderColor,
  };
}
