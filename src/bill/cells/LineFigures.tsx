import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { discountText } from '../../core/texts/discountText';
import { countText, figureText } from '../../core/texts/figureText';
import { amountText, moneyText } from '../../core/texts/moneyText';
import type { BillDetailItem } from '../editor/BillDetailItem';

interface Props {
  item: BillDetailItem;
  isWide?: boolean;
}

/** What a line costs: unit price, quantity and amount, side by side where there is room. */
export const LineFigures = observer(function LineFigures({ item, isWide }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { num, price, roundRealPrice, roundMoney, showDiscount, isGift } = item;
  const { billShowDiscount } = stores.commonStore;
  const realPrice = isGift ? 0 : roundRealPrice;
  const money = isGift ? 0 : roundMoney;
  const isReturn = num < 0;
  const isCheaper = !isGift && showDiscount < 1;
  const discount = isCheaper && billShowDiscount ? discountText(showDiscount) : '';
  const amount = (
    <Text style={[styles.amount, isWide && styles.wideAmount, isReturn && styles.returned]}>
      {moneyText(money)}
    </Text>
  );
  if (isWide) {
    return (
      <>
        <View style={styles.priceColumn}>
          <Text style={styles.price}>{amountText(realPrice)}</Text>
          {isCheaper ? (
            <Text style={styles.formerPrice}>{`${discount} ${amountText(price)}`}</Text>
          ) : null}
        </View>
        <Text style={[styles.num, isReturn && styles.returned]}>{`× ${countText(num)}`}</Text>
        {amount}
      </>
    );
  }
  return (
    <View style={styles.figures}>
      {amount}
      <Text style={styles.price}>
        {discount ? <Text style={styles.discount}>{`${discount} `}</Text> : null}
        {`${figureText(realPrice)} × `}
        <Text style={[styles.count, isReturn && styles.returned]}>{countText(num)}</Text>
      </Text>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    figures: { alignItems: 'flex-end', gap: 3 },
    amount: text.heading,
    price: { ...text.note, color: colors.qk_secondaryInfoColor },
    discount: { color: colors.qk_orangeColor },
    count: { ...text.value, fontWeight: '600' },
    returned: { color: colors.qk_blueColor },
    priceColumn: { width: 110, alignItems: 'flex-end' },
    formerPrice: text.caption,
    num: { ...text.heading, width: 64, textAlign: 'right' },
    wideAmount: { width: 110, textAlign: 'right' },
  });
}
