/*
 * Lists the first results of each kind under a header that leads to the kind's own page. The
 * store's routes decide which sections there are and in what order, and a kind without results
 * gets no header. Below them come a row that looks for sales and, if nothing was found, the empty
 * view; both wait until every listed kind has answered the present term.
 */
import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BillType } from '../../bill/BillType';
import { EmptyView } from '../../components/list/EmptyView';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { usePageStyle } from '../../duo/usePageStyle';
import { navigationRef } from '../../navigation/navigationRef';
import { EntryRow } from './EntryRow';
import { FuncSettingCell } from './FuncSettingCell';
import { FunctionCell } from './FunctionCell';
import { useGlobalSearchStore } from './GlobalSearchContext';
import { type GlobalSearchStore, OVERVIEW_LIMIT } from './GlobalSearchStore';
import { GlobalSearchType } from './GlobalSearchType';
import { GoodsCell } from './GoodsCell';
import { CustomerCell, ProviderCell } from './partyCells';
import { SectionHeader } from './SectionHeader';

/**
 * Makes cells of all the store holds of a kind. That can be twenty after its own page was
 * searched, so the caller cuts the list to `OVERVIEW_LIMIT`.
 */
function cellsOf(type: GlobalSearchType, store: GlobalSearchStore): ReactElement[] {
  switch (type) {
    case GlobalSearchType.GOODS:
      return [...store.goodsItems].map(([key, item]) => <GoodsCell key={key} item={item} />);
    case GlobalSearchType.CUSTOMER:
      return [...store.customerItems].map(([key, item]) => <CustomerCell key={key} item={item} />);
    case GlobalSearchType.PROVIDER:
      return [...store.providerItems].map(([key, item]) => <ProviderCell key={key} item={item} />);
    case GlobalSearchType.FUNCTIONS:
      return store.functionItems.map((item) => <FunctionCell key={item.title} item={item} />);
    case GlobalSearchType.SETTINGS:
      // Settings are highlighted with the term they were found by, so the mark doesn't move while
      // the next term is still being searched.
      return store.settingItems.map((item) => (
        <FuncSettingCell
          key={item.title}
          item={item}
          highlightKeyword={store.answeredToken(type)}
        />
      ));
    // The route of the overview itself ends here; having no cells, it is filtered out.
    default:
      return [];
  }
}

interface Props {
  jumpTo: (key: string) => void;
}

/** The first results of every kind. */
export const GlobalSearchAllScreen = observer(function GlobalSearchAllScreen({ jumpTo }: Props) {
  const store = useGlobalSearchStore();
  // Route keys are the numbers of `GlobalSearchType` as strings, so they are turned back into
  // numbers for the switch.
  const sections = store.routes
    .map(({ key }) => ({ key, type: Number(key), cells: cellsOf(Number(key), store) }))
    .filter(({ cells }) => cells.length > 0);
  // What stands below the results waits for them, and isn't pushed away from a finger.
  const isAnswered = store.isAnswered(GlobalSearchType.ALL);
  // With 'handled' a row takes the first tap even while the keyboard is open; otherwise that tap
  // would only close the keyboard.
  return (
    <ScrollView
      style={usePageStyle()}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
    >
      {sections.map(({ key, type, cells }) => (
        <View key={key} style={type !== GlobalSearchType.GOODS && styles.rows}>
          <SectionHeader type={type} jumpTo={(kind) => jumpTo(String(kind))} />
          {cells.slice(0, OVERVIEW_LIMIT)}
        </View>
      ))}
      {isAnswered && PermissionSvc.hasPermission(Features.sale.query) && (
        <View style={styles.sales}>
          <SalesRow />
        </View>
      )}
      {isAnswered && !store.hasResult && <EmptyView />}
    </ScrollView>
  );
});

/** Sales aren't on the device: their list looks for them, on whichever day they were. */
const SalesRow = observer(function SalesRow() {
  // This row is there only while all results answer the field, so its term is the one the rows
  // above were found with. If the search of a listed kind fails, that kind stays unanswered and
  // the row stays away.
  const store = useGlobalSearchStore();
  const { searchToken: search } = store;

  function open() {
    store.saveHistory();
    const date = { start: undefined, end: undefined };
    navigationRef.navigate('BillHistoryScreen', { billType: BillType.SALE, search, date });
  }

  return <EntryRow title={t('searchSalesFor', { text: search })} keyword={search} onPress={open} />;
});

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: 10 },
  rows: { gap: 1 },
  sales: { marginTop: 1 },
});
