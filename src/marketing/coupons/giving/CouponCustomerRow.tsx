import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { HighlightText } from '../../../components/form/HighlightText';
import { IconFont } from '../../../components/icons/IconFont';
import { Tick } from '../../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { couponsText } from '../../../core/texts/couponsText';
import { HIDDEN } from '../../../core/texts/hidden';
import { t } from '../../../core/texts/i18n';
import { counted } from '../../../core/texts/punctuation';
import type { CouponCustomer, CouponCustomersStore } from './CouponCustomersStore';

/** The name, with the phone for who may see it. */
function titleOf({ name, mobile }: CouponCustomer) {
  const phone = PermissionSvc.hasPermission(Features.customer.checkPhone) ? mobile : HIDDEN;
  return phone ? name + counted(phone) : name;
}

interface Props {
  store: CouponCustomersStore;
  customer: CouponCustomer;
}

/** A customer who can be ticked for a coupon. */
export const CouponCustomerRow = observer(function CouponCustomerRow({ store, customer }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isTicked = store.ticked.has(customer);
  const { omcFlag, vipId, couponNum } = customer;
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      aria-checked={isTicked}
      onPress={() => store.ticked.toggle(customer)}
    >
      <Tick isOn={isTicked} />
      <HighlightText
        style={styles.title}
        text={titleOf(customer)}
        keyword={store.searchToken.trim()}
        numberOfLines={1}
      />
      {omcFlag || vipId ? (
        <IconFont name="ic_vip_card" size={18} color={colors.qk_primaryColor} />
      ) : null}
      {couponNum ? (
        <Text style={styles.had}>{`${t('sent')} ${couponsText(couponNum)}`}</Text>
      ) : null}
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.name, flexShrink: 1 },
    had: { ...text.note, marginLeft: 'auto' },
  });
}
