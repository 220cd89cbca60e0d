/*
 * Lays out a glyph or picture and a text field in one underlined row. The caller holds the text
 * and hears of edits through onChangeText, which goes to the field with the other picked
 * properties as it is.
 */
import type { ComponentProps } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { SecretTextInput } from '../../components/form/SecretTextInput';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';

type InputProps = ComponentProps<typeof SecretTextInput>;

interface Props
  extends Pick<InputProps, 'type' | 'autoComplete' | 'returnKeyType' | 'onSubmitEditing'> {
  hint: string;
  value: string;
  onChangeText: (text: string) => void;
  /**
   * Wins over icon if both are given. Its own size and colour replace the row's defaults, since it
   * is spread after them.
   */
  iconConfig?: IconFontProps;
  /** A picture in place of the glyph. */
  icon?: ImageSourcePropType;
  /**
   * When set, the text reaches the field through secretValue alone and value stays undefined;
   * otherwise both carry it.
   */
  secureTextEntry?: boolean;
}

/** One row of a login form. */
export function InputItem({
  hint,
  value,
  iconConfig,
  icon,
  secureTextEntry = false,
  ...input
}: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      {iconConfig ? (
        <IconFont size={20} color={colors.qk_tertiaryInfoColor} {...iconConfig} />
      ) : (
        icon && <Image source={icon} style={styles.icon} />
      )}
      <SecretTextInput
        {...input}
        style={styles.input}
        placeholder={hint}
        value={secureTextEntry ? undefined : value}
        secret={secureTextEntry}
        secretValue={value}
      />
    </View>
  );
}

/**
 * The picture is as large as the glyph's default of 20, so the texts of different rows line up.
 */
function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      height: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    icon: { width: 20, height: 20 },
    input: { flex: 1 },
  });
}
