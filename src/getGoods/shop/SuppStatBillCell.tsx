import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { piecesText } from '../../core/texts/piecesText';
import { sumText } from '../boughtFigures';
import { HighlightedText } from '../HighlightedText';
import type { Highlights } from '../highlights';
import type { TicketOfShop } from './GetGoodsShopDetailStore';

interface Props {
  item: TicketOfShop & Highlights;
  onPress: () => void;
}

/** One of his bills, in the card of its day. */
export function SuppStatBillCell({ item, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.strip} accessibilityRole="button" onPress={onPress}>
      <View style={styles.column}>
        <Text style={styles.name} numberOfLines={1}>
          {item.vxCaption?.shopId}
        </Text>
        <HighlightedText style={styles.note} prefix="#" pieces={item.billNoPieces} />
        {item.rem ? <HighlightedText style={styles.note} pieces={item.remarkPieces} /> : null}
      </View>
      <View style={styles.figures}>
        <Text style={styles.num}>{piecesText(item.totalNum)}</Text>
        <Text style={styles.money}>{sumText(item.totalMoney)}</Text>
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    strip: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 14,
      paddingVertical: 10,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderRightWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    column: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    figures: { alignItems: 'flex-end', gap: 4 },
    num: text.body,
    money: {
      ...text.body,
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
  });
}
