/*
 * Draws one supplier's bill as a pressable row: a sign, the name above the bill number, and the
 * figures at the end. Name and number come as pieces already split for highlighting, so the row
 * does no searching itself.
 */
import { TouchableOpacity, View } from 'react-native';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { SolidColors, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { supplierText } from '../../purchase/ticket/TicketSupplier';
import { HighlightedText } from '../HighlightedText';
import type { Highlights } from '../highlights';
import { GotFigures } from './GotFigures';
import { gotRowStyles } from './gotRowStyles';

interface Props {
  item: Highlights & { suppName?: string; totalNum?: number; totalSum?: number };
  onPress: () => void;
}

/** A wholesaler's bill to the shop. */
export function BillOfSupplierRow({ item, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), gotRowStyles);
  // `suppName` is only tested, not drawn: the visible name comes from `shopPieces`. When it is
  // undefined, the general word from `supplierText` is put before those pieces; a name that is
  // present, even an empty one, gets no such prefix.
  const { suppName, totalNum, totalSum, shopPieces, billNoPieces } = item;
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <FuncIcon
        name="danju-xiaopiao"
        backgroundColor={SolidColors.blue}
        viewSize={40}
        showShadow={false}
      />
      <View style={styles.content}>
        <HighlightedText
          style={styles.name}
          {...(suppName === undefined && { prefix: supplierText() })}
          pieces={shopPieces}
        />
        <HighlightedText style={styles.note} prefix="#" pieces={billNoPieces} />
      </View>
      <GotFigures num={totalNum} money={totalSum} />
    </TouchableOpacity>
  );
}
