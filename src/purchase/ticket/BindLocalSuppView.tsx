/*
 * Draws a pressable strip with a label, the name of the bound supplier and an arrow. It keeps
 * nothing itself: a press goes to onPress, and a newly bound name shows once the caller passes it
 * back in as suppName.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  title?: string;
  /**
   * Blocks the press and takes the arrow away as well, so that the strip reads as plain
   * information.
   */
  disabled?: boolean;
  /**
   * Without a name the strip shows the selectSuppliers prompt, and the bound colour stays off.
   */
  suppName?: string;
  onPress: () => void;
}

/** Who somebody that sends receipts is in the shop's own books. */
export function BindLocalSuppView({ title, disabled, suppName, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      hitSlop={7}
      style={styles.strip}
      accessibilityRole="button"
      disabled={disabled}
      onPress={onPress}
    >
      <View style={styles.box}>
        <Text style={styles.title}>{title ?? t('relatedSuppliers')}</Text>
        <Text style={[styles.title, styles.supplier, suppName && styles.bound]} numberOfLines={2}>
          {suppName || t('selectSuppliers')}
        </Text>
        {disabled ? null : <IconFont name="ic_arrow_10" size={13} color="#8C8C8C" />}
      </View>
    </Touchable>
  );
}

/**
 * bound has to come last in the style array: title sets a colour too, and the later entry wins.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    strip: { minHeight: 30, paddingHorizontal: 10 },
    box: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      paddingVertical: 6,
      borderRadius: 8,
      backgroundColor: colors.qk_primaryFillColor,
    },
    title: { ...texts(theme).note, color: colors.qk_secondaryInfoColor },
    supplier: { flex: 1, textAlign: 'right' },
    bound: { color: colors.qk_primaryColor },
  });
}
