/*
 * Shows a searchable list of goods whose rows can be ticked, wrapped in a demo login and a gallery
 * navigation stack. One GoodsDemoStore, created by GoodsList, is handed to the filters, the list,
 * the rows and the bar at the bottom. Filters and refresh callbacks work on that store, and the
 * observer components redraw from what they read of it. The list and the bar use the same row
 * renderer, so a tick made in either place lands in the same selection.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { HighlightText } from '../../components/form/HighlightText';
import { Tick } from '../../components/icons/Tick';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { TickedBar } from '../../components/list/TickedBar';
import { useFlatListRefresh } from '../../components/list/useFlatListRefresh';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { navigationRef } from '../../navigation/navigationRef';
import { DemoLogin } from '../DemoLogin';
import { GalleryStack } from '../GalleryStack';
import { type DemoGoods, GoodsDemoStore } from '../GoodsDemoStore';

export default function Goods() {
  return <DemoLogin>{() => <GalleryStack>{GoodsList}</GalleryStack>}</DemoLogin>;
}

/** Unlike a `PagedList`, it asks for a page that failed again as soon as its end is reached. */
function stateOf({ isReloading, isLoadingMore, isNoMoreData }: GoodsDemoStore) {
  // The order of the checks matters: a reload wins over the other two flags. With isReloading and
  // isNoMoreData both true the list still shows its header as refreshing, not the end-of-data
  // footer.
  if (isReloading) return RefreshState.HeaderRefreshing;
  if (isLoadingMore) return RefreshState.FooterRefreshing;
  // With all three flags false the result is Idle. None of the flags tells of a failure, so this
  // function has no failure state to return.
  return isNoMoreData ? RefreshState.NoMoreData : RefreshState.Idle;
}

/** A list that is searched, narrowed and ticked. */
const GoodsList = observer(function GoodsList() {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initializer function runs for the first render only, so filters, pages and ticks survive
  // redraws. Passing a new store directly would construct another one on each render and throw it
  // away.
  const [store] = useState(() => new GoodsDemoStore());
  // The first value of the hook, its own refresh state, is skipped because stateOf works it out
  // from the store instead.
  const [, reload, loadMore] = useFlatListRefresh(store);
  // Passes the store along with the item, since a row needs the search text and the selection as
  // well as its goods.
  const renderGoods = ({ item }: { item: DemoGoods }) => <GoodsRow store={store} goods={item} />;
  useEffect(() => {
    // The filters are requested apart from the goods, once the list has mounted. The catch turns a
    // rejected request into a message instead of an unhandled rejection.
    store.loadFilters().catch(showError);
  }, [store]);

  return (
    <View style={styles.page}>
      <ListFilters
        store={store}
        navigation={navigationRef}
        historyKey="goodsDemo"
        hint="货号、名称"
        showScan={false}
      />
      <Text testID="total" style={styles.total}>
        共{store.total}款
      </Text>
      <View style={styles.page}>
        <RefreshableList
          data={store.dataSource}
          estimatedItemSize={84}
          refreshState={stateOf(store)}
          onHeaderRefresh={reload}
          onFooterRefresh={loadMore}
          keyExtractor={({ id }: DemoGoods) => String(id)}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={EmptyView}
          renderItem={renderGoods}
        />
      </View>
      <TickedBar
        ticked={store.ticked}
        rows={store.dataSource}
        all="either"
        total={store.total}
        action="选好了"
        onPress={() => Toast.show(store.ticked.keys.join())}
        renderItem={renderGoods}
      />
    </View>
  );
});

interface RowProps {
  store: GoodsDemoStore;
  goods: DemoGoods;
}

const GoodsRow = observer(function GoodsRow({ store, goods }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Reading these inside the observer row lets the row itself follow the search text and the
  // selection, even when its goods object stays the same.
  const { searchToken, ticked } = store;
  // The tick is derived from the shared selection and never kept in the row, so the list and the
  // bar cannot disagree about an item.
  const isTicked = ticked.has(goods);
  // docId holds ids joined by commas and the first one is the cover: "17,18" gives "17". Without a
  // docId the cover is undefined. The full string still goes to originDocURLs for the large
  // pictures.
  const cover = goods.docId?.split(',')[0];
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      aria-checked={isTicked}
      onPress={() => ticked.toggle(goods)}
    >
      <Tick isOn={isTicked} />
      <KZImageView
        source={getUrlFromAllByHeight.docURLWithWH(cover, 90, 90)}
        urls={getUrlFromAllByHeight.originDocURLs(goods.docId)}
      />
      <View style={styles.texts}>
        <HighlightText
          style={styles.name}
          text={goods.name}
          keyword={searchToken}
          numberOfLines={1}
        />
        <HighlightText style={styles.code} text={goods.code} keyword={searchToken} />
        <View style={styles.figures}>
          <Text style={styles.price}>¥{goods.stdprice1}</Text>
          <Text style={styles.code}>库存 {goods.invNum}</Text>
        </View>
      </View>
    </TouchableOpacity>
  );
});

/**
 * The row height of 84 is also the estimatedItemSize given to the list, so change both together.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    total: { ...text.caption, paddingHorizontal: 20, paddingVertical: 8 },
    row: {
      height: 84,
      paddingHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    code: text.caption,
    figures: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'baseline' },
    price: { ...text.label, fontWeight: '500', color: colors.qk_redColor },
  });
}
