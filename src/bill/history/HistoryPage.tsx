import { observer } from 'mobx-react-lite';
import { type ReactElement, type ReactNode, useCallback, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { DateBounds } from '../../components/filter/dateBounds';
import { PeriodMenu } from '../../components/filter/PeriodMenu';
import { quickSpans } from '../../components/filter/quickSpans';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { useNewDay } from '../../components/filter/useNewDay';
import type { ListProps } from '../../components/list/List';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { useShopUpdates } from '../../message/useShopUpdates';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillHistoryFooterBar, type SumBarItem } from './BillHistoryFooterBar';
import { BillSortBar } from './BillSortBar';
import type { HistoryListStore } from './HistoryListStore';
import { BillHistorySearchBar } from './search/BillHistorySearchBar';
import type { SearchValue } from './search/SearchValue';
import type { SuggestionKind } from './search/SuggestionStore';

interface Props<Row> extends Pick<ListProps, 'sections' | 'renderSectionHeader' | 'extraData'> {
  store: HistoryListStore<Row>;
  /** Says that there are no rows, in the list's own words. */
  emptyText?: string;
  navigation: ScreenProps['navigation'];
  placeholder: string;
  searchHistoryKey: string;
  autoTypes: readonly SuggestionKind[];
  renderItem: (info: { item: Row; index: number }) => ReactElement | null;
  /** The expected height of a row. */
  estimatedItemSize?: number;
  /** A whole bill number was searched for, and this is its bill. */
  onFound?: (row: Row) => void;
  /** In place of the bar with the sums. */
  footer?: ReactElement;
  /** Tells what a sum consists of. */
  showDetailHandler?: (sum: SumBarItem) => void;
  /** Stands above the sums, where it pushes no row away when it comes late. */
  children?: ReactNode;
}

const numberOf = (row: unknown) => (row as { billNo?: string } | undefined)?.billNo;

/** A list of what was saved between its search, its order and its sums. */
export const HistoryPage = observer(function HistoryPage(props: Props<unknown>) {
  const { store, navigation, placeholder, searchHistoryKey, autoTypes, ...list } = props;
  const { showDetailHandler, footer, onFound, children, ...listProps } = list;
  const filter = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  const { days } = store;
  const [today, , lastDays] = quickSpans();
  const isToday = days?.start === today.start && days.end === today.end;

  function showDays({ start, end }: DateBounds) {
    store.chooseDays({ start, end });
    reload();
  }

  function emptiness() {
    if (store.showsWaiting && !store.searchText) {
      const all = { title: t('all'), onPress: () => store.showAll().catch(showError) };
      return { emptyText: t('nothingWaits'), emptyOffer: all };
    }
    const nothing = isToday ? t('nothingToday') : undefined;
    const recent = { title: t('lastSevDays'), onPress: () => showDays(lastDays) };
    return {
      emptyText: store.searchText ? t('noMatchResult') : nothing,
      emptyOffer: isToday ? recent : undefined,
    };
  }

  async function search(value: SearchValue) {
    store.onSearchChange(value);
    const { searchBillNo } = store;
    await reload();
    const [row, ...others] = store.dataSource;
    const isFound = numberOf(row) === searchBillNo && !others.length;
    // Something else may have been searched for meanwhile, or opened.
    if (searchBillNo && isFound && searchBillNo === store.searchBillNo && navigation.isFocused())
      onFound?.(row);
  }

  // Other tills go on selling while the list is open, or waits beneath one of its bills.
  const update = useCallback(() => store.reloadShown().catch(() => undefined), [store]);
  useShopUpdates(update);
  useNewDay(today, update);

  return (
    <View style={styles.page}>
      <BillHistorySearchBar
        placeholder={placeholder}
        searchedText={store.searchText}
        searchHistoryKey={searchHistoryKey}
        autoTypes={autoTypes}
        isFiltered={store.isFiltered}
        openSlideFilter={() => filter.current?.show()}
        onValueChange={search}
      />
      <BillSortBar
        options={store.sortParams}
        onItemStatusChanged={(item) => {
          store.sortUpdate(item);
          reload();
        }}
      >
        {days ? (
          <PeriodMenu days={days} onChoose={showDays} onOther={() => filter.current?.show()} />
        ) : null}
      </BillSortBar>
      <View style={styles.list}>
        <PagedList store={store} ItemSeparatorComponent={null} {...emptiness()} {...listProps} />
      </View>
      {children}
      {footer ?? (
        <BillHistoryFooterBar
          options={store.sumBarDataSource}
          isUnknown={store.isUnknown}
          showDetailHandler={showDetailHandler}
        />
      )}
      <SlideFilterComponent
        ref={filter}
        store={store.panel}
        navigation={navigation}
        dataSource={store.filterDataSource}
        lazyLoadOptions={store.getLazyOptions}
        onValueChanged={(values) => {
          store.setFilter(values);
          reload();
        }}
      />
    </View>
  );
}) as <Row>(props: Props<Row>) => ReactElement;

const styles = StyleSheet.create({ page: { flex: 1 }, list: { flex: 1 } });
