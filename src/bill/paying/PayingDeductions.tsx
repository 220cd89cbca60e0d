import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyInWords, moneyText } from '../../core/texts/moneyText';
import { captioned, listed } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { amountKeyboard } from '../../platform/numberKeyboard';
import type { SettledBills } from '../editor/SettledBills';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { OnlinePayBanner } from './accounts/OnlinePayBanner';
import type { BillPayingScreenStore } from './BillPayingScreenStore';
import { ConsumerCashbackFormCell } from './cashback/ConsumerCashbackFormCell';
import { GiftCoupons } from './coupons/GiftCoupons';
import { isSaleBill } from './isSaleBill';
import { MoneyCell } from './MoneyCell';
import { PayingScoreDeductionView } from './points/PayingScoreDeductionView';
import { SalePayingStore } from './SalePayingStore';
import type { UsedVoucher } from './vouchers/VerifyCouponsStore';

interface Props {
  page: BillPayingScreenStore;
  navigation: ScreenProps['navigation'];
}

function askWhatIsTaken(page: BillPayingScreenStore) {
  const { totalSumTitle, dueMoney, repaid } = page.payingStore;
  PromptInputDialog.show({
    title: t('eraseTo'),
    subTitle: listed([
      captioned(totalSumTitle, moneyText(dueMoney)),
      ...(repaid ? [`${t('repayment')} ${moneyText(repaid)}`] : []),
    ]),
    keyboardType: amountKeyboard,
    allowNegative: false,
    onConfirm(text) {
      const refusal = page.takeOnly(Number(text));
      if (refusal) throw new Error(refusal);
    },
  });
}

/** Everything that changes the amount due, and what the sale gives the customer. */
export const PayingDeductions = observer(function PayingDeductions({ page, navigation }: Props) {
  const { bill, payingStore } = page;
  const left = plus(payingStore.dueMoney, payingStore.repaid);
  return (
    <View>
      {isSaleBill(bill) ? (
        <>
          <Vouchers page={page} bill={bill} navigation={navigation} />
          <PayingScoreDeductionView store={bill} />
          <SeparatorLine />
        </>
      ) : null}
      {page.mayWipeZero ? (
        <>
          <MoneyCell
            title={t('eraseMoney')}
            value={bill.favorMoney}
            check={(amount) => page.checkFavorMoney(amount)}
            onChange={(amount) => page.typeFavorMoney(amount)}
            onEnd={() => page.favorMoneyTyped()}
          />
          <SeparatorLine />
          <FormEditorBaseCell1
            title={t('eraseTo')}
            value={bill.favorMoney ? moneyInWords(left) : ''}
            placeholder={t('hintInputAmount')}
            onPress={() => askWhatIsTaken(page)}
          />
          <SeparatorLine />
        </>
      ) : null}
      {page.mayAddCost ? (
        <MoneyCell
          title={t('otherCost')}
          note={
            bill.laterCost
              ? t('costComesLater', { money: moneyInWords(bill.laterCost) })
              : undefined
          }
          value={bill.otherCost}
          onChange={(amount) => page.typeOtherCost(amount)}
          onEnd={() => page.otherCostTyped()}
        />
      ) : null}
      {isSaleBill(bill) ? <SaleExtras page={page} bill={bill} navigation={navigation} /> : null}
      {stores.commonStore.onlinePay.isNewService ? <OnlinePayBanner /> : null}
    </View>
  );
});

interface SaleProps extends Props {
  bill: SaleEditorStore;
}

const Vouchers = observer(function Vouchers({ page, bill, navigation }: SaleProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!bill.vouchers.mayPay || bill.salesMoney <= 0) return null;
  const num = plus(0, ...(bill.vouchers.used ?? []).map(({ useCount }) => useCount));
  const money = moneyInWords(bill.vouchers.money);

  function open() {
    navigation.navigate('VerifyCouponsScreen', {
      used: bill.vouchers.used,
      onSelected: (vouchers: UsedVoucher[]) => page.setPlatformCoupons(vouchers),
    });
  }

  return (
    <>
      <FormEditorBaseCell1
        title={t('Check of certificate')}
        value={
          num ? t('X voucher has been used, and Y yuan has been deducted', { num, money }) : ''
        }
        placeholder={t('scanOrTypeVoucher')}
        onPress={open}
      />
      {bill.vouchers.worth > 0 ? (
        <Touchable
          hitSlop={4}
          style={styles.clear}
          accessibilityRole="button"
          onPress={() => page.setPlatformCoupons([])}
        >
          <Text style={styles.clearText}>{t('clear')}</Text>
        </Touchable>
      ) : null}
      <SeparatorLine />
    </>
  );
});

const SaleExtras = observer(function SaleExtras({ page, bill, navigation }: SaleProps) {
  const { payingStore } = page;
  const { customer, isOrder, originData, type } = bill;
  const isSale = payingStore instanceof SalePayingStore;

  function onVerifySale() {
    bill.tracking.trackSaleFeatureOpen('third_party_coupon', 'select');
    navigation.navigate('VerifyBillListScreen', {
      compId: customer?.id,
      ...(type === 'edit' && { verifyBillId: originData?.main.finIoId }),
      billIds: bill.verifySaleInfo.billIds,
      onSelected: (chosen: SettledBills) => page.setVerifiedBills(chosen),
    });
  }

  return (
    <>
      {isSale && customer && !isOrder ? (
        <>
          <SeparatorLine />
          <FormEditorBaseCell1
            title={t('settleEarlierBills')}
            extraTitle={payingStore.billBalance}
            value={payingStore.verifyBalance}
            placeholder={t('notChosen')}
            onPress={onVerifySale}
          />
        </>
      ) : null}
      {bill.cashBack.isOffered ? (
        <>
          <SeparatorLine />
          <ConsumerCashbackFormCell
            giveBilledCash={bill.cashBack.isGiven}
            billedCashAmount={bill.cashBack.amount}
            billedCashCalcProcessDigest={bill.cashBack.digest}
            onValueChange={(isGiven) => bill.cashBack.give(isGiven)}
          />
        </>
      ) : null}
      {page.showScoreSwitch ? (
        <>
          <SeparatorLine />
          <FormSwitchCell
            title={t('saleEarnsScore')}
            value={bill.generateScore}
            onValueChange={(isEarned) =>
              runInAction(() => {
                bill.generateScore = isEarned;
              })
            }
          />
        </>
      ) : null}
      {isSale ? <GiftCoupons payingStore={payingStore} navigation={navigation} /> : null}
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    clear: {
      height: 36,
      alignItems: 'flex-end',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    clearText: { ...text.body, color: colors.qk_primaryColor },
  });
}
