/*
 * Draws one line of a bill in the editor: picture, name with its marks, colour and size, then
 * provider and remark if there are any, and the figures at the end. What describes the goods comes
 * from item.goodsItem, while quantity and remark belong to the line itself. As an observer the
 * cell draws again when observable values that it read change. BillEditorRow gets the handlers for
 * pressing and deleting.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { variantText } from '../../core/texts/variantText';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { BillEditorRow } from './BillEditorRow';
import { LineFigures } from './LineFigures';
import { type LineMark, LineMarks } from './LineMarks';

interface Props {
  item: BillDetailItem;
  marks: readonly LineMark[];
  backgroundColor?: string;
  /** There is room for columns. */
  isWide?: boolean;
  /**
   * Puts the bare quantity, such as "× 3", in place of LineFigures; isWide then has no effect.
   */
  hidesPrice?: boolean;
  /**
   * When it is missing or empty, its line is left out and takes no room.
   */
  providerName?: string;
  /**
   * May be missing, unlike onDelete, and is handed to the row as it is.
   */
  onPress?: () => void;
  onDelete: () => void;
}

/** A line of a bill: one colour and size with its price and quantity. */
export const BillEditorDetailItemCell = observer(function BillEditorDetailItemCell(props: Props) {
  const { item, marks, backgroundColor, isWide, hidesPrice, providerName } = props;
  const { onPress, onDelete } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docId, name, code, colorName, sizeName } = item.goodsItem;
  // Only the first of several ids is shown: "12,15" gives "12". docId has to be a string here; an
  // empty one gives an empty id.
  const [picture] = docId.split(',');
  return (
    <BillEditorRow
      testID="bill-line"
      style={styles.row}
      backgroundColor={backgroundColor}
      onPress={onPress}
      onDelete={onDelete}
    >
      <KZImageView
        name={name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURL(picture)}
        userInteractionEnabled={false}
      />
      <View style={styles.goods}>
        <View style={styles.titleLine}>
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
          <LineMarks marks={marks} />
        </View>
        <Text style={styles.variant} numberOfLines={1}>
          {variantText(colorName, sizeName, code)}
        </Text>
        {providerName ? (
          <Text style={styles.variant} numberOfLines={1}>
            {providerName}
          </Text>
        ) : null}
        {item.rem ? (
          <Text style={styles.rem} numberOfLines={1}>
            {item.rem}
          </Text>
        ) : null}
      </View>
      {hidesPrice ? (
        <Text style={styles.num}>{`× ${item.num}`}</Text>
      ) : (
        <LineFigures item={item} isWide={isWide} />
      )}
    </BillEditorRow>
  );
});

/**
 * `goods` takes the width that picture and figures leave. Inside it the name may shrink, so that a
 * long one is cut off instead of pushing the marks out of the row.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 66,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 46, height: 46, borderRadius: 6 },
    goods: { flex: 1, gap: 3 },
    titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    name: { ...text.value, flexShrink: 1, fontWeight: '500' },
    variant: text.note,
    num: { ...text.value, fontWeight: '600' },
    rem: { ...text.caption, color: colors.qk_orangeColor },
  });
}
