import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import type { SalePayingStore } from '../SalePayingStore';

/** The coupons that the customer gets for the sale, or got when it was first saved. */
export const GiftCoupons = observer(function GiftCoupons(props: { payingStore: SalePayingStore }) {
  const { giftCoupons, givenCoupons } = props.payingStore;
  const styles = withPropsStyles(useTheme(), getStyles);
  const coupons = [...giftCoupons, ...givenCoupons];
  if (!coupons.length) return null;
  return (
    <View style={styles.card}>
      <Text style={styles.title}>
        {t(giftCoupons.length ? 'saleGivesCoupons' : 'saleGaveCoupons', { num: coupons.length })}
      </Text>
      {coupons.map(({ key, title, name, shopNameTrans }) => (
        <View key={key} style={styles.row}>
          <Text style={styles.name} numberOfLines={1}>
            {title ?? name}
          </Text>
          <Text style={styles.shops} numberOfLines={1}>
            {shopNameTrans}
          </Text>
        </View>
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 8,
      marginTop: 10,
      paddingVertical: 14,
      paddingHorizontal: 25 * ScreenScale.marginScale(),
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    row: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    name: { ...text.body, flexShrink: 1, color: colors.qk_primaryColor },
    shops: { ...text.caption, flexShrink: 1 },
  });
}
