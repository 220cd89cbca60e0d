import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { ChainSupplierRow } from './SelectProviderStore';

interface Props {
  item: ChainSupplierRow;
  onItemSelected?: (item: ChainSupplierRow) => void;
}

/** A supplier to choose. */
export function ProviderItemCell({ item, onItemSelected }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="button"
      onPress={() => onItemSelected?.(item)}
    >
      <Text style={styles.name} numberOfLines={1}>
        {item.name}
      </Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: {
      height: 50,
      justifyContent: 'center',
      paddingHorizontal: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    name: texts(theme).name,
  });
}
