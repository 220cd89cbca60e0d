import { action, computed, makeObservable, observable } from 'mobx';
import { minus, plus, round, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { listed } from '../../core/texts/punctuation';
import { AppLogger } from '../../core/usage/AppLogger';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi } from '../../goods/GoodsApi';
import type { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { coinMode } from '../RoundMode';
import type { SalePromotions } from '../sale/SalePromotions';
import { BillDetailItem } from './BillDetailItem';
import { isTooCheap } from './isTooCheap';
import { bestDiscount, linePrice } from './linePrice';
import { roundAmount } from './roundAmount';
import { SPUItem } from './SPUItem';
import { priceOfType, salePriceType } from './salePriceType';
import {
  lineKey,
  linesOf,
  ownKey,
  removeLine,
  type StyleMap,
  styleKey,
  toPlainStyles,
} from './styleMap';

export type ScanType = 'add' | 'reduction' | 'gift';

const styleMap = () => observable.map<string, SPUItem>({}, { deep: false });
const isFilled = ({ num }: BillDetailItem) => num !== 0;

const totalOf = (lines: readonly BillDetailItem[], value: (line: BillDetailItem) => number) =>
  plus(0, ...lines.map(value));

/** The goods of a bill, those picked but not confirmed yet, and what they cost. */
export abstract class BillLinesStore {
  abstract readonly billType: BillType;
  abstract readonly priceType: 'sale' | 'purchase';
  /** Names this bill to the server, which stores it only once; the next bill has another one. */
  hashkey = '';

  isOrder = false;
  mode: 'SKU' | 'SPU' = 'SKU';
  /** "desc" lists the latest style first. */
  goodsOrderBy = 'desc';
  goodsPriceType = 1;

  SPUDetails = styleMap();
  giftSPUDetails = styleMap();
  unconfirmedSPUDetails = styleMap();
  unconfirmedGiftSPUDetails = styleMap();
  /** The goods that were found last, be it for an earlier bill, were scanned and not picked from the list. */
  scansGoods = false;

  /** What goods get anyway; 1 stands for no discount. */
  ownDiscount = 1;
  /** What somebody takes off the whole bill. */
  typedDiscount?: number = undefined;

  /** The offers of the shop that change its prices; only a sale has them. */
  readonly promotions?: SalePromotions = undefined;

  constructor() {
    makeObservable(this, {
      hashkey: observable,
      isOrder: observable,
      mode: observable,
      goodsOrderBy: observable,
      goodsPriceType: observable,
      ownDiscount: observable,
      typedDiscount: observable,
      details: computed,
      giftDetails: computed,
      unconfirmedDetails: computed,
      unconfirmedGiftDetails: computed,
      sections: computed,
      salesMoney: computed,
      totalNum: computed,
      addDetailItem: action,
      stashDetailItem: action,
      deleteStashedItem: action,
      commitGoodsItems: action,
      commitDetailItems: action,
      updateDetailItem: action,
      saveDetailItem: action,
      deleteDetailItem: action,
      deleteSPUItem: action,
      updateDiscount: action,
    });
  }

  // --- Lines

  /** All lines on the bill by line key, the latest style first where the user wants it so. */
  get details() {
    return linesOf(new Map(this.orderedStyles));
  }

  get giftDetails() {
    return linesOf(this.giftSPUDetails);
  }

  get unconfirmedDetails() {
    return linesOf(this.unconfirmedSPUDetails);
  }

  get unconfirmedGiftDetails() {
    return linesOf(this.unconfirmedGiftSPUDetails);
  }

  get detailItems() {
    return [...this.details.values()];
  }

  get unConfirmDetailsItems() {
    return [...this.unconfirmedDetails.values()];
  }

  get sections() {
    return this.orderedStyles.map(([key, item]) => ({
      key: `${item.goodsItem.key}_${item.totalNum > 0}_${key}`,
      data: item.isCollapse ? item.detailItems : [],
      item,
    }));
  }

  get alreadyAddedDetailsCount() {
    return this.details.size + this.giftDetails.size;
  }

  /** The lines on the bill and those still being picked, each counted once. */
  get alreadyAddedOrStashedDetailsCount() {
    const isNew = (lines: Map<string, BillDetailItem>) => (line: BillDetailItem) =>
      isFilled(line) && !lines.has(this.detailsKey(line.goodsItem, line.num));
    return (
      this.alreadyAddedDetailsCount +
      this.unConfirmDetailsItems.filter(isNew(this.details)).length +
      [...this.unconfirmedGiftDetails.values()].filter(isNew(this.giftDetails)).length
    );
  }

  get totalNum() {
    const lines = [...this.details.values(), ...this.giftDetails.values()];
    return this.toPrice(totalOf(lines, (line) => line.num));
  }

  get stashedTotalNum() {
    const lines = [...this.unConfirmDetailsItems, ...this.unconfirmedGiftDetails.values()];
    return this.toPrice(totalOf(lines, (line) => line.num));
  }

  get stashedTotalMoney() {
    return this.moneyOf(this.unConfirmDetailsItems);
  }

  get salesMoney() {
    return this.moneyOf(this.detailItems);
  }

  /** The same as its page shows it. */
  get shownGoodsMoney() {
    return this.salesMoney;
  }

  get noReturnSalesMoney() {
    return this.moneyOf(this.detailItems.filter((line) => line.roundMoney > 0));
  }

  /** The lowest discount that a line may have; 0 stands for none. */
  get minDiscount() {
    return 0;
  }

  /** Stock figures are hidden. */
  get showInv() {
    return false;
  }

  get enableGift() {
    return false;
  }

  detailsKey(goodsItem: GoodsItem, num: number) {
    return lineKey(goodsItem.key, num);
  }

  /** The lines of the same goods that go the same way: one for each price. */
  linesLike({ goodsItem, num }: Pick<BillDetailItem, 'goodsItem' | 'num'>, isGift = false) {
    const lines = this.committedStyles(isGift).get(String(goodsItem.spuID))?.detailItems ?? [];
    return lines.filter((line) => line.goodsItem.key === goodsItem.key && line.num < 0 === num < 0);
  }

  /**
   * The line that one more piece joins without a word about its price: of several the one at the usual price, and none
   * that somebody has given away, or a colleague has let go for less than the user may.
   */
  lineFor(goodsItem: GoodsItem, num: number, isGift = false) {
    const lines = this.linesLike({ goodsItem, num }, isGift);
    const isUsual = (line: BillDetailItem) =>
      line.isAt(this.realPriceOf(line.goodsItem, line.price, num < 0));
    const isForAll = isGift || num < 0 || !this.hasPricesApart;
    const isOpen = (line: BillDetailItem) => line.realPrice && !isTooCheap(line, this);
    return lines.find(isUsual) ?? lines.find((line) => isForAll || isOpen(line));
  }

  /** What a picked line would change if its price held for all: nobody has said whether it does. */
  linesPricedOtherwise(line: BillDetailItem) {
    const isSaid = line.isPriced && line.num && !this.isGivenAway(line) && !this.lineAt(line);
    return isSaid ? this.linesPricedWith(line) : [];
  }

  /** One price holds for the same goods, or for their whole style where paper has only one. */
  private linesPricedWith(line: BillDetailItem) {
    if (!this.hasOnePricePerStyle) return this.linesLike(line);
    const lines = this.SPUDetails.get(String(line.goodsItem.spuID))?.detailItems ?? [];
    return lines.filter(({ num }) => num < 0 === line.num < 0);
  }

  /** The most lines that a bill can have. */
  get maxLines(): number {
    return stores.commonStore.maxCountOfBillCommitDetails;
  }

  /** Whether a piece may still be added; goods that are on the bill always may. */
  enableAddOrStash(goodsKey: string, mode: ScanType = 'add', maxCount = 0) {
    if (mode === 'gift') {
      if ([1, -1].some((num) => this.giftDetails.has(lineKey(goodsKey, num)))) return true;
    } else {
      const key = lineKey(goodsKey, mode === 'add' ? 1 : -1);
      const stashed = this.unconfirmedDetails.get(goodsKey);
      if (this.details.has(key) || (stashed && lineKey(goodsKey, stashed.num) === key)) return true;
    }
    return this.alreadyAddedOrStashedDetailsCount < (maxCount || this.maxLines);
  }

  hasGift(goodsItem: GoodsItem) {
    return [1, -1].some((num) => this.giftDetails.has(this.detailsKey(goodsItem, num)));
  }

  // --- Prices

  getPrice(goodsItem: GoodsItem): number {
    const { skuItem, purchasePrice } = goodsItem;
    return this.priceType === 'sale'
      ? priceOfType(goodsItem, salePriceType(goodsItem, this.goodsPriceType))
      : Number(skuItem?.purPrice ?? purchasePrice);
  }

  /** Of the whole bill. */
  get discount() {
    return bestDiscount(this.ownDiscount, this.typedDiscount);
  }

  /** What the goods cost on this bill, taken or returned, unless somebody prices them. */
  realPriceOf(
    goodsItem: GoodsItem,
    price: number,
    isReturn = false,
    typedDiscount = this.typedDiscount,
  ): number {
    const terms = {
      price,
      isReturn,
      isHeld: Boolean(this.promotions?.holdsPriceOf(goodsItem)),
      discount: this.discountOf(goodsItem, isReturn, typedDiscount),
      typedDiscount,
    };
    const usual = linePrice(goodsItem, terms);
    const rule = this.promotions?.timeLimitOf(goodsItem, usual);
    const own = rule ? linePrice(goodsItem, { ...terms, rule }) : usual;
    // An offer has to be cheaper than what pieces cost that nobody exchanges.
    return isReturn ? own : this.exchangedPrice(goodsItem, price, own);
  }

  /**
   * What a piece costs where some of its line are taken for others that come back: these keep the favour that the others
   * had. The rest costs what it would alone, as the shop rounds its prices.
   */
  private exchangedPrice({ exchanged }: GoodsItem, price: number, own: number) {
    if (!exchanged) return own;
    const { salesPriceRoundoffMode, priceScale } = stores.commonStore;
    const usual = roundAmount(own, salesPriceRoundoffMode, priceScale);
    const saved = minus(usual, times(price, exchanged.rate));
    return minus(usual, times(exchanged.share, saved));
  }

  /** A new line, of 0 pieces where the stock allows none. */
  goodsDetailItem(goodsItem: GoodsItem, isReturn = false) {
    const price = this.getPrice(goodsItem);
    return this.newLine(goodsItem, {
      price,
      realPrice: this.realPriceOf(goodsItem, price, isReturn),
      num: this.mayTakeOne(goodsItem) ? 1 : 0,
    });
  }

  /** The style as pickers show it, priced but without lines. */
  newStyle(goodsItem: GoodsItem) {
    const copy = GoodsItem.copy(goodsItem, { colorName: '', sizeName: '' });
    const price = this.getPrice(copy);
    // A customer's last price belongs to one colour and size.
    const plain = GoodsItem.copy(copy, { lastPrice: null, returnPrice: null });
    return new SPUItem(copy, price, this.realPriceOf(plain, price));
  }

  /** 0.8 stands for 80%, as in all stores and lines. Fields convert what is typed. */
  updateDiscount(rate: number) {
    this.typedDiscount = rate;
  }

  // --- Changes

  addDetailItem(goodsItem: GoodsItem, num = 1, isGift = false): void | Promise<void> {
    const line = this.lineFor(goodsItem, num, isGift);
    if (line) {
      line.num = plus(line.num, num);
      return;
    }
    const added = this.goodsDetailItem(goodsItem, num < 0);
    added.num = num;
    this.addLine(added, isGift);
  }

  stashDetailItem(goodsItem: GoodsItem, isGift = false) {
    const styles = isGift ? this.unconfirmedGiftSPUDetails : this.unconfirmedSPUDetails;
    const added = this.goodsDetailItem(goodsItem);
    added.key = goodsItem.key;
    const style = styles.get(styleKey(goodsItem.key)) ?? this.styleOf(added);
    const line = style.details.get(goodsItem.key);
    // Whoever picks one more sees what it will cost.
    const agreed = this.agreedFor(goodsItem);
    if (agreed && !isGift) added.costLike(agreed);
    if (line) line.num = plus(line.num, added.num);
    else style.details.set(goodsItem.key, added);
    styles.set(String(goodsItem.spuID), style);
  }

  deleteStashedItem(goodsKey: string, isGift = false) {
    removeLine(isGift ? this.unconfirmedGiftSPUDetails : this.unconfirmedSPUDetails, goodsKey);
  }

  /** Puts what was picked on the bill. */
  commitGoodsItems(): void | Promise<void> {
    this.commitStash(this.unconfirmedSPUDetails, false);
    this.commitStash(this.unconfirmedGiftSPUDetails, true);
  }

  /** Puts the lines of a style that was filled in a picker on the bill. */
  commitDetailItems(spuItem: SPUItem, isGift = false) {
    const content = JSON.stringify(toPlainStyles([[String(spuItem.goodsItem.spuID), spuItem]]));
    AppLogger.logDefault(
      `\n 用户提交货品数据:\n1:单据类型：${this.billType}\n2:是否是赠品：${isGift} \n 3:内容${content}`,
    );
    for (const line of spuItem.detailItems) {
      if (!isGift || isFilled(line)) this.addLine(line, isGift);
    }
  }

  /** Fewer pieces come off those on the bill first: only what isn't there comes back. Tells whether nothing is left. */
  takeOff(line: BillDetailItem) {
    if (line.num >= 0) return false;
    for (const taken of this.linesLike({ goodsItem: line.goodsItem, num: 1 }).reverse()) {
      const num = Math.min(taken.num, -line.num);
      taken.num = minus(taken.num, num);
      line.num = plus(line.num, num);
      if (num && !taken.num) this.deleteDetailItem(taken.key);
    }
    return !line.num;
  }

  /**
   * Whose price one more piece has: that of the same goods, or of other sizes where paper has one price
   * for them. Who types what a style costs to buy means all that he adds of it from then on.
   */
  agreedFor(goodsItem: GoodsItem) {
    const { spuID, priceBySku } = goodsItem;
    const isAgreed = (line?: BillDetailItem) =>
      line?.isTaken && line.realPrice && !line.goodsItem.exchanged && !isTooCheap(line, this);
    const same = this.lineFor(goodsItem, 1);
    if (isAgreed(same)) return same;
    if (priceBySku) return undefined;
    const lines = this.SPUDetails.get(String(spuID))?.detailItems ?? [];
    if (this.hasOnePricePerStyle) return lines.find(isAgreed);
    const isBought = billKind(this.billType).party === 'provider';
    return isBought ? lines.findLast((line) => line.isTyped && isAgreed(line)) : undefined;
  }

  /** Puts a line on the bill that somebody has just picked. */
  private addLine(line: BillDetailItem, isGift: boolean) {
    if (!isGift && !line.isPriced && line.isTaken) {
      line.costLike(this.agreedFor(line.goodsItem) ?? line);
    }
    this.saveDetailItem(line, isGift);
  }

  /** Adds a line, or its pieces to those of the same goods: priced ones only to those that cost as much. */
  saveDetailItem(line: BillDetailItem, isGift = false) {
    if (isGift || this.isGivenAway(line)) {
      this.join(line, true, this.lineFor(line.goodsItem, line.num, true));
    } else if (line.isPriced) this.join(line, false, this.lineAt(line));
    else this.join(line, false, this.lineFor(line.goodsItem, line.num));
  }

  /** "Buy two, get one": what is free beside the same goods that are paid. */
  private isGivenAway(line: BillDetailItem) {
    const isFree = line.isPriced && line.isTaken && !line.realPrice;
    return isFree && this.enableGift && this.linesPricedWith(line).some((one) => one.realPrice);
  }

  /** The same goods at the same price. Shops pass goods on at one price each. */
  protected lineAt(line: BillDetailItem, isGift = false) {
    const others = this.linesLike(line, isGift).filter((one) => one !== line);
    return isGift || !this.hasPricesApart
      ? others[0]
      : others.find((one) => one.isAt(line.realPrice));
  }

  protected join(line: BillDetailItem, isGift: boolean, present?: BillDetailItem) {
    const styles = this.committedStyles(isGift);
    const id = String(line.goodsItem.spuID);
    const style = styles.get(id) ?? this.styleOf(line);
    line.isGift = isGift;
    if (present) {
      line.key = present.key;
      present.num = plus(present.num, line.num);
      if (line.rem !== present.rem) present.rem = listed([present.rem, line.rem].filter(Boolean));
      if (line.isPriced) present.costLike(line);
    } else {
      line.key = ownKey(this.detailsKey(line.goodsItem, line.num), style.details);
      style.details.set(line.key, line);
      styles.set(id, style);
    }
    // From now on it is priced like all others on the bill.
    line.costLike(line);
    line.isPriced = false;
  }

  /** Takes over what a line editor changed. */
  updateDetailItem(line: BillDetailItem) {
    const { isGift } = line;
    const styles = this.committedStyles(isGift);
    const style = styles.get(styleKey(line.key));
    const present = style?.details.get(line.key);
    if (!style || !present) return;
    const isOther = present.goodsItem.key !== line.goodsItem.key;
    const isTurned = present.num < 0 !== line.num < 0;
    // Another size may cost something else by itself.
    const isRepriced = present.realPrice !== line.realPrice && (line.isPriced || !isOther);
    if (isOther) {
      const { goodsItem, price, isPriced } = line;
      // The saved line was one of other goods.
      Object.assign(present, { goodsItem, price, isPriced, originData: undefined, isSaved: false });
    }
    present.num = line.num;
    if (line.isPriced || present.realPrice !== line.realPrice) present.costLike(line);
    present.rem = line.rem;
    if (isRepriced && this.hasOnePricePerStyle && !this.isOrder) {
      style.costLike(line);
    }
    if (!isOther && !isTurned) return;
    // Taken goods became returned ones, or the other way round, or others of their style.
    const { lastPrice, returnPrice } = line.goodsItem;
    present.updateGoods({ lastPrice, returnPrice });
    const same = this.lineAt(present, isGift);
    if (same) {
      removeLine(styles, present.key);
      this.join(present, isGift, same);
      return;
    }
    // The line keeps its place.
    const key = ownKey(this.detailsKey(present.goodsItem, present.num), style.details);
    Object.assign(present, { key, isPriced: false });
    style.details.replace(style.detailItems.map((one) => [one.key, one]));
  }

  deleteDetailItem(key: string, isGift = false) {
    removeLine(this.committedStyles(isGift), key);
  }

  deleteSPUItem(spuId: number | string, isGift = false) {
    this.committedStyles(isGift).delete(String(spuId));
  }

  /** The shop that the goods of this bill come from, where it is another one. */
  get stockShopId(): number | undefined {
    return undefined;
  }

  /** What there is where the goods of this bill come from. */
  stockOfStyles(spuIds: readonly number[]) {
    return GoodsApi.fetchGoodsInventory(spuIds, this.stockShopId);
  }

  /** Reads the stock of the goods; nothing is applied for an owner that isn't current any more. */
  async loadGoodsInv(goodsItems: readonly GoodsItem[], owner?: { isCurrent(): boolean }) {
    const spuIds = [...new Set(goodsItems.map((item) => item.spuID))];
    if (!spuIds.length) return;
    const inventory = await this.stockOfStyles(spuIds);
    if (owner && !owner.isCurrent()) return;
    for (const item of goodsItems) {
      item.stockNum = inventory[item.key]?.stockNum ?? item.stockNum;
    }
  }

  // --- Shared with the editors built on this one

  protected get isSold() {
    return Boolean(billKind(this.billType).isSold);
  }

  /** So many the money of this bill has. */
  protected get decimals() {
    return stores.commonStore.priceScale;
  }

  toPrice(value: number) {
    return round(value, this.decimals);
  }

  /** What the same goods came to when the bill was saved. */
  protected moneyThen(_exact: number): number | undefined {
    return undefined;
  }

  protected discountOf(goodsItem: GoodsItem, _isReturn: boolean, typedDiscount?: number) {
    const isByGoods = this.isSold && stores.commonStore.discountsByGoods;
    return bestDiscount(isByGoods ? (goodsItem.discount ?? 1) : this.ownDiscount, typedDiscount);
  }

  protected newLine(goodsItem: GoodsItem, values: Partial<BillDetailItem>) {
    const { salesDetailRoundoffMode, salesPriceRoundoffMode } = stores.commonStore;
    return new BillDetailItem(goodsItem, {
      ...values,
      ...(this.isSold && {
        roundMode: salesDetailRoundoffMode,
        priceRoundMode: salesPriceRoundoffMode,
      }),
    });
  }

  /** Whether one more piece may be picked. */
  protected mayTakeOne(_goodsItem: GoodsItem) {
    return true;
  }

  /** Whether a picked line says something. */
  protected isWorthAdding(line: BillDetailItem) {
    return isFilled(line);
  }

  protected committedStyles(isGift: boolean) {
    return isGift ? this.giftSPUDetails : this.SPUDetails;
  }

  get orderedStyles() {
    const styles = [...this.SPUDetails];
    return this.goodsOrderBy === 'desc' ? styles.reverse() : styles;
  }

  /** The same goods can be on it at several prices. */
  protected get hasPricesApart() {
    return Boolean(billKind(this.billType).party);
  }

  private get hasOnePricePerStyle() {
    return stores.commonStore.salesPrintSizehead === '1';
  }

  private styleOf({ goodsItem, price, realPrice }: BillDetailItem) {
    return new SPUItem(goodsItem, price, realPrice);
  }

  protected moneyOf(lines: readonly BillDetailItem[]) {
    const money = totalOf(lines, (line) => line.roundMoney);
    const { salesRoundoffMode } = stores.commonStore;
    const isAsPaid = lines.every((line) => line.isAsPaid);
    const mode = isAsPaid ? coinMode([salesRoundoffMode]) : salesRoundoffMode;
    const now = roundAmount(money, this.isSold ? mode : undefined, this.decimals);
    return this.moneyThen(money) ?? now;
  }

  private commitStash(styles: StyleMap, isGift: boolean) {
    const note = isGift ? '用户提交货品数据(赠品)' : '用户提交货品数据';
    const content = JSON.stringify(toPlainStyles(styles));
    for (const line of linesOf(styles).values()) {
      if (this.isWorthAdding(line)) this.addLine(line, isGift);
    }
    AppLogger.logDefault(`\n ${note}:\n单据类型：${this.billType}\n${content}`);
    styles.clear();
  }
}
