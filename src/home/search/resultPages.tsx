import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { usePageStyle } from '../../duo/usePageStyle';
import { FuncSettingCell } from './FuncSettingCell';
import { FunctionCell } from './FunctionCell';
import { useGlobalSearchStore } from './GlobalSearchContext';
import { FULL_LIMIT } from './GlobalSearchStore';
import { GlobalSearchType } from './GlobalSearchType';
import { GoodsCell } from './GoodsCell';
import { HasMoreTipsView } from './HasMoreTipsView';
import { CustomerCell, ProviderCell } from './partyCells';

interface ResultListProps<Item> {
  items: Item[];
  renderItem: (item: Item) => ReactElement;
  /** The results are there: when there are none, the page says so. */
  isAnswered: boolean;
  /** The list ends at the limit, and says so. */
  isLimited?: boolean;
  paddingBottom?: number;
}

function ResultList<Item>(props: ResultListProps<Item>) {
  const { items, renderItem, isAnswered, isLimited = false, paddingBottom } = props;
  return (
    <FlatList
      style={usePageStyle()}
      contentContainerStyle={[styles.content, { paddingBottom }, !items.length && styles.empty]}
      data={items}
      keyExtractor={(_item, index) => String(index)}
      renderItem={({ item }) => renderItem(item)}
      ItemSeparatorComponent={() => <View style={styles.gap} />}
      ListEmptyComponent={isAnswered ? <EmptyView /> : null}
      ListFooterComponent={<HasMoreTipsView show={isLimited && items.length === FULL_LIMIT} />}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
    />
  );
}

export const GlobalSearchGoodsScreen = observer(function GlobalSearchGoodsScreen() {
  const store = useGlobalSearchStore();
  return (
    <ResultList
      items={[...store.goodsItems.values()]}
      renderItem={(item) => <GoodsCell item={item} />}
      isAnswered={store.isAnswered(GlobalSearchType.GOODS)}
      isLimited
    />
  );
});

export const GlobalSearchCustScreen = observer(function GlobalSearchCustScreen() {
  const store = useGlobalSearchStore();
  return (
    <ResultList
      items={[...store.customerItems.values()]}
      renderItem={(item) => <CustomerCell item={item} />}
      isAnswered={store.isAnswered(GlobalSearchType.CUSTOMER)}
      isLimited
    />
  );
});

export const GlobalSearchProviderScreen = observer(function GlobalSearchProviderScreen() {
  const store = useGlobalSearchStore();
  return (
    <ResultList
      items={[...store.providerItems.values()]}
      renderItem={(item) => <ProviderCell item={item} />}
      isAnswered={store.isAnswered(GlobalSearchType.PROVIDER)}
      isLimited
      paddingBottom={10}
    />
  );
});

export const GlobalSearchSettingsScreen = observer(function GlobalSearchSettingsScreen() {
  const store = useGlobalSearchStore();
  const { settingItems, searchToken } = store;
  return (
    <ResultList
      items={settingItems}
      renderItem={(item) => <FuncSettingCell item={item} highlightKeyword={searchToken} />}
      isAnswered={store.isAnswered(GlobalSearchType.SETTINGS)}
      paddingBottom={10}
    />
  );
});

export const GlobalSearchFunctionScreen = observer(function GlobalSearchFunctionScreen() {
  const store = useGlobalSearchStore();
  return (
    <ResultList
      items={store.functionItems}
      renderItem={(item) => <FunctionCell item={item} />}
      isAnswered={store.isAnswered(GlobalSearchType.FUNCTIONS)}
    />
  );
});

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingTop: 10 },
  empty: { justifyContent: 'center' },
  gap: { height: 1 },
});
