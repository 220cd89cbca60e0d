import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterRow } from '../../components/filter/FilterRow';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { LocalEventKeys, LocalSettings } from '../../core/LocalSettings';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { tryCompleteDuoSceneSelection } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { interactions } from '../../platform/interactions';
import { timers } from '../../platform/timers';
import { BillType } from '../BillType';
import {
  type StrideShopStockHandle,
  StrideShopStockPopup,
} from '../goodsRecords/StrideShopStockPopup';
import { useBuyRecords } from '../goodsRecords/useBuyRecords';
import { prepareGrids } from '../grid/prepareGrids';
import { AddGoodsWithImageCell, IMAGE_CELL_MARGIN } from './cells/AddGoodsWithImageCell';
import { cellOf } from './cells/goodsCells';
import { PickerActionsContext } from './cells/PickerActions';
import { DuoGoodsSelectionSearchTitle } from './DuoGoodsSelectionSearchTitle';
import { GoodsAddStoreV2 } from './GoodsAddStoreV2';
import { ListSwitches } from './ListSwitches';
import { WrGoodsAddStoreV2 } from './WrGoodsAddStoreV2';

interface Params {
  billType: BillType;
  /** How the goods of a sale were found. */
  saleTrackingSource?: string;
  /** A purchase from the linked wholesaler. */
  isWr?: boolean;
  extraQueryData?: Json;
  getStore?: () => GoodsAddStoreV2;
}

const TYPING_PAUSE_MS = 600;
const WIDE_PANE = 600;

const firstRowSteps: Partial<Record<BillType, ShownStep>> = {
  [BillType.SALE]: 'createSalesBillAddGoods1',
  [BillType.PURCHASE]: 'createPurBackBillSelGoods1',
};

const opensOnlyHit = () =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.JUMP_DETAIL_WHEN_SEARCH_ONE) === '1';

function createStore({ billType, isWr, extraQueryData, getStore }: Params) {
  if (getStore) return getStore();
  return new (isWr ? WrGoodsAddStoreV2 : GoodsAddStoreV2)(billType, extraQueryData);
}

/** Finds goods for a bill and takes them onto it. */
export const GoodsAddScreenV2 = observer(function GoodsAddScreenV2(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { isWr, saleTrackingSource } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => createStore(route.params));
  const { editStore, goodsSelectionMode } = store;
  const { billType } = editStore;
  const otherShops = useRef<StrideShopStockHandle>(null);
  const { openBuyRecords, buyRecords } = useBuyRecords(editStore);
  const openRecords = useRef(openBuyRecords);
  openRecords.current = openBuyRecords;

  useEffect(() => {
    store.open().catch(showError);
    if (store.goodsSelectionMode === 'SPU') interactions.after(prepareGrids);
    return () => store.close();
  }, [store]);

  const actions = useMemo(
    () => ({
      openStyle(goodsItem: GoodsItem) {
        const item = editStore.SPUItemWithItem(goodsItem);
        const { skusLeftOut: filterSpuItems } = store;
        if (goodsItem.priceBySku) {
          const params = { store: editStore, SPUItem: item, saleTrackingSource, filterSpuItems };
          navigation.navigate('DiffPriceGroupGoodsSelScreen', params);
          return;
        }
        navigation.navigate('GroupGoodsSelectionScreen', {
          store: editStore,
          priceType: editStore.priceType,
          billType,
          item,
          compId: editStore.customer?.id ?? 0,
          isWr,
          isMoveGoods: store.isMoveGoods,
          filterSpuItems,
          saleTrackingSource,
        });
      },
      openBuyRecords: (goodsItem: GoodsItem) => openRecords.current(goodsItem),
      openOtherShopStock: (goodsItem: GoodsItem) => otherShops.current?.show(goodsItem),
    }),
    [store, editStore, billType, isWr, saleTrackingSource, navigation],
  );

  const reload = () => store.reload().catch(showError);
  const activity = useDuoNewbieActivity();

  /** What is found while somebody still types isn't meant yet. */
  async function search(text: string) {
    store.setSearchText(text);
    await reload();
    if (!text || !opensOnlyHit() || goodsSelectionMode !== 'SPU') return;
    await timers.sleep(TYPING_PAUSE_MS);
    const [found, another] = store.dataSource;
    const isMeant = store.searchText === text && store.isLoaded && navigation.isFocused();
    if (isMeant && found && !another && activity.valid()) actions.openStyle(found);
  }

  async function addNewGoods(spuId?: number | string) {
    navigation.goBack();
    if (!spuId) return;
    interactions.after(async () => {
      try {
        await store.reload();
        if (!activity.valid()) return;
        if (goodsSelectionMode === 'SKU') await store.toggleWithSPUId(spuId);
        else {
          const isNew = ({ tenantSpuId }: GoodsItem) => String(tenantSpuId) === String(spuId);
          const item = store.dataSource.find(isNew);
          if (item) actions.openStyle(item);
        }
      } catch (error) {
        kzlog((error as Error).message);
      }
    });
  }

  async function createGoods() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
    if (!(await PermissionSvc.checkChainAllowCreateSpu())) return;
    const isPurchase = billType === BillType.PURCHASE;
    navigation.navigate('GoodsEditScreen', {
      type: 'add',
      onAddSuccess: () => !isPurchase && navigation.goBack(),
      ...(isPurchase && { goPurchaseHandler: addNewGoods }),
    });
  }

  async function finish() {
    try {
      const isDone = await store.commit(saleTrackingSource);
      // With a slow price the user may have gone on.
      if (!isDone || !navigation.isFocused()) return;
      if (!tryCompleteDuoSceneSelection(navigation)) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const { isImageBill } = store;
  const pictureColumns = useLayout().width < WIDE_PANE ? 2 : 4;
  const columns = isImageBill ? pictureColumns : 1;
  const Cell = isImageBill ? AddGoodsWithImageCell : cellOf(billType, goodsSelectionMode);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          <DuoGoodsSelectionSearchTitle historyKey={billType} onTextChange={search} />
        }
        navigationRightItem={t('add')}
        rightTitleStyle={styles.add}
        onRightClickHandler={() => createGoods().catch(showError)}
        statusBarStyle="dark-content"
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView style={styles.page}>
        <FilterRow store={store} navigation={navigation} />
        <ListSwitches store={store} onChange={reload} />
        <PickerActionsContext value={actions}>
          <View style={styles.list}>
            <RefreshableList
              key={store.listKey}
              data={Cell ? store.dataSource : []}
              estimatedItemSize={isImageBill ? 160 : 130}
              numColumns={columns}
              columnWrapperStyle={isImageBill && styles.pictures}
              windowSize={3}
              duoNativeCatalog={isDuoNavigatorCapableAtLaunch}
              keyExtractor={store.selectionKey}
              refreshState={store.refreshState}
              onHeaderRefresh={() => store.refresh().catch(showError)}
              onFooterRefresh={() => store.loadMore().catch(showError)}
              ListEmptyComponent={store.isLoaded ? EmptyView : undefined}
              keyboardShouldPersistTaps="handled"
              renderItem={({ item, index }) => {
                if (!Cell) return null;
                const cell = <Cell goodsItem={item} store={store} />;
                const step = firstRowSteps[billType];
                const row = index ? (
                  cell
                ) : (
                  <NewbieTaskWrapper taskStepKey={step}>{cell}</NewbieTaskWrapper>
                );
                return isImageBill ? (
                  <View style={{ width: `${100 / columns}%` }}>{row}</View>
                ) : (
                  row
                );
              }}
            />
            {goodsSelectionMode === 'SPU' ? <LayoutSwitch store={store} /> : null}
          </View>
        </PickerActionsContext>
        <Foot store={store} onDone={finish} />
        {buyRecords}
        <StrideShopStockPopup ref={otherShops} />
      </DuoContentSafeAreaView>
    </View>
  );
});

interface StoreProps {
  store: GoodsAddStoreV2;
}

const LayoutSwitch = observer(function LayoutSwitch({ store }: StoreProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.layoutSwitch}
      accessibilityRole="button"
      accessibilityLabel={t(store.isImageBill ? 'showAsRows' : 'showAsPictures')}
      onPress={() => store.switchLayout().catch(showError)}
    >
      <IconFont name="bill_mode_switch" size={22} color={colors.qk_primaryColor} />
    </TouchableOpacity>
  );
});

const Foot = observer(function Foot({ store, onDone }: StoreProps & { onDone: () => void }) {
  const isSale = store.editStore.billType === BillType.SALE;
  const step = isSale ? 'createSalesBillAddGoods4' : 'createPurBackBillSelGoods3';
  return (
    <BillFooterBar
      confirmTitle={t('done')}
      onConfirm={onDone}
      taskStepKey={store.pickedNum ? step : undefined}
    >
      <Sums store={store} />
    </BillFooterBar>
  );
});

const Sums = observer(function Sums({ store }: StoreProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { pickedNum, pickedMoney, showTotalSum } = store;
  return (
    <View style={styles.sums}>
      <Text style={styles.sum}>
        {t('sum1') + t('colon')}
        <Text style={styles.figure}>{pickedNum}</Text>
        {t('numUnit')}
      </Text>
      {showTotalSum ? (
        <Text style={styles.sum}>
          {t('sum2') + t('colon')}
          <Text style={styles.figure}>{pickedMoney}</Text>
          {stores.commonStore.curMoneyUnit}
        </Text>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    add: { color: colors.qk_primaryColor },
    list: { flex: 1 },
    pictures: { paddingHorizontal: IMAGE_CELL_MARGIN },
    layoutSwitch: {
      position: 'absolute',
      right: 16,
      bottom: 16,
      width: 48,
      height: 48,
      borderRadius: 24,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 2px 10px #00000026',
    },
    sums: { marginLeft: 16, gap: 2 },
    sum: { ...text.caption, color: colors.qk_secondaryInfoColor },
    figure: { color: colors.qk_primaryColor },
  });
}
