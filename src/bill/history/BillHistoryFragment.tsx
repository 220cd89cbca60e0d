import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import type { DateBounds } from '../../components/filter/dateBounds';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SwipeRow } from '../../components/list/SwipeRow';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { cancelSavedBill } from '../refund/cancelSavedBill';
import type { BillHistoryCoreStore } from './BillHistoryCoreStore';
import type { SumBarItem } from './BillHistoryFooterBar';
import type { BillHistoryRow } from './BillHistoryRow';
import { BillQueryApi } from './BillQueryApi';
import { HistoryPage } from './HistoryPage';
import { OrderBillHistoryCell } from './OrderBillHistoryCell';
import { PaySumPopup } from './PaySumPopup';

export interface HistoryOpening {
  date?: DateBounds;
  /** Everything that one customer bought, whenever it was. */
  isFromBuyRecords?: boolean;
  /** Conditions that hold whatever the user chooses. */
  passedFilterParam?: ListParams;
  /** With it the list is there to choose a purchase, whose lines it gets. */
  backHandler?: (lines: Json[]) => void;
}

interface Props {
  store: BillHistoryCoreStore;
  billSubType: BillSubType;
  navigation: ScreenProps['navigation'];
  opening: HistoryOpening;
}

const CHANGES = [
  EventTypes.SYNC_PUR_ORDER_DELIVER,
  EventTypes.SYNC_SALE_ORDER_DETAILS,
  EventTypes.SYNC_SALE_BY_REFUND,
  EventTypes.SYNC_PURCHASE,
];

const kinds = {
  [BillType.SALE]: {
    right: Features.sale.invalidate,
    detailRoute: 'SaleBillDetailsV2Screen',
    placeholder: 'searchSaleBills',
    autoTypes: ['billNo', 'customer', 'tenantSpu'],
  },
  [BillType.PURCHASE]: {
    right: Features.purchase.invalidate,
    detailRoute: 'PurchaseDetailsScreen',
    placeholder: 'searchPurchaseBills',
    autoTypes: ['billNo', 'provider', 'tenantSpu'],
  },
} as const;

/** The saved bills of a kind: a tap opens one, a swipe cancels it. */
export const BillHistoryFragment = observer(function BillHistoryFragment(props: Props) {
  const { store: container, billSubType, navigation, opening } = props;
  const { billType } = container;
  const { right, detailRoute, placeholder, autoTypes } = kinds[billType];
  const { colors } = useTheme();
  const [store] = useState(() => {
    const own = container.getStore(billSubType);
    own.setPassedFilterParam(opening.passedFilterParam);
    own.setIsFromBuyRecords(Boolean(opening.isFromBuyRecords));
    own.setOuterInjectDate(opening.date);
    return own;
  });

  useEffect(() => {
    container.storeMap.set(billSubType, store);
    const reload = () => store.reload().catch(() => undefined);
    for (const change of CHANGES) EventBus.on(change, reload);
    return () => {
      for (const change of CHANGES) EventBus.off(change, reload);
      if (container.storeMap.get(billSubType) === store) container.storeMap.delete(billSubType);
    };
  }, [container, billSubType, store]);

  async function choose({ key }: BillHistoryRow) {
    try {
      const { data } = await withLoading(() =>
        BillQueryApi.loadOrderDetail({ wrapper: true, jsonParam: { isPend: 0, id: key } }),
      );
      navigation.goBack();
      opening.backHandler?.(data.details);
    } catch (error) {
      showError(error);
    }
  }

  async function showAccounts({ title }: SumBarItem) {
    try {
      const { data } = await withLoading(() =>
        BillQueryApi.loadBillSum({ jsonParam: store.requestParams() }),
      );
      PaySumPopup.show({ title, accounts: data?.rows ?? [] });
    } catch (error) {
      showError(error);
    }
  }

  const isPicker = Boolean(opening.backHandler);
  const mayCancel = !isPicker && stores.commonStore.hasPermission(right);

  function renderItem({ item }: { item: BillHistoryRow }) {
    const cancel = {
      text: t('cancelBill'),
      backgroundColor: colors.qk_redColor,
      onPress: () => cancelSavedBill(billType, item),
    };
    return (
      <SwipeRow rightActions={[cancel]} disabled={!mayCancel || item.invalid}>
        <TouchableOpacity
          activeOpacity={0.7}
          accessibilityRole="button"
          testID="history-bill"
          onPress={() =>
            isPicker ? choose(item) : navigation.navigate(detailRoute, { billId: item.key })
          }
        >
          <OrderBillHistoryCell billInfo={item} />
        </TouchableOpacity>
      </SwipeRow>
    );
  }

  return (
    <HistoryPage
      store={store}
      navigation={navigation}
      placeholder={t(placeholder)}
      searchHistoryKey={`${billType}History`}
      autoTypes={autoTypes}
      estimatedItemSize={118}
      sections={store.sections}
      renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
      renderItem={renderItem}
      showDetailHandler={showAccounts}
    />
  );
});

function DayHeader({ day }: { day: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.day}>{day}</Text>;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    day: {
      ...texts(theme).note,
      paddingHorizontal: 16,
      paddingVertical: 6,
      backgroundColor: theme.colors.qk_primaryBackgroundColor,
    },
  });
}
