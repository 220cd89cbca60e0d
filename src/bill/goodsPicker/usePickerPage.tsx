import { useEffect, useMemo, useRef } from 'react';
import { showError } from '../../components/popup/showError';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { tryCompleteDuoSceneSelection, useStandsBesideBill } from '../../duo/DuoBillSceneBridges';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { EditedGoods } from '../../goods/editor/GoodsHandBack';
import { frontNavigation } from '../../navigation/frontNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { interactions } from '../../platform/interactions';
import { timers } from '../../platform/timers';
import { BillType } from '../BillType';
import type { EntryPage } from '../editor/EntryPages';
import { takeOnTheWay } from '../editorPage/takePickedGoods';
import { useScannerOverBill } from '../editorPage/useScannerOverBill';
import {
  type StrideShopStockHandle,
  StrideShopStockPopup,
} from '../goodsRecords/StrideShopStockPopup';
import { useBuyRecords } from '../goodsRecords/useBuyRecords';
import { prepareGrids } from '../grid/prepareGrids';
import type { GoodsAddStore } from './GoodsAddStore';

interface Options extends Pick<ScreenProps, 'navigation' | 'route'> {
  /** How the goods of a sale were found. */
  saleTrackingSource?: string;
  /** A purchase from the linked wholesaler. */
  isWr?: boolean;
}

const TYPING_PAUSE_MS = 600;

const opensOnlyHit = () =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.JUMP_DETAIL_WHEN_SEARCH_ONE) === '1';

/** What the picker of a bill does, however it looks. Its page, an observer, draws the `sheets`. */
export function usePickerPage(store: GoodsAddStore, options: Options) {
  const { navigation, route, isWr, saleTrackingSource } = options;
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

  useScannerOverBill(editStore);

  // Beside its bill it stays for the next one.
  useEffect(() => {
    const page: EntryPage = {
      hasEntries: () => editStore.isPicking,
      hasGoods: () => editStore.isPicking,
      commit: () => store.commit(saleTrackingSource),
      close: () => undefined,
      draft: () => undefined,
    };
    editStore.entryPages.join(page);
    return () => editStore.entryPages.leave(page);
  }, [store, editStore, saleTrackingSource]);

  // Beside its bill the picker closes with it, and the bill asks.
  useUnsavedWork({
    navigation,
    route,
    hasChanges: () => navigation.canGoBack() && editStore.isPicking,
    giveWay: (action) => takeOnTheWay(editStore, action),
    keepsWork: true,
  });

  const actions = useMemo(
    () => ({
      openStyle(goodsItem: GoodsItem) {
        const item = editStore.newStyle(goodsItem);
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

  /** Beside its bill the picker's own way back would close the picker, with what is ticked there. */
  const closeGoodsEditor = () => frontNavigation.goBack();

  async function addNewGoods(spuId?: number | string) {
    closeGoodsEditor();
    if (!spuId) return;
    interactions.after(async () => {
      try {
        await store.reload();
        if (!activity.valid()) return;
        if (goodsSelectionMode === 'SKU') await store.toggleWithSPUId(spuId);
        else {
          // What is searched or filtered there may leave them out.
          const item = await GoodsSvc.fetchSPUGoodsItemWithID(spuId);
          if (item && activity.valid()) actions.openStyle(item);
        }
      } catch (error) {
        kzlog((error as Error).message);
      }
    });
  }

  async function createGoods() {
    if (!(await PermissionSvc.checkChainAllowCreateSpu(navigation.isFocused))) return;
    const isPurchase = billType === BillType.PURCHASE;
    navigation.navigate('GoodsEditScreen', {
      type: 'add',
      // Where colours and sizes are picked one by one, nobody knows yet which it is.
      onAddSuccess: (saved?: EditedGoods) =>
        !isPurchase && addNewGoods(goodsSelectionMode === 'SPU' ? saved?.goodsId : undefined),
      ...(isPurchase && {
        goPurchaseHandler: addNewGoods,
        supplierId: editStore.customer?.id,
      }),
    });
  }

  async function finish() {
    try {
      await store.commit(saleTrackingSource);
      // With a slow price the user may have gone on.
      if (!navigation.isFocused()) return;
      if (!tryCompleteDuoSceneSelection(navigation)) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const sheets = (
    <>
      {buyRecords}
      <StrideShopStockPopup ref={otherShops} />
    </>
  );
  // Beside its bill only what is ticked has still to get there.
  const isDone = useStandsBesideBill(navigation) && !editStore.isPicking;
  const mayAdd = PermissionSvc.hasPermission(Features.goods.add);
  return {
    actions,
    reload,
    search,
    createGoods: mayAdd ? createGoods : undefined,
    finish: isDone ? undefined : finish,
    sheets,
  };
}
