import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import { askCouponCount } from '../askCouponCount';
import type { Coupon } from '../Coupon';
import { CouponCard } from '../CouponCard';
import type { CommonSelectCouponsStore } from './CommonSelectCouponsStore';

interface Props {
  store: CommonSelectCouponsStore;
  coupon: Coupon;
}

/** A coupon with how many of it are chosen: a tap takes one or none, the number more. */
export const CouponsItemCell = observer(function CouponsItemCell({ store, coupon }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = store.numOf(coupon);
  const askCount = () =>
    askCouponCount(t('singlePeoSendNumber'), num, (count) => store.setNum(coupon, count));
  return (
    <CouponCard coupon={coupon} onPress={() => store.setNum(coupon, num ? 0 : 1)}>
      <View style={styles.row}>
        <IconFont
          name={num ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
          size={19}
          color={num ? '#FF584D' : '#C8C8C8'}
        />
        <Text style={styles.text}>{num ? t('alreadySel') : t('notChosen')}</Text>
        <Touchable
          style={styles.count}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={t('singlePeoSendNumber')}
          onPress={askCount}
        >
          <Text style={styles.number}>{`${num} ${t('couponsUnit')}`}</Text>
          <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
    </CouponCard>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 14,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    text: text.note,
    count: { flexDirection: 'row', alignItems: 'center', gap: 6, marginLeft: 'auto' },
    number: { ...text.body, color: colors.qk_primaryColor },
  });
}
