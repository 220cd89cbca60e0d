import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { HeaderStep } from '../../components/guide/newbie/HeaderStep';
import { EmptyView } from '../../components/list/EmptyView';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { inShop } from '../../staff/shops/inShop';
import { Locked, PayBar } from './PayBar';
import { PayingAccounts } from './PayingAccounts';
import { PayingDeductions } from './PayingDeductions';
import { PayingSummary } from './PayingSummary';
import { SavedBillNote } from './SavedBillNote';
import { type PaymentParams, useBillPayment } from './useBillPayment';

const TWO_COLUMNS_FROM = 900;

const scrolling = {
  keyboardShouldPersistTaps: 'handled',
  bottomOffset: KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET,
} as const;

/** Settles a bill: how it is paid, and the save. */
export const BillPayingScreen = observer(function BillPayingScreen(
  props: ScreenProps<PaymentParams>,
) {
  const { navigation, route } = props;
  const isWide = useLayout().width >= TWO_COLUMNS_FROM;
  const { page, pay, reload } = useBillPayment(props);

  const { stage, settled, payingStore } = page;
  const isPaying = stage === 'ready' || stage === 'unclear';
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={inShop(payingStore.title || route.params.title)}
        navigationRightItem={
          stage === 'ready' && (
            <HeaderStep
              text={payingStore.noPayTitle}
              taskStepKey={payingStore.noPayStep}
              autoDone
            />
          )
        }
        onRightClickHandler={() => page.clear()}
        enableBackToHome="ask"
      />
      {settled ? <SavedBillNote {...settled} /> : null}
      {stage === 'closed' ? (
        <EmptyView desc={t('payingNotReady')} containReload onReloadHandler={reload} />
      ) : null}
      {isPaying ? (
        <View style={[styles.content, isWide && styles.columns]}>
          {isWide ? (
            <>
              <KeyboardAwareScrollView {...scrolling} style={styles.accounts}>
                <Locked page={page}>
                  <PayingAccounts page={page} onPay={(change) => pay({ change })} />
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
                <PayBar page={page} onPay={(letsRestOff) => pay({ letsRestOff })} />
              </View>
            </>
          ) : (
            <>
              <KeyboardAwareScrollView {...scrolling}>
                <PayingSummary page={page} />
                <View style={styles.gap} />
                <Locked page={page}>
                  <PayingAccounts page={page} onPay={(change) => pay({ change })} />
                  <View style={styles.gap} />
                  <PayingDeductions page={page} navigation={navigation} />
                </Locked>
                <View style={styles.gap} />
              </KeyboardAwareScrollView>
              <PayBar page={page} onPay={(letsRestOff) => pay({ letsRestOff })} />
            </>
          )}
        </View>
      ) : null}
      <CustomKeyboardToolbar />
    </Page>
  );
});

const styles = StyleSheet.create({
  content: { flex: 1 },
  columns: { flexDirection: 'row', gap: 12, padding: 12 },
  accounts: { flex: 1, borderRadius: 12 },
  side: { width: 420, borderRadius: 12, overflow: 'hidden' },
  gap: { height: 10 },
});
