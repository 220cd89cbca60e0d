/*
 * Shows the list components in their different states, one per tab: paging, a failed load, an
 * empty list, an error view and rows that swipe. The chosen tab decides which example is mounted.
 * Paging runs through BillList, which invents its rows and fails on purpose, with
 * useFlatListRefresh between store and list. The failure tab needs no store and steps through its
 * states by hand.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { TabsView } from '../../components/filter/TabsView';
import { HighlightText } from '../../components/form/HighlightText';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../components/list/EmptyView';
import { List } from '../../components/list/List';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { SwipeRow } from '../../components/list/SwipeRow';
import { useFlatListRefresh } from '../../components/list/useFlatListRefresh';
import { PersonRow } from '../../components/picker/PersonRow';
import { Toast } from '../../components/popup/Toast';

interface Bill {
  id: number;
  title: string;
}

/** Fifty bills in pages; every third page fails once. */
class BillList extends ListBaseStore<Bill> {
  /**
   * Remembers the pages that have already thrown, so a second request for the same page succeeds.
   * It belongs to the instance and is never cleared, hence a reload does not bring the failures
   * back.
   */
  private failed = new Set<number>();

  override async executeRequest({ pageNo, pageSize }: ListParams) {
    // The delay keeps the loading states on screen long enough to be seen.
    await new Promise((resolve) => setTimeout(resolve, 400));
    // Page 3 throws on its first request and is recorded before the throw; the retry finds it in
    // the set and goes on to build rows.
    if (pageNo % 3 === 0 && !this.failed.has(pageNo)) {
      this.failed.add(pageNo);
      throw new Error('网络不稳定，请重试');
    }
    // The last page is cut to what is left of the fifty. With a pageSize of 20, page 3 has min(20,
    // 50 - 40) = 10 rows, and page 4 would come to -10, which is raised to 0.
    const count = Math.max(0, Math.min(pageSize, 50 - (pageNo - 1) * pageSize));
    const rows = Array.from({ length: count }, (_, index) => {
      // Numbering runs on across pages, so ids stay unique as list keys: with 20 per page, page 2
      // starts at 20 + 0 + 1 = 21.
      const id = (pageNo - 1) * pageSize + index + 1;
      return { id, title: `XS2026122200${String(id).padStart(2, '0')}` };
    });
    return { data: { rows, total: 50 } };
  }
}

/**
 * The key is the position in the array, and Lists compares the active tab with these numbers, so
 * reordering the titles means changing its conditions too.
 */
const tabs = ['分页', '加载失败', '空列表', '出错', '滑动'].map((title, key) => ({
  key,
  item: { title },
}));

/**
 * Leaving a tab unmounts its example. Coming back to the paging tab therefore starts with a fresh
 * BillList, whose third page fails again.
 */
export default function Lists() {
  const [tab, setTab] = useState(0);
  return (
    <View style={styles.page}>
      <TabsView items={tabs} activeItemIndex={tab} onTabItemClick={setTab} />
      {tab === 0 ? <Paged /> : null}
      {tab === 1 ? <Failed /> : null}
      {tab === 2 ? (
        <List data={[]} refreshState={RefreshState.Idle} ListEmptyComponent={EmptyView} />
      ) : null}
      {tab === 3 ? (
        <EmptyView emptyViewType="NOPRTEM" desc="打印模板加载失败" containReload />
      ) : null}
      {tab === 4 ? <Swiped /> : null}
    </View>
  );
}

const Paged = observer(function Paged() {
  const [store] = useState(() => new BillList());
  const [refreshState, onHeaderRefresh, onFooterRefresh] = useFlatListRefresh(store);
  return (
    <List
      data={store.dataSource}
      refreshState={refreshState}
      onHeaderRefresh={onHeaderRefresh}
      onFooterRefresh={onFooterRefresh}
      ListEmptyComponent={EmptyView}
      ItemSeparatorComponent={SeparatorLine}
      keyExtractor={(item: Bill) => String(item.id)}
      renderItem={renderBill}
    />
  );
});

/**
 * Shared by the paging and failure tabs. Of the fifty generated titles only that of bill 12
 * contains the keyword, at its end.
 */
function renderBill({ item }: { item: Bill }) {
  return <ListViewTextArrowCell title={<HighlightText text={item.title} keyword="0012" />} />;
}

/**
 * Starts out failed with one row in place, so the footer can be tried without a request.
 */
function Failed() {
  const [state, setState] = useState(RefreshState.Failure);
  return (
    <List
      data={[{ id: 1, title: 'XS202612220001' }]}
      refreshState={state}
      renderItem={renderBill}
      keyExtractor={(item: Bill) => String(item.id)}
      onFooterRefresh={(next) => {
        // Takes over the state the list asks for at once, then settles on NoMoreData after 600 ms
        // as if the retry had succeeded.
        setState(next);
        setTimeout(() => setState(RefreshState.NoMoreData), 600);
      }}
    />
  );
}

/**
 * The names double as React keys below, so they have to differ from each other.
 */
const people = ['林晓', '周雨桐', '陈思远'];

/**
 * The gesture root has to enclose the rows for their swipes to be recognised. The keyword is made
 * of the pinyin initials of the second name.
 */
function Swiped() {
  return (
    <GestureHandlerRootView>
      {people.map((name) => (
        <SwipeRow
          key={name}
          rightActions={[
            {
              text: '编辑',
              isSafe: true,
              onPress: () => Toast.show('编辑'),
            },
            {
              text: '停用',
              onPress: () => Toast.show('停用'),
            },
          ]}
        >
          <PersonRow name={name} description="13800138000" keyword="zyt" onPress={() => {}} />
        </SwipeRow>
      ))}
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
