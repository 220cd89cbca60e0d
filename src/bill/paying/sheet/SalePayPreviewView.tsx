import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { GiftCouponsRow } from '../coupons/GiftCouponsRow';
import { isSaleBill } from '../isSaleBill';
import { Locked, PayBar } from '../PayBar';
import { PayingSummary } from '../PayingSummary';
import { Repayment } from '../Repayment';
import { SalePayingStore } from '../SalePayingStore';
import { PaymentChips } from './PaymentChips';
import { SalePayTools } from './SalePayTools';
import { StoredDeductionSwitch } from './StoredDeductionSwitch';

interface Props extends Pick<ScreenProps, 'navigation'> {
  page: BillPayingScreenStore;
  onPay: (letsRestOff: boolean) => void;
  /** Opens what only the page has: vouchers, older bills and cash back. */
  onMore: () => void;
}

/** What is due, what pays it, and the button that does. */
export const SalePayPreviewView = observer(function SalePayPreviewView(props: Props) {
  const { page, navigation, onPay, onMore } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bill, payingStore } = page;
  return (
    <View style={styles.column}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <PayingSummary page={page} />
        <Locked page={page}>
          <PaymentChips page={page} />
          {isSaleBill(bill) ? <StoredDeductions bill={bill} /> : null}
          <Deductions page={page} />
          {payingStore instanceof SalePayingStore ? (
            <GiftCouponsRow payingStore={payingStore} navigation={navigation} />
          ) : null}
          {isSaleBill(bill) ? <Repayment bill={bill} /> : null}
          <SalePayTools page={page} onMore={onMore} />
        </Locked>
      </ScrollView>
      <PayBar page={page} onPay={onPay} />
    </View>
  );
});

/** The customer's money that pays by the shop's rule, not by a typed amount. */
const StoredDeductions = observer(function StoredDeductions({ bill }: { bill: SaleEditorStore }) {
  const { storedPayment } = bill;
  const { balancePay, storedGiftPay } = BillCustomPayModelType;
  return [balancePay, storedGiftPay].map((type) => {
    const model = storedPayment.models.find((one) => one.type === type);
    if (!model || !PayModeUtl.isDeduction(model.payMode)) return null;
    return (
      <StoredDeductionSwitch
        key={type}
        title={model.title}
        money={storedPayment.deductionOf(type)}
        enable={storedPayment.isOn(type)}
        onToggle={(isOn) => storedPayment.turn(type, isOn)}
      />
    );
  });
});

const Deductions = observer(function Deductions({ page }: Pick<Props, 'page'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bill } = page;
  const sale = isSaleBill(bill) ? bill : undefined;
  const rows = [
    [t('Check of certificate'), -(sale?.vouchers.money ?? 0)],
    [t('scoreDeduction'), -(sale?.scorePayment.paid.money ?? 0)],
    [t('eraseMoney'), -bill.favorMoney],
    [t('otherCost'), bill.otherCost],
  ] as const;
  return rows
    .filter(([, money]) => money)
    .map(([title, money]) => (
      <View key={title} style={styles.row}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.money}>{moneyText(money)}</Text>
      </View>
    ));
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    column: { flexGrow: 1, flexShrink: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    title: text.body,
    money: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
