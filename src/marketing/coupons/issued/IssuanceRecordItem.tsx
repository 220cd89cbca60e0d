import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { Tick } from '../../../components/icons/Tick';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import { CouponUsageStatus } from '../held/CouponUsageStatus';
import { CouponStatus, type IssuedCoupon } from '../held/HeldCoupon';
import { channelText } from '../held/heldCouponTexts';
import type { IssuanceRecordStore } from './IssuanceRecordStore';

interface Props {
  store: IssuanceRecordStore;
  item: IssuedCoupon;
  /** The user may cancel customers' coupons. */
  deleteCouponPermission: boolean;
  onCancel: () => void;
}

/** A coupon in a customer's hands: whose it is, how he got it and whether he used it. */
export const IssuanceRecordItem = observer(function IssuanceRecordItem(props: Props) {
  const { store, item, deleteCouponPermission, onCancel } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const received = [DateUtl.dateText(item.receiveDate), channelText(item.receiveChannel)];
  const lines = [
    [t('phone'), item.mobile || '--'],
    [t('couponReceived'), received.filter(Boolean).join('  ')],
    [t('validTo'), DateUtl.dateText(item.endDate)],
    ...(item.usedBillNo ? [[t('usedOnBill'), item.usedBillNo]] : []),
  ];
  const card = (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.name} numberOfLines={1}>
          {item.custName}
        </Text>
        <CouponUsageStatus status={item.flag} />
      </View>
      {lines.map(([label, text]) => (
        <Text key={label} style={styles.line}>
          {captioned(label)}
          <Text style={styles.text}>{text}</Text>
        </Text>
      ))}
    </View>
  );
  if (store.isBatchSelecting) {
    const isSelected = store.ticked.has(item);
    return (
      <Touchable
        style={[styles.row, styles.ticked]}
        accessibilityRole="checkbox"
        accessibilityLabel={item.custName}
        aria-checked={isSelected}
        onPress={() => store.ticked.toggle(item)}
      >
        <Tick isOn={isSelected} />
        <View style={styles.grow}>{card}</View>
      </Touchable>
    );
  }
  const cancel = { text: t('cancellation'), onPress: onCancel };
  return (
    <View style={styles.row}>
      <SwipeRow
        rightActions={[cancel]}
        disabled={!deleteCouponPermission || item.flag !== CouponStatus.Unused}
      >
        {card}
      </SwipeRow>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { marginHorizontal: 10, marginTop: 10 },
    ticked: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    grow: { flex: 1 },
    card: {
      gap: 8,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
    name: { ...text.heading, flexShrink: 1 },
    line: text.note,
    text: { color: colors.qk_primaryInfoColor },
  });
}
