import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { GoodsRow } from '../GoodsRow';
import { GoodsSelectionSlideConfig } from '../picker/GoodsSelectionSlideConfig';
import { GoodPurchageSaleStockStore } from '../stockSheet/GoodPurchageSaleStockStore';
import { openStockSheet } from '../stockSheet/GoodPurchageSaleStockView';
import { CARD_HEIGHT, GoodsCard, priceText } from './GoodsCard';
import { type GoodsListOpening, GoodsListStore } from './GoodsListStore';
import { GoodsSums } from './GoodsSums';
import { PickingBar } from './PickingBar';
import { printLabels } from './printLabels';

/** The goods of the shop: found, counted, and led to their figures and their page. */
export const GoodsIndexScreen = observer(function GoodsIndexScreen({
  navigation,
  route,
}: ScreenProps<GoodsListOpening | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsListStore(route.params));
  const [sheet] = useState(() => new GoodPurchageSaleStockStore());
  const date = route.params?.date;
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    store.loadSlideFilterConfig();
    const follow = () => store.reload().catch(() => undefined);
    const events = [EventTypes.REFRESH_GOODS_LIST, EventTypes.REFRESH_GOODS_INV];
    for (const event of events) EventBus.on(event, follow);
    return () => {
      for (const event of events) EventBus.off(event, follow);
    };
  }, [store]);

  async function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
    if (await PermissionSvc.checkChainAllowCreateSpu()) {
      navigation.navigate('GoodsEditScreen', { type: 'add' });
    }
  }

  const show = ({ id }: GoodsRow) =>
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: id });

  function openSheet(goods: GoodsRow) {
    const { id: key, name, code, docId, colorIds, sizeIds } = goods;
    const imageURL = getUrlFromAllByHeight.docURL(docId?.split(',')[0]);
    const shown = { key, name, code, colorIds, sizeIds, imageURL, price: priceText(goods) };
    openStockSheet(sheet, shown, navigation);
  }

  const isFiltered = Object.keys(store.slideFilterParams).length > 0;
  const filterColor = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('goodsList')}
        navigationRightItems={[
          <View key="print" accessibilityLabel={t('printTags')}>
            <IconFont name="danju-dayin" size={20} color={colors.qk_primaryInfoColor} />
          </View>,
          t('add'),
        ]}
        onRightItemsClickHandler={(index) => (index ? add() : printLabels(navigation))}
      />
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
          onConfigFilterParams={() =>
            GoodsSelectionSlideConfig.show({
              items: store.slideFilterOrgDataSource,
              onUpdateCompeleted: () => store.loadSlideFilterConfig(),
            })
          }
        />
        {date?.start ? (
          <Text style={styles.days}>
            {t('soldInDays', { days: [...new Set([date.start, date.end])].join(' ~ ') })}
          </Text>
        ) : null}
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={CARD_HEIGHT}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => (
              <ListedGoods
                store={store}
                goods={item}
                onPress={() => show(item)}
                onOpenSheet={() => openSheet(item)}
              />
            )}
          />
        </View>
        {store.choiceMode ? (
          <PickingBar store={store} navigation={navigation} />
        ) : (
          <GoodsSums store={store} />
        )}
      </DuoContentSafeAreaView>
    </View>
  );
});

interface ListedProps {
  store: GoodsListStore;
  goods: GoodsRow;
  onPress: () => void;
  onOpenSheet: () => void;
}

/** A long press starts ticking; a tick draws only its own card again. */
const ListedGoods = observer(function ListedGoods({ store, ...props }: ListedProps) {
  const { goods } = props;
  if (store.choiceMode) {
    const isTicked = store.isTicked(goods);
    return <GoodsCard {...props} isTicked={isTicked} onPress={() => store.toggle(goods)} />;
  }
  function begin() {
    store.setChoiceMode(true);
    store.toggle(goods);
  }
  return <GoodsCard {...props} onLongPress={begin} />;
});

function getStyles(theme: Theme) {
  const { colors } = theme;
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
    filterText: texts(theme).note,
    days: { ...texts(theme).caption, paddingHorizontal: 16, paddingVertical: 6 },
  });
}
