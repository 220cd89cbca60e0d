import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { SkuQuery } from '../../db/SkuQuery';
import type { Sku } from '../../db/tables/Sku';
import { discounted } from '../editor/linePrice';
import type { SPUItem } from '../editor/SPUItem';
import { goodsKeyOf } from '../editor/styleMap';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { type Cell, CellGridStore, type GridOptions } from './CellGridStore';
import type { ColorSizeItem } from './ColorSizeItem';
import { mayEditPrice, priceTypeName, priceTypeOf } from './goodsPrice';

/** Fills a style whose colours and sizes have prices of their own. */
export class DiffPriceGroupGoodsSelStore extends CellGridStore {
  goodsSKUItems = new Map<string, Sku>();
  /** What the customer paid last for each colour and size. */
  lastPriceData = new Map<string, number>();
  /** The colour whose sizes are shown. */
  private chosen?: ColorSizeItem = undefined;

  constructor(item: SPUItem, billStore: PickerEditorStore, options?: GridOptions) {
    super(item, billStore, options);
    makeObservable<DiffPriceGroupGoodsSelStore, 'chosen'>(this, {
      goodsSKUItems: observableRef,
      lastPriceData: observableRef,
      chosen: observableRef,
      selectedColor: computed,
      cells: computed,
      selectColor: action,
      updatePrice: action,
    });
  }

  get goodsItem() {
    return this.item.goodsItem;
  }

  get editPriceable() {
    return mayEditPrice(this.billStore, this.goodsItem);
  }

  get priceTypeName() {
    return priceTypeName(priceTypeOf(this.billStore, this.goodsItem));
  }

  get selectedColor(): ColorSizeItem | undefined {
    return this.colors.find(({ ID }) => ID === this.chosen?.ID) ?? this.colors[0];
  }

  selectColor(color: ColorSizeItem) {
    this.chosen = color;
  }

  /** The sizes of the chosen colour that have a price. */
  get cells(): Cell[] {
    const { selectedColor, goodsSKUItems, sizes } = this;
    if (!selectedColor) return [];
    const cells = sizes
      .map((size) => this.cellOf(selectedColor, size))
      .filter(({ key }) => !this.checkIsFilterItem(key));
    return goodsSKUItems.size ? cells.filter(({ key }) => goodsSKUItems.has(key)) : cells;
  }

  /** What is entered in a cell, with the price that it gets on the bill. */
  lineOf({ key }: Cell) {
    const { detailItems } = this.item;
    const lines = this.sale?.prices.asOnBill(detailItems) ?? detailItems;
    return lines.find(({ goodsItem }) => goodsItem.key === key);
  }

  async load() {
    await Promise.all([this.loadColorSizeItems(), this.loadGoodsInv(), this.loadLastPrices()]);
  }

  override async loadColorSizeItems() {
    const skus = await SkuQuery.getSKUItemsWithSPUId(this.goodsItem.tenantSpuId);
    const items = skus.map((sku) => [goodsKeyOf(sku), sku] as const);
    runInAction(() => {
      this.goodsSKUItems = new Map(items);
    });
    await super.loadColorSizeItems();
  }

  protected loadFormerPrices() {
    return this.loadLastPrices();
  }

  async loadLastPrices() {
    const { sale, goodsItem } = this;
    const customer = sale?.customer;
    runInAction(() => {
      this.lastPriceData = new Map();
    });
    if (!customer || !stores.commonStore.enableLastPrice) return;
    if (goodsItem.isSpecialPrice || sale.promotions?.holdsPriceOf(goodsItem)) return;
    const rows = await sale.formerDeals.loadLastSalePriceV2(goodsItem.spuID).catch(() => []);
    if (sale.customer?.id !== customer.id) return;
    const prices = rows
      .filter(({ price }) => Number(price))
      .map((row) => [goodsKeyOf(row), Number(row.price)] as const);
    runInAction(() => {
      this.lastPriceData = new Map(prices);
      for (const [key, line] of this.item.details) {
        line.updateGoods({ lastPrice: this.lastPriceData.get(key) });
      }
      this.renewPrices();
    });
  }

  updateNum(cell: Cell, num: number) {
    return this.change([cell], () => this.entered(num));
  }

  typeNum(cell: Cell, num: number) {
    this.type([cell], this.entered(num));
  }

  stepNum(cell: Cell, step: number) {
    return this.change([cell], (num) => this.stepped(num, step));
  }

  updatePrice({ key }: Cell, price: number) {
    const line = this.item.details.get(key);
    if (!line) return;
    this.typedKeys.add(key);
    line.realPrice = price;
  }

  /** 0.8 stands for 80%. */
  updateDiscount(cell: Cell, rate: number) {
    const line = this.item.details.get(cell.key);
    if (line) this.updatePrice(cell, discounted(line.price, rate));
  }

  /** The goods of a cell with its own prices. */
  override goodsOf(cell: Cell) {
    return GoodsItem.copy(super.goodsOf(cell), {
      skuItem: this.goodsSKUItems.get(cell.key),
      lastPrice: this.lastPriceData.get(cell.key),
    });
  }

  protected priceOf(goodsItem: GoodsItem) {
    return this.billStore.realPriceOf(goodsItem, this.billStore.getPrice(goodsItem));
  }
}
