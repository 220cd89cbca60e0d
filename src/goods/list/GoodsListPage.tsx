import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { endEditing } from '../../components/form/endEditing';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { useRenewal } from '../../components/list/useRenewal';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { writtenDays } from '../../core/texts/writtenDay';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { asyncTaskNotifier } from '../../message/asyncTaskNotifier';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ignoreClickAfterDrag } from '../../platform/ignoreClickAfterDrag';
import { BATCH_JOBS } from '../batch/batchOptions';
import type { GoodsRow } from '../GoodsRow';
import { NoGoodsText } from '../picker/NoGoodsText';
import { salePriceText } from '../prices/salePriceOf';
import { GoodPurchaseSaleStockStore } from '../stockSheet/GoodPurchaseSaleStockStore';
import { openStockSheet } from '../stockSheet/GoodPurchaseSaleStockView';
import { CARD_HEIGHT, GoodsCard } from './GoodsCard';
import type { GoodsPageProps } from './GoodsIndexScreen';
import { GoodsListStore } from './GoodsListStore';
import { GoodsSums } from './GoodsSums';
import { MarketPanel } from './MarketPanel';
import { PickingBar } from './PickingBar';

/** The goods of the shop: found, counted, and led to their figures and their page. */
export const GoodsListPage = observer(function GoodsListPage({
  navigation,
  route,
  title,
}: GoodsPageProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsListStore(route.params));
  const [sheet] = useState(() => new GoodPurchaseSaleStockStore());
  const date = route.params?.date;

  const followStock = useRenewal(() => store.refreshFigures());

  useEffect(() => {
    const { commonStore } = stores;
    // The list is complete without them.
    if (commonStore.displayAppMarket) loadInBackground(() => AppMarketConfig.loadPlugins());
    if (commonStore.showMallInvNum) commonStore.mall.logIn();
    const follow = () => store.reload().catch(() => undefined);
    EventBus.on(EventTypes.REFRESH_GOODS_LIST, follow);
    EventBus.on(EventTypes.REFRESH_GOODS_INV, followStock);
    // Something was sold or bought at another till.
    const { KZMessageQuilloIndexUpdate } = KZMessageType;
    const pushed = pushMessageCenter.addObserver(followStock, KZMessageQuilloIndexUpdate);
    const stops = BATCH_JOBS.map((job) => asyncTaskNotifier.on(job, follow));
    return () => {
      for (const stop of stops) stop();
      EventBus.off(EventTypes.REFRESH_GOODS_LIST, follow);
      EventBus.off(EventTypes.REFRESH_GOODS_INV, followStock);
      pushMessageCenter.removeObserver(pushed);
    };
  }, [store, followStock]);

  async function add() {
    if (await PermissionSvc.checkChainAllowCreateSpu(navigation.isFocused)) {
      navigation.navigate('GoodsEditScreen', { type: 'add' });
    }
  }

  // The same one each time: the rows stay as they are while the page around them changes.
  const renderGoods = useCallback(
    ({ item, index }: { item: GoodsRow; index: number }) => (
      <ListedGoods
        store={store}
        sheet={sheet}
        goods={item}
        isFirst={!index}
        navigation={navigation}
      />
    ),
    [store, sheet, navigation],
  );

  const mayAdd = PermissionSvc.hasPermission(Features.goods.add);
  const actions = [
    {
      run: () => navigation.navigate('GoodsAnalysisScreen'),
      item: (
        <FirstTimeHint
          key="analysis"
          storageKey="isFirstLookGoodsAnalyse"
          text={t('goodsAnalysisHint')}
          isReady={store.total > 0}
        >
          <View accessibilityLabel={t('goodsAnalysis')}>
            <IconFont name="ic_analyze" size={20} color={colors.qk_primaryInfoColor} />
          </View>
        </FirstTimeHint>
      ),
    },
    ...(mayAdd ? [{ run: add, item: t('add') }] : []),
  ];

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItems={actions.map(({ item }) => item)}
        onRightItemsClickHandler={(index) => actions[index].run()}
      />
      <DuoContentSafeAreaView>
        <ListFilters store={store} navigation={navigation} historyKey="goodsList" />
        <UseGuideView
          title={t('swipeLeftForFigures')}
          storageKey="左滑可查看货品数据"
          rowCount={store.dataSource.length}
        />
        {date?.start ? (
          <Text style={styles.days}>
            {t('soldInDays', { days: writtenDays(date.start, date.end) })}
          </Text>
        ) : null}
        <PagedList
          store={store}
          estimatedItemSize={CARD_HEIGHT}
          emptyText={<NoGoodsText />}
          emptyOffer={mayAdd ? { title: t('add'), onPress: add } : undefined}
          // Cards are high and take long to draw. The next page comes while there are enough below:
          // otherwise it is drawn in one go with the next cards.
          maxToRenderPerBatch={2}
          onEndReachedThreshold={3}
          ItemSeparatorComponent={undefined}
          keyboardShouldPersistTaps="handled"
          renderItem={renderGoods}
        />
        {store.choiceMode ? (
          <PickingBar store={store} navigation={navigation} renderItem={renderGoods} />
        ) : (
          <GoodsSums store={store} navigation={navigation} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface ListedProps {
  store: GoodsListStore;
  sheet: GoodPurchaseSaleStockStore;
  goods: GoodsRow;
  isFirst: boolean;
  navigation: ScreenProps['navigation'];
}

/** A long press starts ticking; a tick draws only its own card again. */
const ListedGoods = observer(function ListedGoods(listed: ListedProps) {
  const { store, sheet, goods, isFirst, navigation } = listed;

  function show() {
    const { isOtherShop, slideFilterParams } = store;
    const shop = isOtherShop && { shopId: slideFilterParams.shopId, disabledEdit: true };
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: goods.id, ...shop });
  }

  function openSheet() {
    endEditing();
    const { id: key, name, code, docId } = goods;
    const imageURL = getUrlFromAllByHeight.docURL(docId?.split(',')[0]);
    const price = salePriceText(goods);
    const isElsewhere = store.isOtherShop;
    const shown = { key, name, code, imageURL, price, isElsewhere };
    openStockSheet(sheet, shown, navigation);
  }

  const card = { goods, isFirst, onOpenSheet: openSheet };
  if (store.choiceMode) {
    const isTicked = store.ticked.has(goods);
    return <GoodsCard {...card} isTicked={isTicked} onPress={() => store.toggle(goods)} />;
  }
  function begin() {
    // A browser ends a long press with a click, which would take the tick away again.
    ignoreClickAfterDrag();
    store.setChoiceMode(true);
    store.toggle(goods);
  }
  const hasMarket = stores.commonStore.displayAppMarket && AppMarketConfig.plugins.length > 0;
  return (
    <View>
      <GoodsCard
        {...card}
        onPress={show}
        onLongPress={begin}
        onOpenMarket={hasMarket ? () => store.changeShowMore(goods) : undefined}
      />
      {store.isShowMarket(goods) ? (
        <MarketPanel
          spuId={goods.tenantSpuId}
          navigation={navigation}
          onClose={() => store.changeCloseMore(goods)}
        />
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    days: { ...texts(theme).caption, paddingHorizontal: 16, paddingVertical: 6 },
  });
}
