import { observer } from 'mobx-react-lite';
import { type ComponentProps, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BillSubType } from '../../bill/BillSubType';
import { invalidateRecord } from '../../bill/history/finance/invalidateRecord';
import { collectPayment } from '../../bill/paying/settle/collectPayment';
import { showcaseOrder } from '../../bill/showcase/showcaseOrder';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { UserConfirmKeyMap, userAlert } from '../../components/popup/userAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { usePrintKey } from '../../print/usePrintKey';
import { jumpToConsumer, jumpToSupplier } from '../jumpHelper';
import { PartyPaymentType } from '../PartyPaymentType';
import type { CustomerPayRecordsType } from './CustomerPayRecordsType';
import { PayRecordsDetailStore } from './PayRecordsDetailStore';

interface Params {
  billType: CustomerPayRecordsType;
  billId: number;
  /** Whoever opened it allows nothing but reading. */
  disabledEdit?: boolean;
}

/** One payment: what it was, its paper, its change and its end. */
export const PayRecordsDetailV3Screen = observer(function PayRecordsDetailV3Screen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { billType, billId, disabledEdit = false } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PayRecordsDetailStore(billType, Number(billId)));
  const { kind } = store;
  const { compId = 0, ver, vxCaption, createdDate } = store.main;

  const { unread } = useReading(() => store.load());

  const renew = useRenewal(() => store.load());

  useEffect(() => EventBus.on(EventTypes.SYNC_RCBILL, renew), [renew]);

  const openParty = () =>
    kind === 'pay'
      ? jumpToSupplier(compId, !disabledEdit)
      : jumpToConsumer(compId, undefined, !disabledEdit);

  const openCoupons = () =>
    navigation.navigate('CoupleCouponScreen', {
      store,
      type: 2,
      onUpdate: () => store.load().catch(showError),
    });

  async function edit() {
    const { editRefusal } = store;
    if (editRefusal) return AppAlert.alert(t('hint'), t(editRefusal));
    if (!PermissionSvc.hasPermissionAndShowMessage(store.editRight)) return;
    const bill = { billId: store.billId, custId: compId };
    if (kind === 'receipt') return navigation.navigate('CollectionV2Screen', bill);
    if (kind === 'pay') {
      const type = PartyPaymentType.supplierPay;
      return navigation.navigate('CustomerPayScreen', { type, billId: store.billId });
    }
    if (store.billGivenCoupons.length) {
      const { key } = UserConfirmKeyMap.RECHARGE_EDIT;
      const docId = AppConfig.couponsStayDocId;
      const message = t('billManualChangeCoupons');
      const isSure = await userAlert({ message, key, docId }).then(
        () => true,
        () => false,
      );
      if (!isSure) return;
    }
    navigation.navigate('RechargeV2Screen', bill);
  }

  const cancel = () =>
    invalidateRecord(
      kind,
      {
        key: store.billId,
        ver,
        compId,
        containOnlinePay: store.isOnlinePay,
        isCurrShopDocuments: store.isCurrentShopBill,
        payways: store.billDetail?.payways,
      },
      () => navigation.isFocused() && navigation.goBack(),
      () => store.load(),
    );

  const payAgain = () =>
    collectPayment({
      data: store.result,
      onlineMoney: store.openMoney,
      billType: kind,
      billSubType: BillSubType.SALE,
    });

  const showcase = () =>
    showcaseOrder(
      {
        totalMoney: store.creditedMoney,
        totalNum: 0,
        customer: vxCaption?.compId ?? '',
        createdDate,
      },
      'rechargeDetails',
    );

  const print = () =>
    BillPrintSvc.printBill({ printType: 'bill', billType: kind, id: store.billId });
  usePrintKey(() => store.billDetail && print());

  const canPay = store.openMoney > 0 && !store.isCancellation && store.isCurrentShopBill;
  const actions = [
    {
      isOffered: canPay && !disabledEdit,
      icon: 'ic_pay' as const,
      title: t('payAgain'),
      run: payAgain,
    },
    {
      isOffered: store.canShowOrderShowcase,
      icon: 'danju-shaidan' as const,
      title: t('showcaseOrder'),
      run: showcase,
    },
    {
      isOffered: true,
      icon: 'danju-dayin' as const,
      title: t('print'),
      run: print,
    },
    {
      isOffered: store.isOpen && !disabledEdit,
      icon: 'ui_edit' as const,
      title: t('edit'),
      run: edit,
    },
    {
      isOffered: store.isOpen && !disabledEdit,
      icon: 'ic_delete' as const,
      title: t('cancelBill'),
      run: cancel,
    },
  ].filter(({ isOffered }) => isOffered);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('payRecordDetails')}
        navigationRightItem={store.billDetail && store.changes ? t('changeRecord') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('SaleBillModifyRecordScreen', {
            id: store.billId,
            model: store.changes,
          })
        }
      />
      {store.billDetail ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            {store.isCancellation ? (
              <Text style={styles.cancelled}>{t('billCancelled')}</Text>
            ) : null}
            {store.items.map((rows) => (
              <View key={rows[0].title} style={styles.group}>
                {rows.map(({ title, value, isParty, isMoney, isCoupons, icon }) => (
                  <FormEditorCell
                    key={title}
                    title={title}
                    value={value}
                    valueStyle={isMoney && styles.money}
                    accessoryView={icon && <AccountIcon iconType={icon} style={styles.icon} />}
                    readOnly={!isParty && !isCoupons}
                    onPress={isParty ? openParty : isCoupons ? openCoupons : undefined}
                    showSeparator
                  />
                ))}
              </View>
            ))}
          </ScrollView>
          <Actions actions={actions} />
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});

interface Action {
  icon: ComponentProps<typeof IconFont>['name'];
  title: string;
  run: () => unknown;
}

function Actions({ actions }: { actions: Action[] }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingBottom: bottom }]}>
      {actions.map(({ icon, title, run }) => (
        <DebouncedTouchable
          key={title}
          style={styles.action}
          accessibilityRole="button"
          onPress={() => run()}
        >
          <IconFont name={icon} size={18} color={colors.qk_primaryInfoColor} />
          <Text style={styles.actionText}>{title}</Text>
        </DebouncedTouchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: { marginTop: 10 },
    money: text.amount,
    icon: { marginLeft: 6 },
    cancelled: { ...text.name, marginTop: 12, textAlign: 'center', color: colors.qk_redColor },
    bar: {
      flexDirection: 'row',
      justifyContent: 'flex-end',
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    action: { minWidth: 76, height: 54, alignItems: 'center', justifyContent: 'center', gap: 4 },
    actionText: text.caption,
  });
}
