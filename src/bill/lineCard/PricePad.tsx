import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isDiscountMeant } from '../../components/form/isDiscountMeant';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { otherWayRound } from '../../core/texts/writtenDiscount';
import { KEYBOARD_SIZE, NumberKeyboard } from '../paying/sheet/NumberKeyboard';
import { PadField } from '../paying/sheet/PadField';
import type { PriceEntry, PriceField } from './PriceEntry';

const FIELDS: [PriceField, TextKey][] = [
  ['realPrice', 'unitPrice'],
  ['discount', 'discountPercent'],
];

interface Props {
  entry: PriceEntry;
  /** Only what is sold has one. */
  hasDiscount: boolean;
}

/** Number keys for the price and the discount of a line. */
export const PricePad = observer(function PricePad({ entry, hasDiscount }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);

  async function confirm() {
    const isTyped = entry.current === 'discount' && !entry.isNew;
    const isMeant = !isTyped || (await isDiscountMeant(entry.paidPercent));
    if (isMeant && (await entry.confirm())) popup.close();
  }

  return (
    <View style={styles.pad}>
      {FIELDS.slice(0, hasDiscount ? 2 : 1).map(([field, title]) => (
        <View key={field} style={styles.row}>
          <Text style={styles.title}>
            {field === 'discount' ? `${t(title)} ${otherWayRound(entry.paidPercent)}` : t(title)}
          </Text>
          <PadField
            title={t(title)}
            text={entry.textOf(field)}
            isNew={entry.isNew}
            isWhole={field === 'realPrice' && !stores.commonStore.priceScale}
            isCurrent={field === entry.current}
            autoFocus={field === entry.current}
            onFocus={() => entry.choose(field)}
            onChangeText={(text, replacesAll) => entry.change(text, replacesAll)}
            onSubmitEditing={confirm}
          />
        </View>
      ))}
      <NumberKeyboard
        title={entry.goodsName}
        error={entry.error}
        refusals={entry.refusals}
        onKey={(key) => entry.press(key)}
        onDelete={() => entry.erase()}
        onClear={() => entry.clear()}
        onConfirm={confirm}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    pad: {
      width: KEYBOARD_SIZE.width,
      maxWidth: '100%',
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: { height: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20 },
    title: { ...texts(theme).value, color: colors.qk_tertiaryInfoColor },
  });
}
