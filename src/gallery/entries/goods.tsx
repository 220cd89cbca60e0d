import { observer } from 'mobx-react-lite';
import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { HighlightText } from '../../components/form/HighlightText';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { useFlatListRefresh } from '../../components/list/useFlatListRefresh';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { navigationRef } from '../../navigation/navigationRef';
import { DemoLogin } from '../DemoLogin';
import { GalleryStack } from '../GalleryStack';
import { type DemoGoods, GoodsDemoStore } from '../GoodsDemoStore';

export default function Goods() {
  return <DemoLogin>{() => <GalleryStack>{GoodsList}</GalleryStack>}</DemoLogin>;
}

const GoodsList = observer(function GoodsList() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<SlideFilterComponent>(null);
  const [store] = useState(() => new GoodsDemoStore());
  const [refreshState, onHeaderRefresh, onFooterRefresh] = useFlatListRefresh(store);
  useEffect(() => {
    store.loadFilters().catch(showError);
  }, [store]);

  return (
    <View style={styles.page}>
      <View style={styles.search}>
        <View style={styles.field}>
          <SearchView
            hint="货号、名称"
            historyKey="goodsDemo"
            onTextChange={(text) => {
              store.searchToken = text;
              onHeaderRefresh();
            }}
          />
        </View>
        <TouchableOpacity
          style={styles.filter}
          accessibilityRole="button"
          onPress={() => panel.current?.show()}
        >
          <Text style={styles.filterText}>筛选</Text>
          <IconFont name="ic_filter" size={16} color={colors.qk_secondaryInfoColor} />
        </TouchableOpacity>
      </View>
      <FilterBar items={[store.order, store.goodsClass]} onUpdateFilterParam={onHeaderRefresh} />
      <Text testID="total" style={styles.total}>
        共{store.total}款
      </Text>
      <RefreshableList
        style={styles.list}
        data={store.dataSource}
        extraData={store.searchToken}
        estimatedItemSize={84}
        refreshState={refreshState}
        onHeaderRefresh={onHeaderRefresh}
        onFooterRefresh={onFooterRefresh}
        keyExtractor={(item: DemoGoods) => String(item.id)}
        ListEmptyComponent={EmptyView}
        renderItem={({ item }) => <GoodsRow goods={item} keyword={store.searchToken} />}
      />
      <SlideFilterComponent
        ref={panel}
        dataSource={store.panelItems}
        lazyLoadOptions={store.lazyOptions}
        navigation={navigationRef}
        onValueChanged={(values) => {
          store.takePanelValues(values);
          onHeaderRefresh();
        }}
      />
    </View>
  );
});

const GoodsRow = memo(function GoodsRow({ goods, keyword }: { goods: DemoGoods; keyword: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const cover = goods.docId?.split(',')[0];
  return (
    <View style={styles.row}>
      <KZImageView
        source={getUrlFromAllByHeight.docURLWithWH(cover, 90, 90)}
        urls={getUrlFromAllByHeight.originDocURLs(goods.docId)}
      />
      <View style={styles.texts}>
        <HighlightText style={styles.name} text={goods.name} keyword={keyword} numberOfLines={1} />
        <HighlightText style={styles.code} text={goods.code} keyword={keyword} />
        <View style={styles.figures}>
          <Text style={styles.price}>¥{goods.stdprice1}</Text>
          <Text style={styles.code}>库存 {goods.invNum}</Text>
        </View>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    filter: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingRight: 16 },
    filterText: text.body,
    total: { ...text.caption, paddingHorizontal: 20, paddingVertical: 8 },
    list: { flex: 1 },
    row: {
      height: 84,
      paddingHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    code: text.caption,
    figures: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'baseline' },
    price: { ...text.label, fontWeight: '500', color: colors.qk_redColor },
  });
}
