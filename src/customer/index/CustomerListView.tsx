import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { BillHistoryFooterBar } from '../../bill/history/BillHistoryFooterBar';
import { FilterBar } from '../../components/filter/FilterBar';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { SearchBar } from '../../components/filter/SearchBar';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { type EmptyOffer, PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import type { Ticked } from '../../components/list/Ticked';
import { TickedBar } from '../../components/list/TickedBar';
import { PersonRow } from '../../components/picker/PersonRow';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Customer } from '../CustomerApiSvc';
import { OperationsButton } from '../operations/OperationsButton';
import { CustomerItemCell } from './CustomerItemCell';
import { type CustomerRecordStore, PROPERTIES } from './CustomerRecordStore';
import { customerFilterOptions } from './partyFilterPanel';

const TYPING_MS = 300;

interface Props {
  store: CustomerRecordStore;
  navigation: ScreenProps['navigation'];
  emptyOffer?: EmptyOffer;
}

const confirm = (message: string, title?: string) =>
  asyncConfirmAlert({ message, title, showCancelBtn: true });

/** The customers between their search, their filters and their sums, one by one or many at once. */
export const CustomerListView = observer(function CustomerListView(props: Props) {
  const { store, navigation, emptyOffer } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  const typing = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(typing.current), []);

  function search() {
    clearTimeout(typing.current);
    reload();
  }

  function type(text: string) {
    store.updateSearchToken(text);
    clearTimeout(typing.current);
    if (text) typing.current = setTimeout(reload, TYPING_MS);
  }

  const maySwitch = PermissionSvc.hasPermission(Features.customer.add);

  useEffect(() => {
    loadInBackground(() => store.loadBar());
    return store.addObs();
  }, [store]);

  function filter(values: Record<string, unknown>) {
    store.updateSlideFilter(values);
    reload();
  }

  /** Who has all that is owed. */
  const showDebtors = () => filter(store.panel.choose(store.panelItems, 'debtFlag', true));

  function finishBatch() {
    store.setBatchEditing(false);
    reload();
  }

  async function changeAll(enable: boolean) {
    const text = enable ? 'batchEnableCustomer' : 'batchDisableCustomer';
    if (!(await confirm(t(text, { count: store.batchCount })))) return;
    try {
      await withLoading(() => store.batchChangeCustEnableState(enable));
      finishBatch();
    } catch (error) {
      showError(error as Error);
    }
  }

  async function startBatch() {
    if (store.hasFailed && store.isUnknown) return Toast.show(t('listFailed'));
    if (store.isUnknown) return;
    if (!store.total) return Toast.show(t('no_customers_available_for_operation'));
    if (!store.ticked.size) {
      const question = t('batch_operation_on_customers_without_selection', { total: store.total });
      if (!(await confirm(question, t('allSelConfirm')))) return;
    }
    const deeds: Record<string, () => void> = {
      enableCust: () => changeAll(true),
      disableCust: () => changeAll(false),
      batchEditProps: () =>
        navigation.navigate(PROPERTIES, {
          custIds: '',
          totalCustNum: store.total,
          queryParam: {},
          ...store.batchTarget,
          onSaveCb: finishBatch,
        }),
    };
    const { batchItems } = store;
    const options = batchItems.map(({ title }) => t(title));
    ActionSheet.showActionSheetWithOptions({ title: t('batchOperations'), options }, (index) =>
      deeds[batchItems[index].key](),
    );
  }

  function open({ id: custId }: Customer) {
    NewbieTaskManager.shared().report('createRechargeBillSelCust');
    navigation.navigate('CustomerDetailsV2Screen', { custId });
  }

  async function switchOne(customer: Customer) {
    try {
      await withLoading(() => store.changeCustEnableState(customer));
      await loadInBackground(() => store.reload());
    } catch (error) {
      showError(error as Error);
    }
  }

  const isFiltered = Object.keys(store.slideFilterParam).length > 0;
  const isNarrowed =
    isFiltered ||
    store.searchToken ||
    store.bar.some(({ currentSelectedKey, defaultKey }) => currentSelectedKey !== defaultKey);
  return (
    <View style={styles.page}>
      <View style={styles.search}>
        <SearchBar
          style={styles.field}
          historyKey="customerRecord"
          hint={t('searchByNameAndTel')}
          value={store.searchToken}
          onChangeText={type}
          onSubmitSearch={search}
        />
        <OpenFilterButton isFiltered={isFiltered} onPress={() => panel.current?.show()} />
      </View>
      <FilterBar items={store.bar} navigation={navigation} onUpdateFilterParam={reload} />
      {maySwitch ? (
        <UseGuideView
          title={t('swipeLeftToDeactivate')}
          storageKey="customers"
          rowCount={store.dataSource.length}
        />
      ) : null}
      <View style={styles.page}>
        <PagedList
          store={store}
          estimatedItemSize={110}
          emptyText={isNarrowed ? undefined : t('noCustomersYet')}
          emptyOffer={emptyOffer}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Gap}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <NewbieTaskWrapper
              taskStepKey={item === store.dataSource[0] ? 'createRechargeBillSelCust' : undefined}
              autoDone={false}
            >
              <CustomerItemCell
                store={store}
                item={item}
                onPress={() => open(item)}
                onSwitch={maySwitch ? () => switchOne(item) : undefined}
              />
            </NewbieTaskWrapper>
          )}
        />
      </View>
      {store.isBatchEditing ? (
        <TickedBar
          ticked={store.ticked}
          rows={store.dataSource}
          list={store}
          action={t('batchOperations')}
          onPress={startBatch}
          renderItem={({ item }) => <TickedCustomer ticked={store.ticked} customer={item} />}
        />
      ) : (
        <BillHistoryFooterBar
          options={store.sumBarItems.map((item) => ({ ...item, showDetails: true }))}
          isUnknown={store.isUnknown}
          showDetailHandler={({ key, title, value }) =>
            key === 'arrears' ? showDebtors() : AppAlert.alert(title, String(value))
          }
        />
      )}
      {store.isBatchEditing ? null : <OperationsButton navigation={navigation} />}
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        store={store.panel}
        dataSource={store.panelItems}
        lazyLoadOptions={customerFilterOptions}
        onValueChanged={filter}
      />
    </View>
  );
});

interface TickedProps {
  ticked: Ticked<Customer>;
  customer: Customer;
}

const TickedCustomer = observer(function TickedCustomer({ ticked, customer }: TickedProps) {
  return (
    <PersonRow
      name={customer.userName}
      description={customer.mobile}
      isChecked={ticked.has(customer)}
      onPress={() => ticked.toggle(customer)}
    />
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1 },
    // The last customer can be scrolled past the button that floats over the list.
    list: { paddingBottom: 50 },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
  });
}
