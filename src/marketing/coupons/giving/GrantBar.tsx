import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { Touchable } from '../../../components/form/Touchable';
import { Tick } from '../../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import { askCouponCount } from '../askCouponCount';
import type { CouponCustomersStore } from './CouponCustomersStore';

interface Props {
  store: CouponCustomersStore;
  sendText: string;
  onSend: () => void;
}

/** Below the customers of a coupon. It alone counts them: a tick draws no other row again. */
export const GrantBar = observer(function GrantBar({ store, sendText, onSend }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isAllTicked } = store;
  const askCount = () =>
    askCouponCount(t('singlePeoSendNumber'), store.grantNum, (num) => store.setGrantNum(num));
  return (
    <View style={styles.bar}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isAllTicked}
        onPress={() => store.toggleAllListedCustomers()}
      >
        <Tick isOn={isAllTicked} />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Text style={[styles.text, styles.count]} numberOfLines={1}>
        {`${t('alreadySel')} ${t('personCount', { num: store.selectedCusNum })}`}
      </Text>
      <Touchable hitSlop={10} accessibilityRole="button" onPress={askCount}>
        <Text style={[styles.text, styles.link]}>
          {t('couponsForEach', { num: store.grantNum })}
        </Text>
      </Touchable>
      <ConfirmButton style={styles.button} text={sendText} onClick={onSend} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    count: { flex: 1 },
    link: { color: colors.qk_primaryColor },
    button: { height: 40, paddingHorizontal: 24, borderRadius: 20 },
  });
}
