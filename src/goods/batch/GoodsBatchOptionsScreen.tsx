import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { TabsView } from '../../components/filter/TabsView';
import { endEditing } from '../../components/form/endEditing';
import { EmptyView } from '../../components/list/EmptyView';
import { PagedList } from '../../components/list/PagedList';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { asyncTaskNotifier } from '../../message/asyncTaskNotifier';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';
import type { NarrowedGoods } from '../picker/NarrowedGoods';
import { agreesToAll, enableOrDisableGoods, onBatchDel, trackBatch } from './batchActions';
import { BATCH_OPTIONS, type BatchOptionKey, isMeant } from './batchOptions';
import { GoodBatchChangePriceView } from './GoodBatchChangePriceView';
import { GoodBatchSyncToShopView } from './GoodBatchSyncToShopView';
import { GoodsBatchOptionsCell } from './GoodsBatchOptionsCell';
import { GoodsBatchOptionsStore } from './GoodsBatchOptionsStore';

interface PageProps {
  store: GoodsBatchOptionsStore;
  navigation: ScreenProps['navigation'];
}

type Action = (store: GoodsBatchOptionsStore, navigation: ScreenProps['navigation']) => unknown;

async function changeProperties(
  store: GoodsBatchOptionsStore,
  navigation: ScreenProps['navigation'],
) {
  const range = await store.range();
  if (!navigation.isFocused()) return;
  navigation.navigate('BatchModifyPropertyScreen', {
    store,
    spus: store.chosen(),
    allNum: range.count,
    queryParams: range.spuRange.spuQryParam,
  });
}

async function changePrices(store: GoodsBatchOptionsStore) {
  const range = await store.range();
  if (!(await agreesToAll(range))) return;
  GoodBatchChangePriceView.show({ store, range });
}

async function shareWithShops(store: GoodsBatchOptionsStore) {
  const range = await store.range();
  if (!(await agreesToAll(range))) return;
  GoodBatchSyncToShopView.show({ store, range });
}

async function syncToMall(store: GoodsBatchOptionsStore) {
  const ids = store.getSelectItemIds();
  if (!ids) throw new Error(t('pleaseSelNeedSyncDressCode'));
  await withLoading(() => store.run({ ids }, GoodsApi.syncGoodsToMall));
  trackBatch('syncToMall');
  Toast.show(t('syncTaskStartTip'));
  store.reload().catch(showError);
}

const ACTIONS: Record<BatchOptionKey, Action> = {
  batchEnable: (store) => enableOrDisableGoods(store, false),
  batchDisable: (store) => enableOrDisableGoods(store, true),
  batchOperate: changeProperties,
  batchAdjustPrice: changePrices,
  batchSyncToShop: shareWithShops,
  batchDel: onBatchDel,
  batchSync: syncToMall,
};

/** One operation on many goods for each tab. */
export const GoodsBatchOptionsScreen = observer(function GoodsBatchOptionsScreen({
  navigation,
  route,
}: ScreenProps<{ first?: BatchOptionKey; list?: NarrowedGoods } | undefined>) {
  const [options] = useState(() => {
    const asked = route.params?.list?.slideFilterParams;
    return BATCH_OPTIONS.filter((option) => option.isOffered() && isMeant(option, asked));
  });
  const [stores] = useState(
    () =>
      new Map(options.map(({ key }) => [key, new GoodsBatchOptionsStore(key, route.params?.list)])),
  );
  const [index, setIndex] = useState(() =>
    Math.max(
      options.findIndex(({ key }) => key === route.params?.first),
      0,
    ),
  );
  const option = options.at(index);
  const store = option && stores.get(option.key);

  function open(next: number) {
    for (const page of stores.values()) if (!page.option.keepsSelection) page.ticked.clear();
    endEditing();
    // Whatever is done to them next, it is the same goods.
    if (store && next !== index) stores.get(options[next].key)?.begin(store);
    setIndex(next);
  }

  const rights = store
    ? [...(store.option.records ? [t('batchRecords')] : []), t('selectAll')]
    : [];
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('batchOperations')}
        navigationRightItems={rights}
        onRightItemsClickHandler={(at) => {
          if (!store) return;
          if (rights[at] === t('selectAll')) withLoading(() => store.tickAll()).catch(showError);
          else navigation.navigate(store.option.records);
        }}
      />
      {store ? (
        <DuoContentSafeAreaView>
          {options.length > 1 ? (
            <TabsView
              items={options.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
              activeItemIndex={index}
              onTabItemClick={open}
            />
          ) : null}
          <GoodsBatchOptionsFragment key={store.key} store={store} navigation={navigation} />
        </DuoContentSafeAreaView>
      ) : (
        <EmptyView desc={PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE} />
      )}
    </Page>
  );
});

/** The goods of one operation, found and ticked. What is typed belongs to this page alone. */
const GoodsBatchOptionsFragment = observer(function GoodsBatchOptionsFragment(props: PageProps) {
  const { store, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, jobType } = store.option;

  useEffect(() => {
    const follow = () => store.reload().catch(() => undefined);
    const refresh = ({ spuIds }: { spuIds: number[] }) =>
      store.refreshSingle(spuIds).catch(() => undefined);
    EventBus.on(EventTypes.SYNC_GOODS, refresh);
    const stop = jobType && asyncTaskNotifier.on(jobType, follow);
    return () => {
      EventBus.off(EventTypes.SYNC_GOODS, refresh);
      if (stop) stop();
    };
  }, [store, jobType]);

  async function run() {
    try {
      await ACTIONS[store.key](store, navigation);
    } catch (error) {
      showError(error);
    }
  }

  const ticked = store.ticked.size;
  return (
    <Page>
      <ListFilters store={store} navigation={navigation} historyKey="GoodsBatchOptionsScreen" />
      {store.key === 'batchDel' ? <Text style={styles.tip}>{t('batchDeleteTip')}</Text> : null}
      <PagedList
        store={store}
        estimatedItemSize={92}
        ItemSeparatorComponent={undefined}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }: { item: GoodsRow }) => (
          <GoodsBatchOptionsCell store={store} model={item} />
        )}
      />
      <BillFooterBar confirmTitle={t(title)} hideSpacer onConfirm={run}>
        <Text style={styles.count} numberOfLines={2}>
          {ticked
            ? t('batchChosen', { count: ticked })
            : t('batchNoneChosen', { goods: store.allGoods })}
        </Text>
      </BillFooterBar>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: {
      ...text.caption,
      paddingHorizontal: 16,
      paddingVertical: 8,
      color: colors.qk_orangeColor,
    },
    count: { ...text.note, flex: 1, paddingHorizontal: 16 },
  });
}
