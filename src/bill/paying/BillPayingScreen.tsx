import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { EmptyView } from '../../components/list/EmptyView';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPayingScreenStore, type PaidBill } from './BillPayingScreenStore';
import { leaveSettledBill, type SuccessParams } from './leaveSettledBill';
import { PayingAccounts } from './PayingAccounts';
import { PayingDeductions } from './PayingDeductions';
import { PayingSummary } from './PayingSummary';
import { SavedBillNote } from './SavedBillNote';
import type { PaidOff } from './settle/settleBill';

interface Params extends PaidBill, SuccessParams {
  title?: string;
}

const TWO_COLUMNS_FROM = 900;

const scrolling = {
  keyboardShouldPersistTaps: 'handled',
  bottomOffset: KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET,
} as const;

/** Settles a bill: how it is paid, and the save. */
export const BillPayingScreen = observer(function BillPayingScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { params } = route;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isWide = useLayout().width >= TWO_COLUMNS_FROM;
  const [page] = useState(() => new BillPayingScreenStore(params, () => navigation.isFocused()));

  const [goOn] = useState(() => (bill?: PaidOff) => {
    if (bill) leaveSettledBill(bill, { navigation, route });
  });

  // The next page has to open also when the network goes with the last answer.
  useEffect(() => {
    import('../success/BillSuccessScreen').catch(() => undefined);
  }, []);

  useEffect(() => {
    const open = async () => goOn(await page.refresh());
    let wasCovered = false;
    const stopBlur = navigation.addListener('blur', () => {
      wasCovered = true;
    });
    const stopFocus = navigation.addListener('focus', () => {
      if (wasCovered) open();
      wasCovered = false;
    });
    // The bill is read while it is saved: leaving would take its payment away.
    const stopLeaving = navigation.addListener('beforeRemove', (event) => {
      if (page.isBusy) event.preventDefault();
    });
    open();
    return () => {
      stopLeaving();
      stopBlur();
      stopFocus();
      page.close();
    };
  }, [navigation, page, goOn]);

  async function pay(change?: number) {
    const settled = await page.onPayingConfirm();
    if (settled) settled.data.change = change;
    goOn(settled);
  }

  const { stage, settled, payingStore } = page;
  const isPaying = stage === 'ready' || stage === 'unclear';
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={payingStore.title || params.title}
        navigationRightItem={stage === 'ready' && t('noPay')}
        rightTitleStyle={styles.noPay}
        onRightClickHandler={() => page.clear()}
        enableBackToHome="ask"
      />
      {settled ? <SavedBillNote {...settled} /> : null}
      {stage === 'closed' ? (
        <EmptyView
          desc={t('payingNotReady')}
          containReload
          onReloadHandler={async () => goOn(await page.refresh())}
        />
      ) : null}
      {isPaying ? (
        <View style={[styles.content, isWide && styles.columns]}>
          {isWide ? (
            <>
              <KeyboardAwareScrollView {...scrolling} style={styles.accounts}>
                <Locked page={page}>
                  <PayingAccounts page={page} onPay={pay} />
                </Locked>
              </KeyboardAwareScrollView>
              <View style={styles.side}>
                <KeyboardAwareScrollView {...scrolling}>
                  <PayingSummary page={page} />
                  <View style={styles.gap} />
                  <Locked page={page}>
                    <PayingDeductions page={page} navigation={navigation} />
                  </Locked>
                </KeyboardAwareScrollView>
                <PayBar page={page} onPay={() => pay()} />
              </View>
            </>
          ) : (
            <>
              <KeyboardAwareScrollView {...scrolling}>
                <PayingSummary page={page} />
                <View style={styles.gap} />
                <Locked page={page}>
                  <PayingAccounts page={page} onPay={pay} />
                  <View style={styles.gap} />
                  <PayingDeductions page={page} navigation={navigation} />
                </Locked>
                <View style={styles.gap} />
              </KeyboardAwareScrollView>
              <PayBar page={page} onPay={() => pay()} />
            </>
          )}
        </View>
      ) : null}
      <CustomKeyboardToolbar />
    </View>
  );
});

interface PageProps {
  page: BillPayingScreenStore;
}

/** A bill that may be saved already must stay as it was sent. */
const Locked = observer(function Locked(props: PageProps & { children: ReactNode }) {
  const isLocked = props.page.stage === 'unclear';
  const style = isLocked && ({ opacity: 0.5, pointerEvents: 'none' } as const);
  return <View style={style}>{props.children}</View>;
});

const PayBar = observer(function PayBar({ page, onPay }: PageProps & { onPay: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { payingStore, bill, stage } = page;
  const isUnclear = stage === 'unclear';
  // Stored money and vouchers pay too.
  const paid = plus(bill.totalMoney, bill.balance);
  const isOnCredit = !paid && bill.totalMoney > 0 && !bill.isReturn;
  const title = isOnCredit ? t('confirmOnCredit') : payingStore.confirmButtonTitle;
  const money = moneyText(isOnCredit ? bill.totalMoney : paid);
  return (
    <View style={[styles.bar, { paddingBottom: bottom + 10 }]}>
      {isUnclear ? <Text style={styles.unclear}>{t('saveUnclearMessage')}</Text> : null}
      <ConfirmButton
        style={styles.confirm}
        text={isUnclear ? t('confirmAgain') : `${title} ${money}`}
        onPress={onPay}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    noPay: { color: colors.qk_redColor },
    content: { flex: 1 },
    columns: { flexDirection: 'row', gap: 12, padding: 12 },
    accounts: { flex: 1, borderRadius: 12 },
    side: { width: 420, borderRadius: 12, overflow: 'hidden' },
    gap: { height: 10 },
    bar: {
      gap: 10,
      paddingTop: 10,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    unclear: { ...text.note, lineHeight: 19, color: colors.qk_redColor },
    confirm: { height: 52, borderRadius: 26 },
  });
}
