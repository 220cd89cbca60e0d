import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { isSaleBill } from '../isSaleBill';

/** Whoever fetches ordered goods may have paid for them without naming the order: that lies on his balance. */
export const BalanceOffer = observer(function BalanceOffer(props: { page: BillPayingScreenStore }) {
  const { page } = props;
  const { bill, payingStore } = page;
  const styles = withPropsStyles(useTheme(), getStyles);
  const model = page.customPayModels.find(({ type }) => type === BillCustomPayModelType.balancePay);
  if (!isSaleBill(bill) || !bill.isDelivery || !model) return null;
  if (PayModeUtl.isDeduction(model.payMode)) return null;
  const money = Math.min(bill.storedPayment.spendable(model.type), payingStore.dueMoney);
  if (money <= 0) return null;
  return (
    <Touchable
      hitSlop={10}
      // Its place is kept: what lies below doesn't move under the finger.
      style={[styles.offer, model.value > 0 && styles.taken]}
      disabled={model.value > 0}
      accessibilityRole="button"
      onPress={() => page.fillStoredMoney(model)}
    >
      <Text style={styles.text}>{t('payWithBalance', { money: moneyText(money) })}</Text>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    offer: {
      marginTop: 6,
      paddingVertical: 6,
      paddingHorizontal: 14,
      borderWidth: 1,
      borderRadius: 18,
      borderColor: colors.qk_primaryColor,
    },
    taken: { opacity: 0 },
    text: { ...texts(theme).body, color: colors.qk_primaryColor },
  });
}
