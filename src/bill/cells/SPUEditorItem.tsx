import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { variantText } from '../../core/texts/variantText';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { BillEditorRow } from './BillEditorRow';
import { LineFigures } from './LineFigures';
import { type LineMark, LineMarks } from './LineMarks';

interface Props {
  item: BillDetailItem;
  marks?: readonly LineMark[];
  showPrice: boolean;
  backgroundColor?: string;
  isWide?: boolean;
  onPress?: () => void;
  onDelete: () => void;
}

/** One colour and size below its style. */
export const SPUEditorItem = observer(function SPUEditorItem(props: Props) {
  const { item, marks = [], showPrice, backgroundColor, isWide, onPress, onDelete } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colorName, sizeName } = item.goodsItem;
  return (
    <BillEditorRow
      testID="bill-line"
      style={styles.row}
      backgroundColor={backgroundColor}
      onPress={onPress}
      onDelete={onDelete}
    >
      <View style={styles.goods}>
        <View style={styles.variant}>
          <Text style={styles.name} numberOfLines={1}>
            {variantText(colorName, sizeName)}
          </Text>
          <LineMarks marks={marks} />
        </View>
        {item.rem ? (
          <Text style={styles.rem} numberOfLines={1}>
            {item.rem}
          </Text>
        ) : null}
      </View>
      {showPrice ? (
        <LineFigures item={item} isWide={isWide} />
      ) : (
        <Text style={styles.num}>{`× ${item.num}`}</Text>
      )}
    </BillEditorRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingLeft: 72,
      paddingRight: 16,
      paddingVertical: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    goods: { flex: 1, gap: 3 },
    variant: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    name: { ...text.body, flexShrink: 1 },
    num: { ...text.value, fontWeight: '600' },
    rem: { ...text.caption, color: colors.qk_orangeColor },
  });
}
