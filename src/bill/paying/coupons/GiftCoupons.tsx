import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { type GiftCouponsProps, GiftCouponsRow } from './GiftCouponsRow';

/** The coupons of the sale by their names. */
export const GiftCoupons = observer(function GiftCoupons(props: GiftCouponsProps) {
  const { giftCoupons, givenCoupons } = props.payingStore;
  const styles = withPropsStyles(useTheme(), getStyles);
  const given = givenCoupons.map(({ id, title }) => ({ key: id, title, shopNameTrans: '' }));
  const coupons = [...giftCoupons, ...given];
  if (!coupons.length) return null;
  return (
    <View style={styles.card}>
      <GiftCouponsRow {...props} />
      {coupons.map(({ key, title, shopNameTrans }) => (
        <View key={key} style={styles.row}>
          <Text style={styles.name} numberOfLines={1}>
            {title}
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
      paddingBottom: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
    },
    name: { ...text.body, flexShrink: 1, fontWeight: '600', color: colors.qk_primaryInfoColor },
    shops: { ...text.caption, flexShrink: 1 },
  });
}
