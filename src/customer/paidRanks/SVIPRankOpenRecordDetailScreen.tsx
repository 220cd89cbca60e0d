import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { collectPayment } from '../../bill/paying/settle/collectPayment';
import { onlinePayIcon } from '../../bill/payment/onlinePayIcon';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { awaitsTopUp } from '../../bill/refund/awaitsTopUp';
import { cancelQuestion } from '../../bill/refund/cancelQuestion';
import { SecurityCodePrompt } from '../../bill/refund/SecurityCodePrompt';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { writtenDays } from '../../core/texts/writtenDay';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShapeButton } from '../cardLists/ShapeButton';
import { SVIPBillCancellationModal } from './SVIPBillCancellationModal';
import { SVIPRankItemView } from './SVIPRankItemView';
import { SVIPRankRecordDetailStore } from './SVIPRankRecordDetailStore';

interface Params {
  orderId: number;
  refreshListHander?: () => void;
}

/** The bill that sold a rank: its online part can still be paid, and it can be cancelled. */
export const SVIPRankOpenRecordDetailScreen = observer(function SVIPRankOpenRecordDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { orderId = 0, refreshListHander } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SVIPRankRecordDetailStore(orderId));
  const { emptiness, renew } = useReading(() => store.initialLoad());
  const { orderData, openMoney, hasOnlinePay, hasPaidOnline, seen } = store;

  // It can be cancelled from the word that says that it is unpaid.
  useEffect(() => EventBus.on(EventTypes.SYNC_RCBILL, renew), [renew]);

  function leave() {
    refreshListHander?.();
    if (navigation.isFocused()) navigation.goBack();
  }

  async function collect() {
    const online = { data: store.result, onlineMoney: openMoney };
    const bill = { billType: BillType.OPEN_SVIP, billSubType: BillSubType.SALE };
    if (await collectPayment({ ...online, ...bill })) leave();
  }

  async function cancelBill() {
    if (!ScanPayGuard.allowScanRecordRefund(hasOnlinePay)) return;
    const securityCode = hasPaidOnline ? await SecurityCodePrompt.show() : undefined;
    if (hasPaidOnline && !securityCode) return;
    const reply = await store.deleteBill(seen, securityCode);
    function finish() {
      Toast.show(t('billCancelled'));
      leave();
    }
    if (awaitsTopUp(String(orderId), reply, finish)) return;
    if (reply.code) throw new Error(reply.msg);
    finish();
  }

  async function askToCancel() {
    const right = Features.vip.svip_record_disable;
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    const { shopId } = stores.commonStore;
    // Where a server doesn't name the shop, it says itself whose bill it is.
    if (Number(orderData?.main.shopId ?? shopId) !== shopId) {
      Toast.show(t('pleaseSwitchShopToControl'));
      return;
    }
    if (!(await ScanPayGuard.checkScanRecordRefund(hasOnlinePay))) return;
    // Whoever has decided otherwise is asked anew the next time.
    store.setReclaimBenefits(true);
    const question = hasPaidOnline ? 'cancelBillAndRefund' : 'isSureCancelBill';
    SVIPBillCancellationModal.show({
      store,
      title: cancelQuestion(question, { ...orderData, compId: orderData?.main.compId }),
      onConfirm: () => cancelBill().catch(showError),
    });
  }

  const { main } = orderData ?? {};
  const rows: [string, string | undefined][] = main
    ? [
        [t('billno'), main.flag < 0 ? `${main.billNo} (${t('voided')})` : main.billNo],
        [t('customer'), seenCustomer(main.vxCaption?.compId)],
        [t('paidRank'), main.svipName],
        [t('rankPeriod'), main.svipTo ? writtenDays(main.svipFrom, main.svipTo) : t('cardUnpaid')],
        [t('money'), moneyText(main.totalMoney)],
        [t('payway'), store.payway],
        [t('businessTime'), DateUtl.dateText(main.proDate)],
        [t('operator'), main.vxCaption?.ownerId],
        [t('remark'), main.rem],
      ]
    : [];

  const wallet = onlinePayIcon(orderData?.payways ?? []);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('detailPage')} />
      {main ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            <SeparatorLine height={10} transparent />
            {rows
              .filter(([, value]) => value)
              .map(([title, value]) => (
                <FormEditorCell
                  key={title}
                  title={title}
                  value={value}
                  accessoryView={
                    title === t('payway') &&
                    wallet && <AccountIcon iconType={wallet} style={styles.wallet} />
                  }
                  readOnly
                  showSeparator
                />
              ))}
            <View style={styles.benefits}>
              <SVIPRankItemView rank={{ ...main, name: main.svipName }} />
            </View>
          </ScrollView>
          {main.flag < 0 ? null : (
            <View style={styles.footer}>
              <ShapeButton
                style={styles.cancel}
                title={t('cancellation')}
                onPress={() => askToCancel().catch(showError)}
              />
              {openMoney ? (
                <ConfirmButton
                  style={styles.collect}
                  text={`${t('collectMoney')} ${moneyText(openMoney)}`}
                  onClick={() => collect().catch(showError)}
                />
              ) : null}
            </View>
          )}
        </DuoContentSafeAreaView>
      ) : (
        emptiness
      )}
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    wallet: { marginLeft: 6 },
    benefits: { paddingHorizontal: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    footer: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
    cancel: { height: 44, minWidth: 88, borderRadius: 22 },
    collect: { flex: 1 },
  });
}
