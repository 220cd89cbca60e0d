/*
 * Draws a pressable button with an icon above its title, for the row of choices under the scan
 * area. It keeps no state: icon, words and action all come from the caller.
 */
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { IconFont, type IconFontProps } from '../../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  title: string;
  iconConfig: IconFontProps;
  onPress: () => void;
}

/** One way to hand over a payment code. */
export function ScanFooterItem({ title, iconConfig, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.item} accessibilityRole="button" onPress={onPress}>
      <IconFont {...iconConfig} />
      <Text style={styles.title}>{title}</Text>
    </TouchableOpacity>
  );
}

/**
 * Because of flex 1 the items share their row equally: two get half the width each, a single one
 * all of it.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    item: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    title: { ...text.note, marginTop: 6, fontWeight: 'bold', color: colors.qk_primaryColor },
  });
}
