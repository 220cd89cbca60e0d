import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { PagedList } from '../../components/list/PagedList';
import { SwipeRow } from '../../components/list/SwipeRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FilterView, IncomeExpensesStore, type InExpSection } from './IncomeExpensesStore';
import { InExpBillRow } from './InExpBillRow';
import { AccountOptions, CategoryOptions } from './InExpOptions';
import { BottomBar, DayHeader, FilterRow, MonthBar } from './InExpParts';
import type { InExpRow } from './incomeExpenseApi';

/** What the shop took in and spent in a month beside its trade. */
export const IncomeExpensesScreen = observer(function IncomeExpensesScreen({
  navigation,
  route,
}: ScreenProps<{ month?: string } | undefined>) {
  const [store] = useState(() => new IncomeExpensesStore(route?.params?.month));
  const reload = () => store.reload().catch(showError);
  const mayChange = PermissionSvc.hasPermission(Features.inExp.add);

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    stores.accountsStore.getAvailableAccountsSync();
    return EventBus.on(EventTypes.SYNC_IN_EXP, renew);
  }, [store]);

  // Categories are added and renamed on the pages above this one.
  useFocusEffect(
    useCallback(() => {
      store.loadCategories().catch(showError);
    }, [store]),
  );

  function add() {
    const refusal = t('toastNoAddInExpPermission');
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.inExp.add, refusal)) return;
    // Last month's rent would be entered once more by whoever doesn't see it.
    const onSaved = (date: string) => {
      store.setDate(date.slice(0, 7));
      reload();
    };
    navigation.navigate('IncomeExpensesEditorScreen', { onSaved });
  }

  async function cancel(bill: InExpRow) {
    if (!(await asyncConfirmAlert({ message: t('isSureCancelBill'), showCancelBtn: true }))) return;
    try {
      await store.voidBill(bill);
      Toast.success(t('billCancelled'));
    } catch (error) {
      showError(error);
    }
  }

  const renderBill = ({ item }: { item: InExpRow }) => {
    const { id, inExpType, flag } = item;
    const cancelling = {
      text: t('cancelBill'),
      onPress: () => cancel(item),
    };
    return (
      <SwipeRow disabled={!mayChange || flag === -1} rightActions={[cancelling]}>
        <InExpBillRow
          bill={item}
          onPress={() => navigation.navigate('IncomeExpensesEditorScreen', { id, inExpType })}
        />
      </SwipeRow>
    );
  };

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('incomeExpenses')}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <MonthBar
          store={store}
          onChart={() => navigation.navigate('IncomeExpensesChartScreen', store.chartOpening)}
          onReload={reload}
        />
        <FilterRow store={store} />
        {mayChange ? (
          <UseGuideView
            storageKey="incomeExpenses"
            title={t('swipeLeftToVoid')}
            rowCount={store.dataSource.length}
          />
        ) : null}
        <Page>
          {store.filterType === FilterView.categories ? (
            <CategoryOptions store={store} onChosen={reload} />
          ) : null}
          {store.filterType === FilterView.accounts ? (
            <AccountOptions store={store} onChosen={reload} />
          ) : null}
          <View style={store.filterType === FilterView.bills ? styles.fill : styles.hidden}>
            <PagedList
              store={store}
              sections={store.days}
              renderSectionHeader={({ section }) => (
                <DayHeader day={(section as InExpSection).header} />
              )}
              stickySectionHeadersEnabled={false}
              renderItem={renderBill}
            />
          </View>
        </Page>
        <BottomBar store={store} onReload={reload} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { display: 'none' },
});
