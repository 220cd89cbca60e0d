import { Text, TouchableOpacity, View } from 'react-native';
import type { BillRow } from '../../bill/history/BillRow';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DateUtl } from '../../core/numbers/DateUtl';
import { GotFigures } from '../list/GotFigures';
import { gotRowStyles } from '../list/gotRowStyles';

/** A purchase in the shop's own books. */
export function GotPurchaseRow({ item, onPress }: { item: BillRow; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), gotRowStyles);
  const { billNo, proDate, totalNum, totalMoney } = item;
  return (
    <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
      <View style={styles.content}>
        <Text style={styles.name}>{`#${billNo}`}</Text>
        <Text style={styles.note}>{DateUtl.dateText(proDate)}</Text>
      </View>
      <GotFigures num={totalNum} money={totalMoney} />
    </TouchableOpacity>
  );
}
