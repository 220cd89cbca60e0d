import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { known } from '../../components/list/ListBaseStore';
import { plus, round } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { BillType } from '../BillType';
import { BillDetailItem } from '../editor/BillDetailItem';
import { shownNum } from '../editor/enteredNum';
import { isTooCheap } from '../editor/isTooCheap';
import { SPUItem } from '../editor/SPUItem';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { loadSaleHistory } from '../goodsRecords/loadSaleHistory';
import type { SaleNumAndRepItem } from '../goodsRecords/SaleNumAndRepItem';
import { type Cell, CellGridStore, type GridOptions, sum, type TypedGrid } from './CellGridStore';
import type { ColorSizeItem } from './ColorSizeItem';
import { mayEditPrice } from './goodsPrice';

interface Options extends GridOptions {
  /** The stock that the opener shows for the style. */
  injectStockNum?: number;
}

/** Fills one style with the same quantity of a size in several colours at once. */
export class GroupGoodsSelectionStore extends CellGridStore {
  /** What a taken piece costs; returned ones have prices of their own. */
  realPrice: number;
  /** Several colours may be chosen at once, and a number counts for each of them. It ends with the style. */
  isMultiple: boolean;
  /** Somebody wanted to enter pieces before he had chosen a colour. */
  lacksColor = false;
  salesNumAndRep = new Map<string, SaleNumAndRepItem>();

  private readonly selectedIds: Set<number>;
  private readonly injectStockNum?: number;
  private isPriceTyped: boolean;

  constructor(item: SPUItem, billStore: PickerEditorStore, options: Options = {}) {
    super(item, billStore, options);
    this.realPrice = item.realPrice;
    this.injectStockNum = options.injectStockNum;
    this.isPriceTyped = options.typed?.isPriced ?? false;
    this.selectedIds = observable.set(options.typed?.colors);
    this.isMultiple = this.selectedIds.size > 1;
    makeObservable<this, 'isPriceTyped'>(this, {
      realPrice: observable,
      isPriceTyped: observable,
      isMultiple: observable,
      lacksColor: observable,
      salesNumAndRep: observableRef,
      showColorItems: computed,
      selectedColors: computed,
      showSizeItems: computed,
      giftColorSizeItems: computed,
      toggleColorItem: action,
      askForColor: action,
      setMultiple: action,
      deleteDetailItems: action,
      updateRealPrice: action,
    });
  }

  override get typed(): TypedGrid {
    const { isPriceTyped: isPriced, selectedIds } = this;
    return { ...super.typed, isPriced, colors: [...selectedIds] };
  }

  // --- Rows

  /** The colours that have a cell to fill. */
  get showColorItems() {
    return this.colors.filter((color) =>
      this.sizes.some((size) => !this.checkIsFilterItem(this.cellOf(color, size).key)),
    );
  }

  get selectedColors() {
    return this.showColorItems.filter((color) => this.isSelected(color));
  }

  /** The sizes that have a cell to fill in one of the chosen colours. */
  get showSizeItems() {
    const { selectedColors, showColorItems } = this;
    const colors = selectedColors.length ? selectedColors : showColorItems;
    return this.sizes.filter((size) =>
      colors.some((color) => !this.checkIsFilterItem(this.cellOf(color, size).key)),
    );
  }

  get giftColorSizeItems(): Cell[] {
    return this.giftItem.detailItems.flatMap(({ goodsItem }) => {
      const color = this.colors.find(({ ID }) => ID === goodsItem.colorID);
      const size = this.sizes.find(({ ID }) => ID === goodsItem.sizeID);
      return color && size ? this.cellOf(color, size) : [];
    });
  }

  /** There is nothing to choose in a style of one colour. */
  isSelected({ ID }: ColorSizeItem) {
    return this.colors.length === 1 || this.selectedIds.has(ID);
  }

  /** The pieces of a size in the chosen colours. */
  sizeNum(size: ColorSizeItem) {
    return sum(this.sizeNums(size));
  }

  /** The pieces of a size in each chosen colour that has it. */
  sizeNums(size: ColorSizeItem) {
    const { numForAll, item, billStore } = this;
    return this.selectedCells(size).map(({ key }) =>
      shownNum(billStore, numForAll ?? item.details.get(key)?.num),
    );
  }

  sizeStock(size: ColorSizeItem) {
    const { invData } = this;
    return known(invData, sum(this.selectedCells(size).map(({ key }) => invData?.[key]?.stockNum)));
  }

  /** What the other bills of a stock check have counted of a size; nothing where they haven't. */
  sizeCounted(size: ColorSizeItem) {
    return sum(this.selectedCells(size).map(({ key }) => this.billStore.countedOf?.(key)));
  }

  /** The customer bought the size before in one of the chosen colours. */
  isBoughtAgain(size: ColorSizeItem) {
    if (!stores.commonStore.salesSecondsaleCheck) return false;
    return this.selectedCells(size).some(
      ({ key }) => Number(this.salesNumAndRep.get(key)?.salesRecordNum) > 0,
    );
  }

  get showStockNum() {
    return this.injectStockNum ?? this.item.goodsItem.stockNum;
  }

  // --- Loading

  async load() {
    await Promise.all([
      this.loadColorSizeItems(),
      this.loadGoodsInv(),
      this.loadLastPrice(),
      this.loadSalesNumAndRep(),
    ]);
    this.renewPrices();
  }

  /** What was the only colour stays chosen when the style gets another. */
  override async loadColorSizeItems() {
    const { selectedColors } = this;
    await super.loadColorSizeItems();
    runInAction(() => {
      for (const { ID } of selectedColors) this.selectedIds.add(ID);
    });
  }

  /**
   * What somebody has agreed on for those on the bill: more of a piece becomes one line with them, who corrects them sees
   * it here, and a supplier has one price for a style.
   */
  private get agreedPrice() {
    const { billStore, item, colors, sizes, corrects, linesOnBill } = this;
    const isOnlyOne = colors.length === 1 && sizes.length === 1;
    const isBought = billStore.billType === BillType.PURCHASE;
    if (!(isOnlyOne || isBought || corrects) || !mayEditPrice(billStore, item.goodsItem))
      return undefined;
    // What was given away says nothing of further pieces, nor what only a colleague may give.
    const [line, ...others] = linesOnBill.filter(
      (one) => one.isTaken && (one.realPrice || corrects) && !isTooCheap(one, billStore),
    );
    if (!line || others.some(({ realPrice }) => realPrice !== line.realPrice)) return undefined;
    const isUsual = line.isAt(billStore.realPriceOf(line.goodsItem, line.price));
    return isUsual ? undefined : line.realPrice;
  }

  protected override get terms() {
    return [...super.terms, this.agreedPrice];
  }

  protected loadFormerPrices() {
    return Promise.all([this.loadLastPrice(), this.loadSalesNumAndRep()]);
  }

  /** What the customer paid last becomes the price, unless the user typed one meanwhile. */
  async loadLastPrice() {
    const { sale } = this;
    const customer = sale?.customer;
    const { goodsItem } = this.item;
    const isWanted =
      customer &&
      stores.commonStore.enableLastPrice &&
      !goodsItem.isSpecialPrice &&
      !sale.promotions?.holdsPriceOf(goodsItem);
    const lastPrice = isWanted
      ? await sale.formerDeals.loadLastSalePrice(goodsItem.spuID).catch(() => undefined)
      : undefined;
    if (sale?.customer?.id !== customer?.id) return;
    runInAction(() => {
      const { item } = this;
      item.goodsItem = GoodsItem.copy(item.goodsItem, { lastPrice });
      this.renewPrices();
    });
  }

  async loadSalesNumAndRep() {
    const { tenantSpuId } = this.item.goodsItem;
    const history = this.sale && loadSaleHistory(this.sale, tenantSpuId);
    const items = await history?.catch(() => undefined);
    if (!items) return;
    runInAction(() => {
      this.salesNumAndRep = items;
    });
  }

  // --- Choosing colours

  askForColor() {
    this.lacksColor = true;
  }

  toggleColorItem({ ID }: ColorSizeItem) {
    this.lacksColor = false;
    const isSelected = this.selectedIds.has(ID);
    if (!this.isMultiple) this.selectedIds.clear();
    if (isSelected) this.selectedIds.delete(ID);
    else this.selectedIds.add(ID);
  }

  setMultiple(isMultiple: boolean) {
    this.isMultiple = isMultiple;
    if (!isMultiple && this.selectedIds.size > 1) this.selectedIds.clear();
  }

  // --- Quantities

  /** Sets the quantity of a size, or of all sizes, in each chosen colour. */
  updateDetailItems(num: number, size?: ColorSizeItem) {
    return this.change(this.selectedCells(size), () => this.entered(num));
  }

  typeNum(num: number, size?: ColorSizeItem) {
    this.type(this.selectedCells(size), this.entered(num), !size);
  }

  addDetailItems(step: number, size?: ColorSizeItem) {
    return this.change(this.selectedCells(size), (num) => this.stepped(num, step));
  }

  deleteDetailItems(size: ColorSizeItem) {
    for (const { key } of this.selectedCells(size)) this.item.details.delete(key);
  }

  /** Gives away one more piece of the size in each chosen colour. */
  addGifts(size: ColorSizeItem) {
    return this.change(this.selectedCells(size), (num) => plus(num, 1), true);
  }

  deleteGift({ key }: Cell) {
    this.giftItem.details.delete(key);
  }

  /** The user's price holds for all pieces, also for those that are still to come. */
  updateRealPrice(price: number) {
    this.isPriceTyped = true;
    for (const key of this.item.details.keys()) this.typedKeys.add(key);
    this.realPrice = price;
    this.item.realPrice = price;
  }

  /** What is on the bill already, but for what comes back beside it. */
  private get pricedLines() {
    const { disablePositiveGoods } = this.billStore;
    return this.linesOnBill.filter(({ isTaken }) => isTaken || disablePositiveGoods);
  }

  /** What the entered pieces cost, or else those on the bill. */
  private get prices() {
    const entered = this.item.detailItems.filter(({ num }) => num > 0);
    const lines = entered.length ? entered : this.pricedLines;
    const own = lines.map(({ realPrice }) => realPrice);
    const { exchangePrice } = this;
    const exchanged =
      this.sale?.prices.exchangesLeft(this.item.goodsItem, this.enteredReturns) ?? 0;
    // Those that are taken beside the exchange cost what they do without it.
    const hasMore = plus(0, ...entered.map(({ num }) => num)) > exchanged;
    const prices = exchangePrice === undefined ? own : [exchangePrice, ...(hasMore ? own : [])];
    const { priceScale } = stores.commonStore;
    return [...new Set(prices.map((price) => round(price, priceScale)))];
  }

  private get enteredReturns() {
    return this.item.detailItems.filter(({ num }) => num < 0);
  }

  private get exchangePrice() {
    return this.sale?.prices.exchangePrice(this.item.goodsItem, this.enteredReturns);
  }

  /** The lowest and the highest, where no single one is that of all pieces until somebody types it. */
  get differentPrices(): string | undefined {
    const { prices } = this;
    if (this.isPriceTyped || prices.length < 2) return undefined;
    return [Math.min(...prices), Math.max(...prices)].join('–');
  }

  /** What each entered piece costs. */
  get shownPrice() {
    const isEntered = this.item.detailItems.some(({ num }) => num > 0);
    const hasOwn = isEntered || this.exchangePrice !== undefined;
    return hasOwn && !this.isPriceTyped ? this.prices[0] : this.realPrice;
  }

  /** A price that is typed alone is meant for the pieces on the bill. */
  protected override get repricedLines() {
    // Where the fields say what the bill has in all, there are none beside them.
    const hasPieces = this.item.detailItems.some(({ num }) => num !== 0);
    if (!this.isPriceTyped || hasPieces || this.corrects) return [];
    return this.pricedLines.map((line) => {
      const repriced = BillDetailItem.copy(line);
      repriced.agreePrice(this.realPrice);
      return repriced;
    });
  }

  /** The typed price is the one of all of them. */
  override correctLines() {
    super.correctLines();
    if (this.isPriceTyped) this.updateRealPrice(this.realPrice);
    else this.renewPrices();
  }

  protected override isPriced(key: string) {
    return this.isPriceTyped || super.isPriced(key);
  }

  protected priceOf() {
    return this.realPrice;
  }

  protected override renewPrices() {
    const { item, billStore } = this;
    if (!this.isPriceTyped) {
      this.realPrice =
        this.agreedPrice ??
        billStore.realPriceOf(item.goodsItem, billStore.getPrice(item.goodsItem));
    }
    super.renewPrices();
  }

  /** Only what is taken says what the style costs, where a style has one price on the bill. */
  protected override saveLines(lines: BillDetailItem[]) {
    const taken = new SPUItem(this.item.goodsItem, this.item.price, this.realPrice);
    for (const line of lines) if (line.num >= 0) taken.details.set(line.goodsItem.key, line);
    this.billStore.commitDetailItems(taken);
    super.saveLines(lines.filter(({ num }) => num < 0));
  }

  private selectedCells(size?: ColorSizeItem): Cell[] {
    const sizes = size ? [size] : this.showSizeItems;
    const cells = this.selectedColors.flatMap((color) =>
      sizes.map((one) => this.cellOf(color, one)),
    );
    return cells.filter(({ key }) => !this.checkIsFilterItem(key));
  }
}
