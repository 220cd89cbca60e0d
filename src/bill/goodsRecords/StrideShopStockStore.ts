import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import type { GoodsItem } from '../../db/GoodsItem';
import { specOrder } from '../../db/specOrder';
import { GoodsApi, type StockSheetRow } from '../../goods/GoodsApi';
import { hidesStock } from '../hidesStock';

export interface ShopStock {
  id: number;
  name: string;
  stockNum: number;
  /** What there is of each colour and size, where all of a style was asked for. */
  sizes?: string;
}

export const STORE = 'STORE';
export const CHAIN = 'CHAIN';

/** What the other shops of the account, or of its chain, have of a style or of one colour and size. */
export class StrideShopStockStore {
  goodsItem?: GoodsItem = undefined;
  /** The style belongs to the chain. */
  isChain = false;
  shops: ShopStock[] = [];
  private chosenTab = 0;
  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<StrideShopStockStore, 'loads'>(this, {
      goodsItem: observableRef,
      shops: observableRef,
      loads: false,
    });
  }

  static get showMultiShopStock() {
    const isAllowed = PermissionSvc.hasPermission(Features.other.showMultiShopStock);
    return isAllowed && stores.shopManageStore.hasMultipleShop;
  }

  /** Stock outside this shop may be looked at. */
  static get isOffered() {
    const showsChain = stores.commonStore.systemParam.show_chain_stock === '1';
    return showsChain || StrideShopStockStore.showMultiShopStock;
  }

  /** Whether anything would stand there: of goods outside the chain it has no stock. */
  static async hasStockOf({ spuID: id }: GoodsItem) {
    if (StrideShopStockStore.showMultiShopStock) return true;
    const { data } = await GoodsApi.checkWhetherChainSpu({ id });
    return Boolean(data?.val);
  }

  get tabs() {
    return [
      ...(StrideShopStockStore.showMultiShopStock
        ? [{ item: { title: t('storeInventory') }, key: STORE }]
        : []),
      ...(this.isChain ? [{ item: { title: t('inventoryStock') }, key: CHAIN }] : []),
    ];
  }

  /** -1 when there is no tab. */
  get activeItemIndex() {
    return Math.min(this.chosenTab, this.tabs.length - 1);
  }

  setGoodsItem(goodsItem: GoodsItem) {
    this.goodsItem = goodsItem;
    this.isChain = false;
    this.shops = [];
    this.chosenTab = 0;
  }

  selectTab(index: number) {
    this.chosenTab = index;
    this.shops = [];
  }

  reload() {
    return this.loads.run((isNewest) => this.load(isNewest));
  }

  private async load(isNewest: () => boolean) {
    const { goodsItem } = this;
    if (!goodsItem) return;
    const { spuID: tenantSpuId, colorID, sizeID } = goodsItem;
    if (stores.commonStore.systemParam.show_chain_stock === '1') {
      const reply = await GoodsApi.checkWhetherChainSpu({ id: tenantSpuId }).catch((error) => {
        // The account's own shops are shown without an answer.
        if (!StrideShopStockStore.showMultiShopStock) throw error;
        return undefined;
      });
      if (!isNewest()) return;
      runInAction(() => {
        this.isChain = Boolean(reply?.data?.val);
      });
    }
    const tab = this.tabs[this.activeItemIndex];
    if (!tab) return;
    const read = tab.key === CHAIN ? GoodsApi.fetchChainStock : GoodsApi.fetchStockSheet;
    const [{ data }, order] = await Promise.all([
      read({ wrapper: true, jsonParam: { tenantSpuId, shopId: 0 } }),
      specOrder(),
    ]);
    if (!isNewest()) return;
    const rows = (data?.rows ?? [])
      .filter((row) => !colorID || (row.colorId === colorID && row.sizeId === sizeID))
      .sort(order);
    runInAction(() => {
      const shops = byShop(rows, !colorID);
      this.shops = tab.key === STORE ? inOwnShops(shops) : shops;
    });
  }
}

function byShop(rows: StockSheetRow[], hasSizes: boolean): ShopStock[] {
  return [...new Set(rows.map(({ invId }) => invId))].map((id) => {
    const skus = rows.filter(({ invId }) => invId === id);
    return {
      id,
      name: skus[0].vxCaption?.invId ?? '',
      stockNum: plus(0, ...skus.map(({ stockNum }) => stockNum ?? 0)),
      ...(hasSizes && { sizes: listed(skus.filter(({ stockNum }) => stockNum).map(sizeText)) }),
    };
  });
}

const sizeText = ({ vxCaption = {}, stockNum }: StockSheetRow) =>
  [vxCaption.colorId, vxCaption.sizeId, stockNum].filter(Boolean).join(' ');

/** Shops that never had the goods are listed too, the current one first, for who may know what it has. */
function inOwnShops(found: ShopStock[]): ShopStock[] {
  const known = new Map(found.map((shop) => [shop.id, shop]));
  const { shopId } = stores.commonStore;
  return stores.shopManageStore.allShops
    .filter(({ id }) => id !== shopId || !hidesStock())
    .map(({ id, name }) => ({ stockNum: 0, ...known.get(id), id, name }))
    .sort((a, b) => Number(b.id === shopId) - Number(a.id === shopId));
}
