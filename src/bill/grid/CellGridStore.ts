import {
  action,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { roundNum } from '../../core/numbers/roundNum';
import { stepped } from '../../core/numbers/stepped';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import { GoodsItem } from '../../db/GoodsItem';
import type { StockMap } from '../../goods/GoodsApi';
import { billKind } from '../billKinds';
import { askPriceOfAll } from '../editor/askPriceOfAll';
import { assertDiscounts } from '../editor/assertDiscounts';
import { BillDetailItem } from '../editor/BillDetailItem';
import { enteredNum, shownNum } from '../editor/enteredNum';
import { exceedsStock } from '../editor/exceedsStock';
import { readStyle, renewStyle } from '../editor/renewStyle';
import { SPUItem } from '../editor/SPUItem';
import { trackSaleGoodsCommitted } from '../editor/saleGoodsSource';
import type { PlainStyle } from '../editor/styleMap';
import { goodsKeyOf, toPlainStyles } from '../editor/styleMap';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { SaleEditorStore } from '../sale/SaleEditorStore';
import { type ColorSizeItem, loadColorSizes } from './ColorSizeItem';
import { EntryQueue } from './EntryQueue';

/** What was typed in a grid, as it outlives the application. */
export interface TypedGrid {
  taken: PlainStyle;
  gifts: PlainStyle;
  /** Cells whose price was typed. */
  pricedKeys: string[];
  /** Where all cells have one price: whether it was typed. */
  isPriced?: boolean;
  /** The chosen colours. */
  colors?: number[];
  corrects?: boolean;
}

export interface GridOptions {
  typed?: TypedGrid;
  isMoveGoods?: boolean;
  /** Colours and sizes that can't be filled. */
  filterSpuItems?: { tenantSpuId: number; colorId: number; sizeId: number }[];
}

/** One colour and size of the style. */
export interface Cell {
  color: ColorSizeItem;
  size: ColorSizeItem;
  /** As the goods' key. */
  key: string;
}

interface Change {
  cell: Cell;
  from: number;
  to: number;
}

/** Nothing where there is nothing to add up. */
export function sum(nums: (number | undefined)[]) {
  const known = nums.filter((num) => num !== undefined);
  return known.length ? plus(0, ...known) : undefined;
}

/** The quantities of one style by colour and size, until they go onto the bill. */
export abstract class CellGridStore {
  item: SPUItem;
  /** The same style with the pieces that are given away. */
  giftItem: SPUItem;
  colors: ColorSizeItem[] = [];
  sizes: ColorSizeItem[] = [];
  /** What stands here takes the place of what the bill had of the style, instead of being added. */
  corrects: boolean;
  /** The number on its way, which isn't taken over yet. The sums have it already. */
  private typing?: { cells: Cell[]; num: number; isForAll: boolean } = undefined;
  /** Absent until it was loaded. */
  invData?: StockMap = undefined;

  /** Cells whose price was typed: an answer that comes later leaves it. */
  protected readonly typedKeys: Set<string>;
  private readonly filteredKeys: Set<string>;
  private readonly entries = new EntryQueue();
  private isCommitted = false;
  private stopFollowing: (() => void)[] = [];

  constructor(
    item: SPUItem,
    readonly billStore: PickerEditorStore,
    readonly options: GridOptions = {},
  ) {
    this.item = item;
    const { typed } = options;
    this.giftItem = typed ? billStore.styleFrom(typed.gifts) : SPUItem.copy(item);
    this.corrects = typed?.corrects ?? false;
    this.typedKeys = new Set(typed?.pricedKeys);
    this.filteredKeys = new Set(options.filterSpuItems?.map(goodsKeyOf));
    makeObservable<this, 'typing' | 'type' | 'renewPrices' | 'followCustomer' | 'followCount'>(
      this,
      {
        item: observableRef,
        giftItem: observableRef,
        colors: observableRef,
        sizes: observableRef,
        invData: observableRef,
        corrects: observable,
        typing: observableRef,
        type: action,
        endTyping: action,
        correctLines: action,
        followCount: action,
        totalNum: computed,
        hasEntries: computed,
        clear: action,
        renewPrices: action,
        followCustomer: action,
      },
    );
  }

  /** What a taken piece costs. */
  protected abstract priceOf(goodsItem: GoodsItem): number;

  /** The same where some are on the bill already: one more costs what was agreed for those, unless it is priced here. */
  private costOf(goodsItem: GoodsItem) {
    const agreed = this.isPriced(goodsItem.key) ? undefined : this.billStore.agreedFor(goodsItem);
    return agreed?.realPrice ?? this.priceOf(goodsItem);
  }

  /** Learns what the customer paid before, and prices by it what nobody has priced here. */
  protected abstract loadFormerPrices(): Promise<unknown>;

  get totalNum() {
    return plus(this.item.totalNum, this.giftItem.totalNum);
  }

  get shownNum() {
    return shownNum(this.billStore, plus(this.totalNum, ...this.typedMore()));
  }

  /** What is being typed in one field for all sizes: each of them shows it. */
  protected get numForAll() {
    return this.typing?.isForAll ? this.typing.num : undefined;
  }

  /** How many more that are than there were, in each cell or in those of a colour. */
  private typedMore(color?: ColorSizeItem) {
    const { cells = [], num = 0 } = this.typing ?? {};
    const own = cells.filter((cell) => !color || cell.color.ID === color.ID);
    return own.map(({ key }) => minus(num, this.item.details.get(key)?.num ?? 0));
  }

  /** Whether there is anything to put on the bill. */
  get hasEntries() {
    const { item, giftItem, repricedLines } = this;
    const lines = [...this.linesToSave(item), ...this.linesToSave(giftItem, true)];
    return lines.length + repricedLines.length > 0;
  }

  /** What is on the bill already, and gets nothing here but another price. */
  protected get repricedLines(): BillDetailItem[] {
    return [];
  }

  get typed(): TypedGrid {
    const { item: taken, giftItem: gifts, typedKeys, corrects } = this;
    const styles = toPlainStyles(Object.entries({ taken, gifts }));
    return { taken: styles.taken, gifts: styles.gifts, pricedKeys: [...typedKeys], corrects };
  }

  /** The lines of the style that are on the bill already. */
  get linesOnBill() {
    return this.billStore.SPUDetails.get(String(this.item.goodsItem.spuID))?.detailItems ?? [];
  }

  /** What is entered next is for a piece that comes back, and keeps its price. */
  get isExchange() {
    return Boolean(this.sale?.prices.exchangesLeft(this.item.goodsItem));
  }

  /**
   * A sale prices its pieces by each other, and what comes back isn't worth what comes new, nor a free piece what the others
   * are: there each line is changed.
   */
  get canCorrect() {
    const { isSold, withoutPrices } = billKind(this.billStore.billType);
    if (this.corrects || isSold) return false;
    const { linesOnBill } = this;
    const skus = new Set(linesOnBill.map(({ goodsItem }) => goodsItem.key));
    return (
      withoutPrices ||
      (skus.size === linesOnBill.length && linesOnBill.every(({ num }) => num >= 0))
    );
  }

  /**
   * From now on the fields say what the bill has in all: what nobody has typed is as it was, and so is what
   * a line says besides.
   */
  correctLines() {
    this.corrects = true;
    const { details } = this.item;
    const typed = new Map(details);
    for (const line of this.linesOnBill) {
      const { key } = line.goodsItem;
      const entered = typed.get(key);
      // Pieces below 0 have a line of their own.
      const num = entered?.num ?? plus(details.get(key)?.num ?? 0, line.num);
      const corrected = BillDetailItem.copy(line, { num });
      if (entered && this.typedKeys.has(key)) corrected.realPrice = entered.realPrice;
      details.set(key, corrected);
      this.typedKeys.add(key);
    }
  }

  /** The pieces that are being corrected, by colour and size. */
  private get correctedNums() {
    const nums = new Map<string, number>();
    for (const { num, goodsItem } of this.corrects ? this.linesOnBill : []) {
      nums.set(goodsItem.key, plus(nums.get(goodsItem.key) ?? 0, num));
    }
    return nums;
  }

  /** What is scanned, or taken off the bill, beside the fields isn't undone by them. */
  private followCount(nums: Map<string, number>, former: Map<string, number>) {
    const { details } = this.item;
    for (const key of former.keys()) if (!nums.has(key)) details.delete(key);
    for (const [key, num] of nums) {
      const line =
        details.get(key) ?? this.linesOnBill.find(({ goodsItem }) => goodsItem.key === key);
      const more = minus(num, former.get(key) ?? 0);
      if (!line || !more) continue;
      details.set(key, BillDetailItem.copy(line, { num: plus(details.get(key)?.num ?? 0, more) }));
    }
  }

  /** The pieces of a colour. */
  colorNum(color: ColorSizeItem) {
    const lines = this.item.detailItems.filter(({ goodsItem }) => goodsItem.colorID === color.ID);
    const num = sum([...lines.map((line) => line.num), ...this.typedMore(color)]);
    return shownNum(this.billStore, num);
  }

  get enableGift() {
    return this.billStore.enableGift;
  }

  get maxLines() {
    return this.billStore.maxLines;
  }

  cellOf(color: ColorSizeItem, size: ColorSizeItem): Cell {
    return { color, size, key: [this.item.goodsItem.spuID, color.ID, size.ID].join('_') };
  }

  /** Whether the cell can't be filled. */
  checkIsFilterItem(key: string) {
    return this.filteredKeys.has(key);
  }

  // --- Loading

  addObs() {
    EventBus.on(EventTypes.SYNC_GOODS, this.updateSPUItem);
    EventBus.on(EventTypes.REFRESH_GOODS_INV, this.notifyLoadInv);
    const { billStore, options, item } = this;
    // What was typed before the application ended costs what it costs now.
    if (options.typed) this.updateSPUItem({ spuIds: [item.goodsItem.spuID] });
    this.stopFollowing = [
      reaction(
        () => ({ nums: this.correctedNums, corrects: this.corrects }),
        ({ nums }, former) => {
          if (former.corrects && !this.isCommitted) this.followCount(nums, former.nums);
        },
      ),
      reaction(
        () => billStore.stockShopId,
        () => this.loadGoodsInv(),
      ),
      reaction(
        () => [billStore.customer?.id, billStore.date].join(),
        () => this.followCustomer(),
      ),
      reaction(
        () => this.terms,
        () => this.renewPrices(),
        { equals: compareShallow },
      ),
    ];
  }

  removeObs() {
    EventBus.off(EventTypes.SYNC_GOODS, this.updateSPUItem);
    EventBus.off(EventTypes.REFRESH_GOODS_INV, this.notifyLoadInv);
    for (const stop of this.stopFollowing) stop();
  }

  async loadColorSizeItems() {
    const { colors, sizes } = await loadColorSizes(this.item.goodsItem);
    runInAction(() => {
      this.colors = colors;
      this.sizes = sizes;
    });
  }

  loadGoodsInv() {
    return loadInBackground(() => this.readGoodsInv());
  }

  private async readGoodsInv() {
    const { spuID } = this.item.goodsItem;
    const { stockShopId } = this.billStore;
    const invData = await this.billStore.stockOfStyles([spuID]);
    if (stockShopId !== this.billStore.stockShopId) return;
    const stockNum = plus(0, ...Object.values(invData).map((stock) => stock?.stockNum ?? 0));
    runInAction(() => {
      this.invData = invData;
      this.item.goodsItem = GoodsItem.copy(this.item.goodsItem, { stockNum });
      for (const line of this.item.detailItems) {
        line.updateGoods({ stockNum: invData[line.goodsItem.key]?.stockNum ?? 0 });
      }
    });
  }

  notifyLoadInv = ({ spuId }: { spuId?: number | string } = {}) => {
    if (String(spuId) === String(this.item.goodsItem.spuID)) this.loadGoodsInv();
  };

  /** The style changed: what was entered for colours and sizes that are left stays. */
  updateSPUItem = async ({ spuIds = [] }: { spuIds?: (number | string)[] } = {}) => {
    const { spuID } = this.item.goodsItem;
    if (!spuIds.map(String).includes(String(spuID))) return;
    try {
      const stored = await readStyle(spuID);
      runInAction(() => {
        for (const item of [this.item, this.giftItem]) renewStyle(item, stored);
        this.renewPrices();
      });
      await this.loadColorSizeItems();
    } catch {
      // The grid stays as it was.
    }
  };

  // --- Prices

  /** What is agreed on beside the grid, and changes what its goods cost. */
  protected get terms(): unknown[] {
    const { billStore } = this;
    const { discount, goodsPriceType, promotions } = billStore;
    const { goodsItem } = this.item;
    const offers = [
      promotions?.timeLimitOf(goodsItem, billStore.getPrice(goodsItem)),
      promotions?.holdsPriceOf(goodsItem),
    ];
    return [discount, goodsPriceType, ...offers];
  }

  /** What nobody has priced here costs what it costs on the bill now. */
  protected renewPrices() {
    const { item, giftItem, billStore } = this;
    for (const style of [item, giftItem]) {
      style.price = billStore.getPrice(style.goodsItem);
      for (const line of style.detailItems) line.price = billStore.getPrice(line.goodsItem);
    }
    for (const [key, line] of item.details) {
      if (this.typedKeys.has(key)) continue;
      if (line.num < 0) this.loadReturnPrice(key);
      else line.realPrice = this.costOf(line.goodsItem);
    }
  }

  /** Somebody else paid other prices before, and got others back. */
  private followCustomer() {
    const { item } = this;
    const unknown = { lastPrice: null, returnPrice: null };
    item.goodsItem = GoodsItem.copy(item.goodsItem, unknown);
    for (const line of item.detailItems) line.updateGoods(unknown);
    this.renewPrices();
    this.loadFormerPrices();
  }

  // --- Quantities

  clear() {
    this.item.details.clear();
    this.giftItem.details.clear();
  }

  updateGiftDetails(cell: Cell, num: number) {
    return this.change([cell], () => num, true);
  }

  stepGiftDetails(cell: Cell, step: number) {
    return this.change([cell], (num) => stepped(num, step), true);
  }

  /** Waits for what was entered last, and passes on why it was refused. */
  settle() {
    return this.entries.settle();
  }

  /** Puts the pieces on the bill, once; false when that was done already. */
  async commit(saleTrackingSource?: string) {
    await this.settle();
    if (this.isCommitted) return false;
    const { billStore, item, giftItem } = this;
    const lines = this.linesToSave(item);
    const gifts = this.linesToSave(giftItem, true);
    const { repricedLines } = this;
    assertDiscounts([...lines, ...repricedLines], billStore);
    for (const line of lines) line.isPriced = this.isPriced(line.goodsItem.key);
    this.isCommitted = true;
    if (!this.corrects) await askPriceOfAll(billStore, lines);
    runInAction(() => {
      for (const line of repricedLines) billStore.updateDetailItem(line);
      if (this.corrects) billStore.deleteSPUItem(item.goodsItem.spuID);
      this.saveLines(lines.filter((line) => !billStore.takeOff(line)));
      billStore.commitDetailItems(giftItem, true);
    });
    const entries = [
      ...lines.map((line) => ({ item: line })),
      ...gifts.map((line) => ({ item: line, isGift: true })),
    ];
    trackSaleGoodsCommitted(billStore, entries, saleTrackingSource);
    return true;
  }

  protected isPriced(key: string) {
    return this.typedKeys.has(key);
  }

  protected saveLines(lines: BillDetailItem[]) {
    for (const line of lines) this.billStore.saveDetailItem(line);
  }

  protected get sale() {
    return this.billStore instanceof SaleEditorStore ? this.billStore : undefined;
  }

  protected goodsOf({ color, size, key }: Cell) {
    const { invData } = this;
    return GoodsItem.copy(this.item.goodsItem, {
      colorID: color.ID,
      colorName: color.name,
      sizeID: size.ID,
      sizeName: size.name,
      // Those that the shop never had aren't in the answer.
      stockNum: invData && (invData[key]?.stockNum ?? 0),
    });
  }

  protected entered(num: number) {
    return enteredNum(this.billStore, num);
  }

  /** One more is one more of what is entered, whichever way it goes. */
  protected stepped(num: number, step: number) {
    return this.entered(stepped(shownNum(this.billStore, num), step));
  }

  /** Changes all these cells, or none when one of them can't be. */
  protected change(cells: Cell[], next: (num: number) => number, isGift = false) {
    return this.entries.add(this.write(cells, next, isGift));
  }

  /** Hears of each number on the way. One that is there already is no entry, and nobody hears of its end. */
  protected type(cells: Cell[], num: number, isForAll = false) {
    const isNew = cells.some(({ key }) => (this.item.details.get(key)?.num ?? 0) !== num);
    this.typing = isNew ? { cells, num, isForAll } : undefined;
  }

  /** Nothing is typed any more. */
  endTyping() {
    this.typing = undefined;
  }

  private async write(cells: Cell[], next: (num: number) => number, isGift: boolean) {
    this.endTyping();
    const { details } = isGift ? this.giftItem : this.item;
    const changes = cells
      .map((cell): Change => {
        const from = details.get(cell.key)?.num ?? 0;
        return { cell, from, to: roundNum(next(from)) };
      })
      .filter(({ to }) => this.isAllowed(to));
    if (!this.enableAddDetails(changes, isGift)) {
      throw new Error(t('tooManyLines', { n: this.maxLines }));
    }
    const missing = changes.filter((change) => this.lacksStock(change));
    if (missing.length) {
      const names = missing.map(({ cell }) => `${cell.color.name}/${cell.size.name}`);
      throw new Error(captioned(t('stockNumNotEnough'), listed(names)));
    }
    runInAction(() => {
      for (const { cell, to } of changes) this.setNum(cell, to, isGift);
    });
    if (isGift) return;
    const turned = changes.filter(({ from, to }) => from < 0 !== to < 0);
    await Promise.all(turned.map(({ cell }) => this.reprice(cell)));
  }

  private isAllowed(num: number) {
    return num >= 0 || this.billStore.enableNegativeGoods;
  }

  /** A sale has no line without pieces; other bills say so when there are none. */
  private isSaved(num: number | undefined, isGift: boolean) {
    const { billType, isOrder } = this.billStore;
    const keepsEmpty = !isGift && (billKind(billType).keepsEmptyLines || isOrder);
    return num === 0 ? Boolean(keepsEmpty) : num !== undefined;
  }

  private linesToSave(item: SPUItem, isGift = false) {
    return item.detailItems.filter(({ num }) => this.isSaved(num, isGift));
  }

  /** Whether the bill has room. Goods that are on it already need no line of their own. */
  private enableAddDetails(changes: Change[], isGift: boolean) {
    const { billStore, item, giftItem } = this;
    const isNew = (goodsItem: GoodsItem, num: number, isFree: boolean) =>
      !(isFree ? billStore.giftDetails : billStore.details).has(
        billStore.detailsKey(goodsItem, num),
      );
    const { details } = isGift ? giftItem : item;
    const added = changes.filter(
      ({ cell, to }) =>
        this.isSaved(to, isGift) &&
        !this.isSaved(details.get(cell.key)?.num, isGift) &&
        isNew(this.goodsOf(cell), to, isGift),
    );
    if (!added.length) return true;
    const entered = [item, giftItem].flatMap((style) => {
      const isFree = style === giftItem;
      return this.linesToSave(style, isFree).filter((line) =>
        isNew(line.goodsItem, line.num, isFree),
      );
    });
    const count = billStore.alreadyAddedOrStashedDetailsCount + entered.length + added.length;
    return count <= this.maxLines;
  }

  private lacksStock({ cell, from, to }: Change) {
    if (this.options.isMoveGoods) return false;
    const { billStore, item, giftItem } = this;
    const goodsItem = this.goodsOf(cell);
    const entered = [item, giftItem].map(({ details }) => details.get(cell.key)?.num ?? 0);
    const { stockNum } = goodsItem;
    const picked = minus(plus(0, ...entered), this.correctedNums.get(cell.key) ?? 0);
    return exceedsStock(billStore, { goodsItem, stockNum, picked, change: minus(to, from) });
  }

  private setNum(cell: Cell, num: number, isGift: boolean) {
    const { details } = isGift ? this.giftItem : this.item;
    const line = details.get(cell.key);
    if (line) {
      line.num = num;
      return;
    }
    const added = this.billStore.goodsDetailItem(this.goodsOf(cell));
    added.num = num;
    added.realPrice = this.costOf(added.goodsItem);
    details.set(cell.key, added);
  }

  /** Pieces that turned into returned ones, or back, cost something else, unless somebody has said what. */
  private async reprice({ key }: Cell) {
    if (this.isPriced(key)) return;
    const line = this.item.details.get(key);
    if (!line) return;
    if (line.num < 0) await this.loadReturnPrice(key);
    else {
      runInAction(() => {
        line.realPrice = this.costOf(line.goodsItem);
      });
    }
  }

  private async loadReturnPrice(key: string) {
    const { sale } = this;
    const line = this.item.details.get(key);
    if (!line || !sale) return;
    const { customer } = sale;
    const priced = BillDetailItem.copy(line);
    await sale.prices.loadReturnPrice(priced);
    const current = this.item.details.get(key);
    if (!current || current.num >= 0 || this.typedKeys.has(key)) return;
    if (sale.customer?.id !== customer?.id) return;
    runInAction(() => {
      const { lastPrice, returnPrice } = priced.goodsItem;
      current.updateGoods({ lastPrice, returnPrice });
      current.realPrice = priced.realPrice;
    });
  }
}
