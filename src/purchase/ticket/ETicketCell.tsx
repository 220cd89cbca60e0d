/*
 * Draws one receipt row: an icon, the supplier, the kind of receipt, its number and the figures
 * from TicketFigures. The colour of the icon tells the kind and its shape tells whether parcelFlag
 * is set, so the two vary independently. A press anywhere on the row goes to onPress.
 */
import { Text, TouchableOpacity, View } from 'react-native';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { SolidColors, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';
import type { TicketRow } from './TicketApiSvc';
import { TicketFigures } from './TicketFigures';
import { supplierText } from './TicketSupplier';
import { ticketCellStyles } from './ticketCellStyles';

/**
 * Keyed by the receipt's type; entry 1 must stay, as it also serves as the fallback.
 */
const TYPES: Record<string, { title: TextKey; color: string }> = {
  1: { title: 'saleReceipt', color: SolidColors.purple },
  2: { title: 'orderReceipt', color: SolidColors.blue },
  3: { title: 'deliveryReceipt', color: SolidColors.green },
};

interface Props {
  item: TicketRow;
  onPress: () => void;
}

/** A supplier's receipt in the list. */
export function ETicketCell({ item, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), ticketCellStyles);
  // A type that is missing or not listed, such as 7, is shown like type 1 instead of failing on
  // the destructuring.
  const { title, color } = TYPES[item.type ?? ''] ?? TYPES[1];
  const icon = item.parcelFlag ? 'ic_delivery' : 'danju-xiaopiao';
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <FuncIcon name={icon} backgroundColor={color} viewSize={40} showShadow={false} />
      <View style={styles.content}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={2}>
            {supplierText(item.suppName)}
          </Text>
          <Text style={styles.tag}>{t(title)}</Text>
        </View>
        <Text style={styles.note} numberOfLines={1}>
          {item.billNo}
        </Text>
        <TicketFigures item={item} />
      </View>
    </TouchableOpacity>
  );
}
