import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { Tick } from '../../components/icons/Tick';
import { DayHeader } from '../../components/list/DayHeader';
import { SwipeRow } from '../../components/list/SwipeRow';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { BillFullLine } from '../details/BillFullRecord';
import { cancelSavedBill, refundsByItself } from '../refund/cancelSavedBill';
import { mayCancelBill } from '../refund/mayCancelBill';
import type { BillHistoryRow } from './BillHistoryRow';
import { BillHistoryStore } from './BillHistoryStore';
import { BillQueryApi } from './BillQueryApi';
import { FinanceAccountSummaryFooter } from './finance/FinanceAccountSummaryFooter';
import { FinanceRecordStore } from './finance/FinanceRecordStore';
import { invalidateRecord } from './finance/invalidateRecord';
import type { HistoryListStore } from './HistoryListStore';
import { HistoryPage } from './HistoryPage';
import { LabelChoiceBar } from './LabelChoiceBar';
import { OrderBillHistoryCell } from './OrderBillHistoryCell';
import { PaySumPopup } from './PaySumPopup';
import type { SuggestionKind } from './search/SuggestionStore';

interface Props {
  store: HistoryListStore<BillHistoryRow>;
  billSubType: BillSubType;
  navigation: ScreenProps['navigation'];
  /** Who looks changes nothing: neither here nor in what he opens. */
  disabledEdit?: boolean;
  /** The list is there to choose a purchase, whose lines it gets. */
  backHandler?: (lines: BillFullLine[]) => void;
  /** Bills are chosen to print labels for their goods. */
  isChoosing?: boolean;
  /** Stands above the sums. */
  children?: ReactNode;
}

interface Kind {
  placeholder: TextKey;
  autoTypes: readonly SuggestionKind[];
  detail: (id: string | number) => [route: string, params: object];
  cancel?: { right: string; run: (row: BillHistoryRow, renew: () => Promise<unknown>) => unknown };
  /** After these the list is no longer right. */
  changes: readonly string[];
}

// A style's code may look like the number of a bill.
const SALES = ['customer', 'tenantSpu', 'billNo'] as const;
const PURCHASES = ['provider', 'tenantSpu', 'billNo'] as const;
const PAYMENTS = ['billNo', 'customer'] as const;

const { customer, provider, sale, purchase } = Features;

const sales: Kind = {
  placeholder: 'searchSaleBills',
  autoTypes: SALES,
  detail: (billId) => ['SaleBillDetailsV2Screen', { billId }],
  cancel: {
    right: sale.invalidate,
    run: (row, renew) => cancelSavedBill(BillType.SALE, row, undefined, renew),
  },
  changes: [EventTypes.SYNC_SALE_ORDER_DETAILS, EventTypes.SYNC_SALE_BY_REFUND],
};

const kinds: Partial<Record<BillSubType, Kind>> = {
  [BillSubType.SALE]: sales,
  [BillSubType.SALE_RETURN]: sales,
  [BillSubType.LINK]: sales,
  [BillSubType.SALE_ORDER]: {
    placeholder: 'searchSaleBills',
    autoTypes: SALES,
    detail: (billId) => ['OrderDetailsScreen', { key: billId }],
    changes: [EventTypes.SYNC_SALE_ORDER, EventTypes.SYNC_SALE_ORDER_DETAILS],
  },
  [BillSubType.RECHARGE_BILL]: {
    placeholder: 'searchPayments',
    autoTypes: PAYMENTS,
    detail: (billId) => ['PayRecordsDetailV3Screen', { billType: 'RECHARGE', billId }],
    cancel: {
      right: customer.chargeCancel,
      run: (row, renew) => invalidateRecord('recharge', row, undefined, renew),
    },
    changes: [EventTypes.SYNC_RCBILL],
  },
  [BillSubType.RECEIPT_BILL]: {
    placeholder: 'searchPayments',
    autoTypes: PAYMENTS,
    detail: (billId) => ['PayRecordsDetailV3Screen', { billType: 'COLLECTMONEY', billId }],
    cancel: {
      right: sale.invalidate,
      run: (row, renew) => invalidateRecord('receipt', row, undefined, renew),
    },
    changes: [EventTypes.SYNC_RCBILL],
  },
  [BillSubType.PURCHASE]: {
    placeholder: 'searchPurchaseBills',
    autoTypes: PURCHASES,
    detail: (billId) => ['PurchaseDetailsScreen', { billId }],
    cancel: {
      right: purchase.invalidate,
      run: (row, renew) => cancelSavedBill(BillType.PURCHASE, row, undefined, renew),
    },
    changes: [EventTypes.SYNC_PURCHASE, EventTypes.SYNC_PUR_ORDER_DELIVER],
  },
  [BillSubType.PURCHASE_ORDER]: {
    placeholder: 'searchPurchaseBills',
    autoTypes: PURCHASES,
    detail: (billId) => ['PurchaseOrderDetailsScreen', { key: billId }],
    changes: [EventTypes.SYNC_PURCHASE_ORDER, EventTypes.SYNC_PUR_ORDER_DELIVER],
  },
  [BillSubType.PAYMENT_BILL]: {
    placeholder: 'searchSupplierPayments',
    autoTypes: ['billNo', 'provider'],
    detail: (billId) => ['PayRecordsDetailV3Screen', { billType: 'PAYMONEY', billId }],
    cancel: {
      right: provider.payingMoney,
      run: (row, renew) => invalidateRecord('pay', row, undefined, renew),
    },
    changes: [EventTypes.SYNC_RCBILL],
  },
};

/** The saved bills of a kind: a tap opens one, a swipe cancels it. */
export const BillHistoryFragment = observer(function BillHistoryFragment(props: Props) {
  const { store, billSubType, navigation, backHandler, isChoosing, disabledEdit } = props;
  const { placeholder, autoTypes, detail, cancel, changes } = kinds[billSubType] as Kind;
  const { colors } = useTheme();
  const [chosen, setChosen] = useState<readonly string[]>([]);

  useEffect(() => {
    const reload = () => store.reload().catch(() => undefined);
    return EventBus.on(changes, reload);
  }, [changes, store]);

  async function choose({ key }: BillHistoryRow) {
    try {
      const { data } = await withLoading(() =>
        BillQueryApi.loadOrderDetail({ id: key, isPend: 0, wrapper: true }),
      );
      navigation.goBack();
      backHandler?.(data.details ?? []);
    } catch (error) {
      showError(error);
    }
  }

  const showGoods = () =>
    navigation.navigate('SaleOrderSummaryScreen', { conditions: store.requestParams() });

  async function showAccounts() {
    if (!(store instanceof BillHistoryStore)) return;
    try {
      const parts = await withLoading(() => store.moneyParts());
      PaySumPopup.show({ title: t('moneyAccount'), ...parts });
    } catch (error) {
      showError(error);
    }
  }

  const isOfPayments = store instanceof FinanceRecordStore;
  const sections = isOfPayments || store instanceof BillHistoryStore ? store.sections : undefined;
  const newestRow = (sections?.[0]?.data ?? store.dataSource)[0];
  const shown = isChoosing ? store.dataSource.map(({ key }) => String(key)) : [];
  const isAllChosen =
    store.isNoMoreData && shown.length > 0 && shown.every((key) => chosen.includes(key));

  const toggle = (key: string) =>
    setChosen(chosen.includes(key) ? chosen.filter((one) => one !== key) : [...chosen, key]);

  async function toggleAll() {
    try {
      const all = (await withLoading(() => store.loadAll())).map(({ key }) => String(key));
      const others = chosen.filter((key) => !all.includes(key));
      setChosen(isAllChosen ? others : [...others, ...all]);
    } catch (error) {
      showError(error);
    }
  }

  function printLabels() {
    if (chosen.length) navigation.navigate('BillPrintBarCodeScreen', { billIds: chosen.join() });
    else Toast.show(t('selNeedPrintBill'));
  }

  function open(row: BillHistoryRow) {
    if (isChoosing) toggle(String(row.key));
    else if (backHandler) choose(row);
    else {
      NewbieTaskManager.shared().report('createSalesBackBillSelSalesBill');
      const [route, params] = detail(row.key);
      navigation.navigate(route, disabledEdit ? { ...params, disabledEdit } : params);
    }
  }

  const isReadOnly = !cancel || disabledEdit || backHandler || isChoosing;
  const mayCancel = (row: BillHistoryRow) => {
    if (!cancel || isReadOnly) return false;
    // Nobody takes back a payment because it is his own.
    return isOfPayments
      ? PermissionSvc.hasPermission(cancel.right)
      : mayCancelBill(cancel.right, row);
  };

  function renderItem({ item }: { item: BillHistoryRow }) {
    const action = {
      text: t('cancelBill'),
      // What was paid by scan is given back on the payment's own page.
      onPress: () =>
        isOfPayments && refundsByItself(item)
          ? navigation.navigate(...detail(item.key))
          : cancel?.run(item, () => store.updateBill(item.key)),
    };
    return (
      <SwipeRow rightActions={[action]} disabled={!mayCancel(item) || item.invalid}>
        <TouchableOpacity
          style={styles.row}
          activeOpacity={0.7}
          accessibilityRole="button"
          testID="history-bill"
          onPress={() => open(item)}
        >
          {isChoosing ? (
            <View style={[styles.mark, { backgroundColor: colors.qk_secondaryBackgroundColor }]}>
              <Tick isOn={chosen.includes(String(item.key))} />
            </View>
          ) : null}
          <View style={styles.cell}>
            {item === newestRow ? (
              <NewbieTaskWrapper taskStepKey="createSalesBackBillSelSalesBill" autoDone={false}>
                <OrderBillHistoryCell billInfo={item} />
              </NewbieTaskWrapper>
            ) : (
              <OrderBillHistoryCell billInfo={item} />
            )}
          </View>
        </TouchableOpacity>
      </SwipeRow>
    );
  }

  function footer(): ReactElement | undefined {
    if (store instanceof FinanceRecordStore) return <FinanceAccountSummaryFooter store={store} />;
    if (!isChoosing) return undefined;
    return (
      <LabelChoiceBar
        count={chosen.length}
        isAllChosen={isAllChosen}
        onToggleAll={toggleAll}
        onPrint={printLabels}
      />
    );
  }

  return (
    <HistoryPage
      store={store}
      navigation={navigation}
      placeholder={t(placeholder)}
      searchHistoryKey={`${billSubType}History`}
      autoTypes={autoTypes}
      estimatedItemSize={118}
      sections={sections}
      renderSectionHeader={({ section: { key, data } }) => (
        <DayHeader
          day={key}
          sum={isOfPayments ? spaced(data.length, t('billUnit', { num: data.length })) : undefined}
        />
      )}
      renderItem={renderItem}
      extraData={isChoosing ? chosen : undefined}
      onFound={isChoosing || backHandler ? undefined : open}
      footer={footer()}
      showDetailHandler={billSubType === BillSubType.SALE_ORDER ? showGoods : showAccounts}
    >
      {props.children}
    </HistoryPage>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  mark: { justifyContent: 'center', paddingLeft: 16 },
  cell: { flex: 1 },
});
