import { computed, makeObservable, observable, runInAction } from 'mobx';
import {
  getUrlFromAllByHeight,
  type PictureRecord,
  type PictureVariants,
} from '../../components/picture/getUrlFromAllByHeight';
import { loadInBackground } from '../../core/loading/loadAgain';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi, type StockMap } from '../../goods/GoodsApi';
import { billKind } from '../billKinds';
import { BillApiSvc, type SoldGoods } from '../editor/BillApiSvc';
import { goodsKeyOf, styleKey } from '../editor/styleMap';
import { StrideShopStockStore } from '../goodsRecords/StrideShopStockStore';
import { GoodsFilterStore } from './GoodsFilterStore';

type Price = number | string;

const PICTURES_AT_ONCE = 100;

const figures = <Value>() => observable.map<string, Value>({}, { deep: false });

/** What the server knows of the listed goods. It arrives after the rows and never holds them up. */
export class GoodsFigureStore extends GoodsFilterStore {
  /** The listed goods by the key of their row. */
  goodsByKey = observable.map<string, GoodsItem>({}, { deep: false });
  /** Grows with every fresh list: answers for an older one are dropped. */
  loadVersion = 0;

  /** By style, colour and size. */
  inventory = figures<{ stockNum: number }>();
  /** By style. */
  spuInventoryTotals = figures<number>();
  /** What the customer paid last, by style or by style, colour and size. */
  lastPriceData = figures<Price>();
  /** The styles that the partner bought before. */
  buyCountData = figures<Price | undefined>();
  /** How often the customer bought each colour and size, by style. */
  salesNumAndRepData = figures<Map<string, SoldGoods>>();
  realImagesMap = figures<PictureRecord[]>();

  /** The styles whose last price the server was asked for: those without an answer have none. */
  private pricedStyles = new Set<number>();
  /** Their last prices were asked for in vain. */
  private unreadStyles = new Set<number>();

  constructor(...args: ConstructorParameters<typeof GoodsFilterStore>) {
    super(...args);
    makeObservable(this, { allSPUIds: computed, dataSource: computed });
  }

  selectionKey = (item: GoodsItem) =>
    this.goodsSelectionMode === 'SKU' ? item.key : String(item.tenantSpuId);

  get dataSource(): GoodsItem[] {
    return [...this.goodsByKey.values()];
  }

  get allSPUIds(): number[] {
    return [...new Set(this.dataSource.map(({ tenantSpuId }) => tenantSpuId))];
  }

  /** Starts the figures of the styles that were just listed. */
  afterLoadData(spuIds = this.allSPUIds) {
    const { party } = billKind(this.editStore.billType);
    // Goods that were chosen by their stock have it already.
    if (!this.inStockFilterActive) this.loadInventory(spuIds);
    if (party === 'customer') {
      this.loadBuyRecord(spuIds);
      this.loadLastPrice(spuIds);
      this.loadSalesNumAndRep(spuIds);
    }
    if (party === 'provider') this.loadPurBuyRecord(spuIds);
    this.loadRealImageUrl();
  }

  // --- Stock

  /** Nothing while it isn't known. */
  stockOf({ key, tenantSpuId }: GoodsItem): number | undefined {
    const isKnown = this.spuInventoryTotals.has(String(tenantSpuId));
    return this.inventory.get(key)?.stockNum ?? (isKnown ? 0 : undefined);
  }

  loadInventory(spuIds = this.allSPUIds) {
    const { loadVersion } = this;
    return loadInBackground(async () => {
      if (loadVersion !== this.loadVersion) return;
      const stock = await this.editStore.stockOfStyles(spuIds);
      if (loadVersion === this.loadVersion) this.takeStock(spuIds, stock);
    });
  }

  async loadInventoryBySPUIds(spuIds: number[]) {
    const stock = await this.editStore.stockOfStyles(spuIds).catch(() => undefined);
    if (stock) this.takeStock(spuIds, stock);
  }

  /** Those that the shop has: of a style, one colour and size is enough. */
  protected async inStock(items: GoodsItem[]) {
    if (!items.length) return items;
    const { loadVersion } = this;
    const spuIds = [...new Set(items.map(({ tenantSpuId }) => tenantSpuId))];
    const stock = await this.editStore.stockOfStyles(spuIds);
    if (loadVersion === this.loadVersion) this.takeStock(spuIds, stock);
    const keys = Object.keys(stock).filter((key) => Number(stock[key]?.stockNum) > 0);
    const found = new Set(this.goodsSelectionMode === 'SKU' ? keys : keys.map(styleKey));
    return items.filter((item) => found.has(this.selectionKey(item)));
  }

  /** Stock outside this shop may be looked at. */
  get showsOtherShops() {
    return StrideShopStockStore.isOffered;
  }

  protected forgetStock() {
    this.inventory.clear();
    this.spuInventoryTotals.clear();
  }

  private takeStock(spuIds: number[], stock: StockMap) {
    const records = Object.entries(stock).flatMap(([key, record]) =>
      record ? [[key, record] as const] : [],
    );
    const totals = new Map(spuIds.map((id) => [String(id), 0]));
    for (const [key, { stockNum }] of records) {
      const id = styleKey(key);
      totals.set(id, plus(totals.get(id) ?? 0, stockNum));
    }
    runInAction(() => {
      this.inventory.merge(records);
      this.spuInventoryTotals.merge(totals);
    });
  }

  // --- What the customer or supplier bought before

  get lastpriceEnable() {
    const { billType, customer } = this.editStore;
    return Boolean(billKind(billType).isSold && customer) && stores.commonStore.enableLastPrice;
  }

  private get pricesBySku() {
    const isPricedBySku = stores.commonStore.businessParams.price_by_sku === '1';
    return isPricedBySku && this.goodsSelectionMode === 'SKU';
  }

  /** By colour and size only where the goods have prices of their own for these. */
  lastPriceOf({ key, tenantSpuId, priceBySku }: GoodsItem): Price | undefined {
    return this.lastPriceData.get(this.pricesBySku && priceBySku ? key : String(tenantSpuId));
  }

  isLastPriceKnown({ tenantSpuId }: GoodsItem) {
    return this.pricedStyles.has(tenantSpuId);
  }

  async loadLastPrice(spuIds = this.allSPUIds) {
    const { customer } = this.editStore;
    if (!this.lastpriceEnable || !customer || !spuIds.length) return;
    const asked = { tenantSpuIds: spuIds.join(), compId: customer.id };
    const { pricesBySku } = this;
    const ask = () =>
      Promise.all([
        BillApiSvc.fetchLastPrice({ ...asked, shopId: stores.commonStore.shopId }),
        pricesBySku ? BillApiSvc.fetchSkuLastPrice(asked) : undefined,
      ]);
    try {
      const [styles, skus] = await this.editStore.formerDeals.read(asked.tenantSpuIds, ask);
      if (this.editStore.customer?.id !== customer.id) return;
      const prices = [
        ...(styles.data?.rows ?? []).map((row): [string, Price] => [
          String(row.tenantSpuId),
          row.price,
        ]),
        ...(skus?.data?.rows ?? []).map((row): [string, Price] => [goodsKeyOf(row), row.price]),
      ];
      for (const id of spuIds) this.pricedStyles.add(id);
      runInAction(() => this.lastPriceData.merge(prices));
    } catch (error) {
      kzlog(`选款列表->上次价加载失败 （${(error as Error).message}）`);
      if (this.editStore.customer?.id !== customer.id) return;
      // In vain once more, they keep nobody from selling: the bill asks before it is paid.
      for (const id of spuIds) {
        if (this.unreadStyles.has(id)) this.pricedStyles.add(id);
        this.unreadStyles.add(id);
      }
    }
  }

  loadBuyRecord(spuIds = this.allSPUIds) {
    return this.loadBuyCounts(GoodsApi.fetchSalesGoodBuyCount, spuIds);
  }

  loadPurBuyRecord(spuIds = this.allSPUIds) {
    return this.loadBuyCounts(GoodsApi.fetchPurchaseGoodBuyCount, spuIds);
  }

  private async loadBuyCounts(fetch: typeof GoodsApi.fetchSalesGoodBuyCount, spuIds: number[]) {
    const { customer } = this.editStore;
    const { salesShowHisrecByColorSize, shopId } = stores.commonStore;
    if (!salesShowHisrecByColorSize || !spuIds.length || !customer) return;
    const isWanted = () => this.editStore.customer?.id === customer.id;
    await loadInBackground(async () => {
      if (!isWanted()) return;
      const { data } = await fetch({
        jsonParam: { compId: customer.id, tenantSpuIds: spuIds.join(), shopId },
      });
      if (!isWanted()) return;
      const counts = (data?.rows ?? []).map<[string, Price | undefined]>((row) => [
        String(row.tenantSpuId),
        row.price,
      ]);
      runInAction(() => this.buyCountData.merge(counts));
    });
  }

  get salesNumAndRepEnable() {
    const { goodsSelectionMode, salesSecondsaleCheck, salesCheckBackNum } = stores.commonStore;
    const isChecked = salesSecondsaleCheck || salesCheckBackNum;
    return goodsSelectionMode === 'SKU' && Boolean(this.editStore.customer) && isChecked;
  }

  async loadSalesNumAndRep(spuIds = this.allSPUIds) {
    const { customer } = this.editStore;
    if (!this.salesNumAndRepEnable || !customer || !spuIds.length) return;
    const isWanted = () => this.editStore.customer?.id === customer.id;
    await loadInBackground(async () => {
      if (!isWanted()) return;
      const { type, originData } = this.editStore;
      const excludeBillId = type === 'edit' ? originData?.main.id : undefined;
      const { data } = await BillApiSvc.loadSalesNumAndRep({
        jsonParam: {
          tenantSpuIds: spuIds,
          compId: customer.id,
          ...(excludeBillId && { excludeBillId }),
        },
      });
      if (!isWanted()) return;
      const byStyle = new Map<string, Map<string, SoldGoods>>();
      for (const row of data?.rows ?? []) {
        const id = String(row.tenantSpuId);
        const known = byStyle.get(id) ?? new Map(this.salesNumAndRepData.get(id));
        byStyle.set(id, known.set(goodsKeyOf(row), row));
      }
      runInAction(() => this.salesNumAndRepData.merge(byStyle));
    });
  }

  /** On how many bills the customer bought this colour and size. */
  boughtTimes({ key, tenantSpuId }: GoodsItem): number {
    return this.salesNumAndRepData.get(String(tenantSpuId))?.get(key)?.salesRecordNum ?? 0;
  }

  /** Another customer bought other things at other prices. */
  protected forgetPartner() {
    this.pricedStyles.clear();
    this.unreadStyles.clear();
    this.lastPriceData.clear();
    this.buyCountData.clear();
    this.salesNumAndRepData.clear();
  }

  // --- Pictures

  async loadRealImageUrl() {
    const { loadVersion } = this;
    const missing = this.dataSource.filter(
      ({ docId, tenantSpuId }) => docId && !this.realImagesMap.has(String(tenantSpuId)),
    );
    const texts = [...new Set(missing.map(({ docId }) => docId))];
    if (!texts.length) return;
    const batches = Array.from({ length: Math.ceil(texts.length / PICTURES_AT_ONCE) }, (_, index) =>
      texts.slice(index * PICTURES_AT_ONCE, (index + 1) * PICTURES_AT_ONCE).join(),
    );
    await loadInBackground(async () => {
      if (loadVersion !== this.loadVersion) return;
      const answers = await Promise.all(batches.map(getUrlFromAllByHeight.loadRealImageUrl));
      if (loadVersion !== this.loadVersion) return;
      const found: Record<string, PictureVariants> = Object.assign(
        {},
        ...answers.map(({ data }) => data),
      );
      const pictures = missing.map(({ docId, tenantSpuId }) => [
        String(tenantSpuId),
        docId.split(',').flatMap((id) => found[id] ?? []),
      ]) as [string, PictureRecord[]][];
      runInAction(() => this.realImagesMap.merge(pictures));
    });
  }
}
