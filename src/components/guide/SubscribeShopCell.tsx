/*
 * Draws one shop as a row that can be ticked. It keeps no state of its own: the tick and the
 * checkbox state both come from `selected`, and a press only hands the item back. The tick moves
 * once the owner has changed its selection and passed it down again.
 */
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { SubscribedShop } from './SubscribeShopStore';

interface Props {
  item: SubscribedShop;
  selected: boolean;
  /**
   * Without a handler a press changes nothing, though the row can still be touched.
   */
  onSelectedStateChange?: (item: SubscribedShop) => void;
}

export function SubscribeShopCell({ item, selected, onSelectedStateChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      aria-checked={selected}
      onPress={() => onSelectedStateChange?.(item)}
    >
      <Text style={styles.name}>{item.name}</Text>
      <Tick isOn={selected} />
    </TouchableOpacity>
  );
}

/**
 * The name may shrink, so a long one gives way to the tick.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 44,
      paddingHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.value, flexShrink: 1 },
  });
}
