import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { EmptyView } from '../../../components/list/EmptyView';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { leftByTyped } from '../leftByTyped';
import { SavedBillNote } from '../SavedBillNote';
import { type PaymentParams, useBillPayment } from '../useBillPayment';
import { PayEntry } from './PayEntry';
import { SalePayEditView } from './SalePayEditView';
import { SalePayPreviewView } from './SalePayPreviewView';
import { SaleSheetFrame } from './SaleSheetFrame';

/** Settles a sale over its editor: the same payment as on its page, with number keys of its own. */
export const SaleBillPayScreen = observer(function SaleBillPayScreen(
  props: ScreenProps<PaymentParams>,
) {
  const { navigation, route } = props;
  const { page, pay, reload } = useBillPayment(props);
  const [entry] = useState(() => new PayEntry(page));
  const { stage, settled, payingStore } = page;

  /** Whoever lets a customer owe something, or lets it off, says so with the pay button. */
  function confirm() {
    page.beginPress();
    entry.end();
    const open = page.restToWipe ? leftByTyped(page) : payingStore.owe;
    if (open > 0) entry.refuse(`${t('stillToPay')} ${moneyText(open)}`);
    else pay();
  }

  return (
    <SaleSheetFrame>
      <NavigationHeaderWithRoute
        navigationTitleItem={payingStore.title}
        navigationRightItem={stage === 'ready' && payingStore.noPayTitle}
        onRightClickHandler={() => {
          entry.end();
          page.clear();
        }}
      />
      {settled ? <SavedBillNote {...settled} /> : null}
      {stage === 'closed' ? (
        <EmptyView desc={t('payingNotReady')} containReload onReloadHandler={reload} />
      ) : null}
      {stage === 'ready' || stage === 'unclear' ? (
        <Columns
          left={
            <SalePayEditView
              page={page}
              entry={entry}
              onConfirm={confirm}
              onPay={(change) => pay({ change })}
            />
          }
          right={
            <SalePayPreviewView
              page={page}
              navigation={navigation}
              onPay={(letsRestOff) => {
                entry.end();
                pay({ letsRestOff });
              }}
              onMore={() =>
                navigation.replace('BillPayingScreen', { ...route.params, payment: page })
              }
            />
          }
        />
      ) : null}
    </SaleSheetFrame>
  );
});

const SIDE_BY_SIDE_FROM = 746;

/** A window may be turned or narrowed while the sheet is open. */
function Columns({ left, right }: Record<'left' | 'right', ReactNode>) {
  const isWide = useLayout().width >= SIDE_BY_SIDE_FROM;
  if (!isWide) {
    return (
      <ScrollView keyboardShouldPersistTaps="handled">
        {left}
        {right}
      </ScrollView>
    );
  }
  return (
    <View style={styles.columns}>
      <View style={styles.left}>{left}</View>
      <View style={styles.right}>{right}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  columns: { flex: 1, flexDirection: 'row', gap: 10 },
  left: { width: 428 },
  right: { flex: 1 },
});
