/*
 * Draws a bill as a card with two lines: number, tag and change above, date and remaining stock
 * below. It holds no state; a press is handed to the parent.
 */
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Label } from '../../../components/form/Label';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';

interface Props {
  /**
   * Unlike in SKUCell, num carries its own sign here: 4 is shown as '+4', while -4 and 0 are shown
   * as they are.
   */
  item: { billNo: string; tag: string; num: number; remainNum: number; bizDate: string };
  /**
   * Without it the card is disabled, so it gives no feedback to a touch.
   */
  onPress?: () => void;
}

/** A bill that changed the stock of goods. */
export function SPUCell({ item, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.card} disabled={!onPress} onPress={onPress}>
      <View style={styles.line}>
        <Text style={styles.billNo} numberOfLines={1}>
          {item.billNo}
        </Text>
        <View style={styles.tag}>
          <Text style={styles.tagText}>{item.tag}</Text>
        </View>
        <Text style={styles.num}>{item.num > 0 ? `+${item.num}` : item.num}</Text>
      </View>
      <View style={styles.line}>
        <Label type="date" value={item.bizDate} style={styles.date} />
        <Text style={styles.remain}>{captioned(t('storageDelivery'), item.remainNum, ':')}</Text>
      </View>
    </TouchableOpacity>
  );
}

/**
 * The card's height grows with the screen scale, while the tag keeps its 20, with a radius of half
 * of that for round ends.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // In the upper line only billNo may shrink: a long number is cut to one line, and the tag and
  // the change keep their room. The automatic left margin of num pushes it to the right edge. In
  // the lower line the date takes the free width and does the same for the remaining stock.
  return StyleSheet.create({
    card: {
      height: 70 * ScreenScale.heightScale(),
      marginTop: 8,
      marginHorizontal: 12,
      paddingHorizontal: 12,
      justifyContent: 'center',
      gap: 6,
      borderWidth: StyleSheet.hairlineWidth,
      borderRadius: 8,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    billNo: { ...text.name, flexShrink: 1, fontWeight: '500' },
    tag: {
      height: 20,
      paddingHorizontal: 8,
      borderRadius: 10,
      justifyContent: 'center',
      backgroundColor: colors.qk_grayTagColor,
    },
    tagText: { ...text.caption, color: colors.qk_depthBgInfoColor },
    num: {
      ...text.amount,
      marginLeft: 'auto',
    },
    date: { ...text.caption, flex: 1, fontSize: ScreenScale.fontSize(11) },
    remain: text.note,
  });
}
