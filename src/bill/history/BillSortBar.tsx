import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { type SortItem, SortStatus } from './SortItem';

interface Props {
  options: readonly SortItem[];
  onItemStatusChanged: (option: SortItem) => void;
  /** What stands before them. */
  children?: ReactNode;
}

/** In which order a list stands, above it. */
export function BillSortBar({ options, onItemStatusChanged, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.bar}
      contentContainerStyle={styles.content}
    >
      {children}
      {options.map((option) => (
        <Touchable
          key={option.key}
          style={styles.option}
          accessibilityRole="button"
          aria-selected={option.enable}
          aria-pressed={option.enable}
          onPress={() => onItemStatusChanged(option)}
        >
          <Text style={[styles.title, option.enable && styles.chosen]}>
            {t(option.title)}
            {option.enable ? (option.status === SortStatus.ascending ? ' ↑' : ' ↓') : ''}
          </Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: { flexGrow: 0, backgroundColor: colors.qk_secondaryBackgroundColor },
    content: { flexGrow: 1, paddingHorizontal: 8 },
    option: {
      flexGrow: 1,
      minWidth: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 8,
    },
    title: text.note,
    chosen: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
