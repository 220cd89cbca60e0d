import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { PagedList } from '../../components/list/PagedList';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import { agreesToMove } from './agreesToMove';
import { WarehouseCell } from './WarehouseCell';
import { WarehouseStore, WarehouseType } from './WarehouseStore';

const MOVED_TABLES = [
  ...['dres_style', 'dres_style_detail', 'sc_org_supp', 'dres_style_class', 'sc_dict'],
];
const HELP_DOC = 'seasonWarehouse';

interface Props extends GoodsPageProps {
  type: WarehouseType;
}

/** Moves goods between the shop's stock and that of another season. */
const SeasonalWarehouseScreen = observer(function SeasonalWarehouseScreen(props: Props) {
  const { type, navigation, title } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WarehouseStore(type));
  const [showsTicked, setShowsTicked] = useState(false);
  const panel = useRef<SlideFilterComponent>(null);
  const lookedAt = useRef<number>(undefined);
  const reload = () => store.reload().catch(showError);

  useEffect(
    () =>
      navigation.addListener('focus', () => {
        if (lookedAt.current) store.singleQuery(lookedAt.current);
        lookedAt.current = undefined;
      }),
    [navigation, store],
  );

  function openGoods({ id, tenantSpuId }: GoodsRow) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
    lookedAt.current = tenantSpuId;
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: id });
  }

  async function move() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.modifyInv)) return;
    try {
      const next = await withLoading(() => store.nextMove());
      if (!(await agreesToMove(type, next))) return;
      await withLoading(() => store.transfer(next));
      setShowsTicked(false);
      DbSyncSvc.execTasks(MOVED_TABLES, true).catch(() => undefined);
      AppAlert.alert(t('hint'), t('seasonWarehouseTip'), [
        { text: t('howToReview'), onPress: () => openHelpDoc(HELP_DOC) },
        { text: t('iKonw') },
      ]);
    } catch (error) {
      showError(error);
    }
  }

  const isFiltered = Object.keys(store.slideFilterParams).length > 0;
  const filterColor = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  const ticked = [...store.selectedItems.values()];
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.search}>
          <SearchView
            hint={t('goodsSearchWidthBarcodeHint')}
            showScan
            historyKey="goodsList"
            onTextChange={(text) => {
              store.setSearchToken(text);
              reload();
            }}
          />
        </View>
        <View>
          <FilterBar
            style={styles.filterBar}
            items={store.filterDataSource}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.filterChanged(item);
              reload();
            }}
          />
          <TouchableOpacity
            style={styles.filterButton}
            accessibilityRole="button"
            aria-selected={isFiltered}
            onPress={() => panel.current?.show()}
          >
            <Text style={[styles.filterText, { color: filterColor }]}>{t('filter')}</Text>
            <IconFont name="ic_filter" size={16} color={filterColor} />
          </TouchableOpacity>
        </View>
        <SlideFilterComponent
          ref={panel}
          navigation={navigation}
          dataSource={store.slideFilterDataSource}
          onValueChanged={(values) => {
            store.slideFilterChanged(values);
            reload();
          }}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={92}
            ItemSeparatorComponent={undefined}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => (
              <WarehouseCell store={store} item={item} onQueryDetails={() => openGoods(item)} />
            )}
          />
          {showsTicked ? (
            <View style={styles.ticked}>
              <FlatList
                data={ticked}
                keyExtractor={({ tenantSpuId }) => String(tenantSpuId)}
                ListEmptyComponent={<EmptyView desc={t('goodsNotNull')} />}
                renderItem={({ item }) => <WarehouseCell store={store} item={item} />}
              />
            </View>
          ) : null}
        </View>
        <BillFooterBar confirmTitle={t('confirm')} hideSpacer onConfirm={move}>
          <TouchableOpacity
            style={styles.toggle}
            accessibilityRole="button"
            aria-expanded={showsTicked}
            onPress={() => setShowsTicked(!showsTicked)}
          >
            <Text style={styles.toggleText}>{`${t('alreadySel')}（${ticked.length}）`}</Text>
            <IconFont
              name={showsTicked ? 'ic_arrow_10_down' : 'ic_arrow_10_up'}
              size={12}
              color={colors.qk_tertiaryInfoColor}
            />
          </TouchableOpacity>
        </BillFooterBar>
      </DuoContentSafeAreaView>
    </View>
  );
});

export const SeasonalIn = (props: GoodsPageProps) => (
  <SeasonalWarehouseScreen {...props} type={WarehouseType.in} />
);

export const SeasonalOut = (props: GoodsPageProps) => (
  <SeasonalWarehouseScreen {...props} type={WarehouseType.out} />
);

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    // The bar reaches below the button, for its drop-downs are as wide as itself.
    filterBar: { paddingRight: 80 },
    filterButton: {
      position: 'absolute',
      right: 0,
      height: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    filterText: text.note,
    ticked: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      height: '70%',
      borderTopWidth: 1,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_primaryBackgroundColor,
      boxShadow: '0 -4px 16px rgba(0, 0, 0, 0.12)',
    },
    toggle: {
      flex: 1,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
    },
    toggleText: text.value,
  });
}
