import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { CouponListStore } from './CouponListStore';

interface Props {
  store: CouponListStore;
  onStop: () => void;
}

/** Below the list while several coupons are ticked. */
export const StopSeveralBar = observer(function StopSeveralBar({ store, onStop }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isAllSelected, selectedCoupons } = store;
  return (
    <View style={styles.bar}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isAllSelected}
        onPress={() => store.toggleAll()}
      >
        <Tick isOn={isAllSelected} />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Text style={styles.text}>
        {`${t('alreadySel')} ${selectedCoupons.length} ${t('couponsUnit')}`}
      </Text>
      <ConfirmButton style={styles.button} text={t('stopUsing')} onClick={onStop} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    button: { marginLeft: 'auto', height: 40, paddingHorizontal: 20, borderRadius: 20 },
  });
}
