import { makeAutoObservable, observableRef } from 'mobx';
import type { PictureSource } from '../../components/picture/ReportingImage';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { specOrder } from '../../db/specOrder';
import { GoodsStockModifyStore } from '../editor/stock/GoodsStockModifyStore';
import { GoodsApi, type StockSheetRow } from '../GoodsApi';
import { FIGURES, GoodsInvModel, sumOf, sumOfShops } from './GoodsInvModel';

/** The style that the sheet is about. */
export interface SheetGoods {
  key: number;
  name: string;
  code: string;
  price?: string;
  imageURL?: PictureSource;
  /** It comes from a list of another shop's goods, whose stock isn't corrected from here. */
  isElsewhere?: boolean;
}

/** In the order in which the keys first appear. */
function grouped<Item>(items: Item[], keyOf: (item: Item) => string) {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const key = keyOf(item);
    groups.set(key, [...(groups.get(key) ?? []), item]);
  }
  return groups;
}

/** What a style sold, what is left of it and where it went, by colour, size and shop. */
export class GoodPurchaseSaleStockStore {
  goodItem?: SheetGoods = undefined;
  /** By colour. */
  invMap = new Map<string, GoodsInvModel[]>();
  isLoaded = false;
  /** The corrections of the stock are shown in place of the figures. */
  showModifyRecord = false;
  records = new GoodsStockModifyStore();
  private readonly reads = new NewestRequest();

  constructor() {
    makeAutoObservable<GoodPurchaseSaleStockStore, 'reads'>(
      this,
      { goodItem: observableRef, invMap: observableRef, records: observableRef, reads: false },
      { autoBind: true },
    );
  }

  /** Another style empties the sheet: nothing of the former one is shown under its name. */
  setGoodItem(goods: SheetGoods) {
    this.reset();
    // A copy: the same style opened again is another opening.
    this.goodItem = { ...goods };
    this.records = new GoodsStockModifyStore(goods.key);
  }

  /** A sheet has gone; the next one may have been opened while it went. */
  close(opened?: SheetGoods) {
    if (this.goodItem === opened) this.reset();
  }

  private reset() {
    this.reads.drop();
    this.goodItem = undefined;
    this.invMap = new Map();
    this.isLoaded = false;
    this.showModifyRecord = false;
  }

  get isLoading() {
    return this.reads.isRunning;
  }

  get enableShowAllShop() {
    const { hasPermission, Features } = PermissionSvc;
    return stores.commonStore.shops.length > 1 && hasPermission(Features.other.showMultiShopStock);
  }

  load() {
    const shopId = this.enableShowAllShop ? 0 : stores.commonStore.shopId;
    const request = GoodsApi.fetchStockSheet({
      jsonParam: { tenantSpuId: this.goodItem?.key, shopId },
    });
    return this.reads.apply(Promise.all([request, specOrder()]), ([{ data }, order]) => {
      const sorted = { rows: [...(data.rows ?? [])].sort(order) };
      if (shopId) this.setInvRows(sorted);
      else this.setAllShopInvRows(sorted);
      this.isLoaded = true;
    });
  }

  setInvRows({ rows = [] }: { rows?: StockSheetRow[] }) {
    this.show(rows.map((row) => new GoodsInvModel(row)));
  }

  setAllShopInvRows({ rows = [] }: { rows?: StockSheetRow[] }) {
    const shops = grouped(
      rows.map((row) => new GoodsInvModel(row)),
      ({ simpleKey }) => simpleKey,
    );
    this.show([...shops.values()].map(sumOfShops));
  }

  private show(models: GoodsInvModel[]) {
    this.invMap = grouped(models, ({ data }) => String(data.colorId));
  }

  /** Colour by colour, each followed by its shops while they are open. */
  get dataSource(): { model: GoodsInvModel; isShop: boolean }[] {
    return [...this.invMap.values()]
      .flat()
      .flatMap((model) => [
        { model, isShop: false },
        ...(model.isOpen ? model.allShopItem.map((shop) => ({ model: shop, isShop: true })) : []),
      ]);
  }

  /** The figures of the whole style, in the order of the columns. */
  get sums(): number[] {
    const models = [...this.invMap.values()].flat();
    return FIGURES.map((_figure, index) => sumOf(models.map(({ details }) => details[index])));
  }

  toggleRecords() {
    this.showModifyRecord = !this.showModifyRecord;
  }

  showRecords() {
    this.showModifyRecord = true;
  }
}
