import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { FLOATING_ROOM } from '../../components/list/floatingRoom';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { type Coupon, CouponSending, CouponState } from './Coupon';
import { CouponCard } from './CouponCard';
import type { CouponListStore } from './CouponListStore';

interface Props {
  store: CouponListStore;
  coupon: Coupon;
  onPress: () => void;
  onCopy: () => void;
  onStop: () => void;
  onGiveOut: () => void;
  onShare: () => void;
}

/** A kind of coupon in the shop's list, with what can be done with it. */
export const CouponRow = observer(function CouponRow(props: Props) {
  const { store, coupon, onPress, onCopy, onStop, onGiveOut, onShare } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const isUsable = coupon.flag === CouponState.inForce || coupon.flag === CouponState.coming;
  const isClaimed = coupon.sendType === CouponSending.claimed;
  const { mayChange = true } = coupon;
  if (store.managerMode) {
    const isSelected = store.ticked.has(coupon);
    return (
      <TouchableOpacity
        style={[styles.row, styles.ticked]}
        accessibilityRole="checkbox"
        aria-checked={isSelected}
        disabled={!mayChange}
        onPress={() => store.ticked.toggle(coupon)}
      >
        <Tick isOn={isSelected} isFixed={!mayChange} />
        <View style={styles.grow}>
          <CouponCard coupon={coupon} isFaded={!mayChange} />
        </View>
      </TouchableOpacity>
    );
  }

  const stop = { text: t('stopUsing'), onPress: onStop };
  return (
    <View style={styles.row}>
      <SwipeRow rightActions={isUsable && mayChange ? [stop] : []}>
        <CouponCard coupon={coupon} isFaded={!isUsable} onPress={onPress}>
          <View style={styles.options}>
            <Option title={t('copy')} onPress={onCopy} />
            {isUsable ? (
              <Option
                title={t(isClaimed ? 'share' : 'giveOutCoupon')}
                onPress={isClaimed ? onShare : onGiveOut}
              />
            ) : null}
          </View>
        </CouponCard>
      </SwipeRow>
    </View>
  );
});

function Option({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.option} hitSlop={7} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.optionText}>{title}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: { marginHorizontal: 10, marginTop: 10 },
    ticked: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    grow: { flex: 1 },
    options: {
      flexDirection: 'row',
      gap: 12,
      paddingLeft: 14,
      paddingRight: FLOATING_ROOM - 10,
      paddingVertical: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    option: {
      minWidth: 64,
      height: 30,
      paddingHorizontal: 12,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderRadius: 15,
      borderColor: colors.qk_primarySeparatorColor,
    },
    optionText: texts(theme).body,
  });
}
