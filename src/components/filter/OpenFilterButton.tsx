import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { t } from '../../core/texts/i18n';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  /** Coloured: the panel narrows the list. */
  isFiltered?: boolean;
  /** Only the icon, where other icons or long names of filters need the room. */
  isShort?: boolean;
  onPress: () => void;
  children?: ReactNode;
}

/** Opens the panel beside a list, and looks the same above each. */
export function OpenFilterButton({ isFiltered = false, isShort, onPress, children }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const color = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  return (
    <TouchableOpacity
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={t('filter')}
      aria-selected={isFiltered}
      aria-pressed={isFiltered}
      onPress={onPress}
    >
      {isShort ? null : <Text style={[styles.text, { color }]}>{t('filter')}</Text>}
      <IconFont name="ic_filter" size={16} color={color} />
      {children}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    text: texts(theme).note,
  });
}
