/*
 * Shows the rounded unit price of a line, and for sold goods the discount beside it, as one
 * button. A press wraps the line in an editor and a PriceEntry and puts the number pad for them
 * into a popup. The confirmed price leaves through onChange, so whoever shows the line decides
 * whether it is taken.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { discountTag } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { billKind } from '../billKinds';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { mayEditPrice } from '../grid/goodsPrice';
import { PriceEntry } from './PriceEntry';
import { PricePad } from './PricePad';

interface Props {
  item: BillDetailItem;
  billStore: PickerEditorStore;
  /** An error refuses the price. */
  onChange: (realPrice: number) => unknown;
}

/** What a piece of the line costs, and at what discount. A press opens the number pad for both. */
export const BillPriceEditItem = observer(function BillPriceEditItem(props: Props) {
  const { item, billStore, onChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Depends on the quantity too, so it is worked out at each render. Without the right the price
  // stays readable, but loses its underline and can't be pressed.
  const isEditable = mayEditPrice(billStore, item.goodsItem, item.num);
  // A kind of bill that doesn't say whether it sells counts as one that doesn't, which hides the
  // discount here and in the pad.
  const { isSold = false } = billKind(billStore.billType);
  const price = moneyText(item.roundRealPrice);

  function edit() {
    // Made at the press and not while rendering: PriceEntry remembers the price at that moment as
    // the one to return to when the field is emptied, and keeps what is typed while the popup is
    // open.
    const entry = new PriceEntry(new BillDetailEditorStore(item, billStore), onChange);
    PopupHost.show(<PricePad entry={entry} hasDiscount={isSold} />, {
      containerStyle: { justifyContent: 'center', alignItems: 'center' },
    });
  }

  return (
    <Touchable
      style={styles.row}
      hitSlop={10}
      accessibilityRole="button"
      accessibilityLabel={`${t('unitPrice')} ${price}`}
      disabled={!isEditable}
      onPress={edit}
    >
      <Text style={[styles.price, isEditable && styles.editable]}>{price}</Text>
      {isSold && stores.commonStore.billShowDiscount ? (
        <Text style={styles.discount}>{discountTag(item.showDiscount)}</Text>
      ) : null}
    </Touchable>
  );
});

/**
 * On a screen with two pixels a point the border is 1 wide, so the 13 of the text and two borders
 * fill the height of 15.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    price: {
      ...texts(theme).value,
      fontWeight: '600',
    },
    editable: { textDecorationLine: 'underline' },
    discount: {
      height: 15,
      paddingHorizontal: 3,
      borderRadius: 2,
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderColor: colors.qk_redColor,
      fontSize: 11,
      lineHeight: 13,
      color: colors.qk_redColor,
    },
  });
}
