/*
 * Draws a line of a bill as a card that can be swiped, with the price and quantity open to change
 * in place. It holds no state of its own: it renders from the observed item, and changes go out
 * through the callbacks. Typed and stepped quantities share onNumChange, which takes a function
 * instead of a number, so that a caller who runs the changes in turn can apply each to what the
 * one before left.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { type SwipeAction, SwipeRow } from '../../components/list/SwipeRow';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { mentionError } from '../../components/popup/mentionError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stepped } from '../../core/numbers/stepped';
import { t } from '../../core/texts/i18n';
import { variantText } from '../../core/texts/variantText';
import { type LineMark, LineMarks } from '../cells/LineMarks';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { shownNum, takesMinus } from '../editor/enteredNum';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { seesPrice } from '../grid/goodsPrice';
import { BillPriceEditItem } from './BillPriceEditItem';

interface Props {
  item: BillDetailItem;
  /**
   * A gift wears a badge on its picture, shows no price and takes no typed minus.
   */
  isGift: boolean;
  billStore: PickerEditorStore;
  marks?: readonly LineMark[];
  /**
   * Lies over the theme's own background of the row; without it that one stays.
   */
  backgroundColor?: string;
  /** What a swipe uncovers beside the way to delete the line. */
  actions?: SwipeAction[];
  /** Gets what makes the new quantity out of the one that counts by then. An error refuses it. */
  onNumChange: (next: (num: number) => number) => Promise<void>;
  /** Gets the new unit price. An error refuses it. */
  onPriceChange: (realPrice: number) => unknown;
  /**
   * Without it the names can't be pressed, while price, quantity and swipe still work.
   */
  onPress?: () => void;
  /**
   * Runs as soon as the uncovered action is pressed; the card asks no question first.
   */
  onDelete: () => void;
}

/** A line whose price and quantity are changed where it stands. */
export const LineCard = observer(function LineCard(props: Props) {
  const { item, isGift, billStore, marks = [], backgroundColor, actions = [] } = props;
  // Typing 7 hands over a function that gives 7 whatever stood there. A step works on the number
  // it is given: at 3, two quick steps of 1 make 4 and then 5, where a number fixed at the press
  // could be 4 twice. A refused step is mentioned by the card itself, while the promise of a typed
  // number goes back to the field.
  const { onNumChange, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // docId can hold several ids parted by commas, and the picture is that of the first. An empty
  // text still splits into one empty part, so the call gets a string.
  const { docId, name, code, colorName, sizeName, unitName } = item.goodsItem;
  // Names both the number field and the stepper. Goods without a colour or size leave no double
  // space, as empty parts are dropped before joining.
  const title = [name, colorName, sizeName, t('quantity')].filter(Boolean).join(' ');
  // Comes after the caller's actions, so a line can be deleted even where none are given.
  const remove = {
    text: t('delete'),
    onPress: props.onDelete,
  };
  // The price is left out for gifts and for those who may not see it. The flexible space after it
  // then takes the room, which keeps the quantity at the right edge.
  return (
    <View style={styles.card}>
      <SwipeRow rightActions={[...actions, remove]}>
        <View style={[styles.row, backgroundColor ? { backgroundColor } : null]} testID="bill-line">
          <View>
            <KZImageView
              name={name}
              style={styles.picture}
              source={getUrlFromAllByHeight.docURL(docId.split(',')[0])}
              userInteractionEnabled={false}
            />
            {isGift ? <Text style={styles.gift}>{t('gift')}</Text> : null}
          </View>
          <View style={styles.content}>
            <TouchableOpacity accessibilityRole="button" disabled={!onPress} onPress={onPress}>
              <View style={styles.titleLine}>
                <Text style={styles.name} numberOfLines={1}>
                  {name}
                </Text>
                <LineMarks marks={marks} />
              </View>
              <Text style={styles.variant} numberOfLines={1}>
                {variantText(colorName, sizeName, code)}
              </Text>
              {item.rem ? (
                <Text style={styles.rem} numberOfLines={1}>
                  {item.rem}
                </Text>
              ) : null}
            </TouchableOpacity>
            <View style={styles.entries}>
              {isGift || !seesPrice(billStore, item.goodsItem) ? null : (
                <BillPriceEditItem
                  item={item}
                  billStore={billStore}
                  onChange={props.onPriceChange}
                />
              )}
              <View style={styles.space} />
              <NumberField
                title={title}
                style={styles.num}
                value={shownNum(billStore, item.num)}
                unit={unitName}
                negativeEnable={!isGift && takesMinus(billStore)}
                onChange={(typed) => onNumChange(() => typed)}
              />
              <Stepper
                title={title}
                onValueChange={(by) => onNumChange((num) => stepped(num, by)).catch(mentionError)}
              />
            </View>
          </View>
        </View>
      </SwipeRow>
    </View>
  );
});

/**
 * The badge of a gift is as wide as the picture and has its corner radius, so the two must change
 * together. The name may shrink, so a long one is cut before it pushes the marks out. The card
 * hides what overflows, which rounds the corners of the swiped actions too.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: { marginTop: 10, marginHorizontal: 10, borderRadius: 8, overflow: 'hidden' },
    row: {
      minHeight: 80,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      padding: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 60, height: 60, borderRadius: 6 },
    gift: {
      position: 'absolute',
      bottom: 0,
      width: 60,
      height: 16,
      borderBottomLeftRadius: 6,
      borderBottomRightRadius: 6,
      overflow: 'hidden',
      textAlign: 'center',
      fontSize: 11,
      lineHeight: 16,
      color: '#222222',
      backgroundColor: colors.qk_yellowColor,
    },
    content: { flex: 1 },
    titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    name: { ...text.value, flexShrink: 1, fontWeight: '500' },
    variant: text.note,
    rem: { ...text.caption, color: colors.qk_orangeColor },
    entries: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    space: { flex: 1 },
    num: { width: 56 },
  });
}
