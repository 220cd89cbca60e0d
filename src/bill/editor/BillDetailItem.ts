import { computed, makeObservable, observable, observableRef } from 'mobx';
import { divide, round, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { coinMode, RoundMode } from '../RoundMode';
import type { LoadedLine } from './LoadedBill';
import { discounted } from './linePrice';
import { roundAmount } from './roundAmount';
import { shownShare } from './shownShare';

export type Cost = Pick<BillDetailItem, 'realPrice' | 'isTyped'>;

/** One colour and size on a bill, either taken or returned. */
export class BillDetailItem {
  goodsItem: GoodsItem;
  /** The key in its bill; lines that are still being picked have the key of their goods. */
  key = '';
  /** Negative for returned goods. */
  num = 1;
  price = 0;
  /** The agreed unit price. */
  realPrice = 0;
  /** What somebody has typed for it. That holds for as long as it costs just so much. */
  typedPrice?: number = undefined;
  /** What was agreed while it was picked holds for those on the bill, too. */
  isPriced = false;
  rem = '';
  unit?: number | string;
  isGift = false;
  roundMode: RoundMode = RoundMode.None;
  priceRoundMode: RoundMode = RoundMode.None;
  /** The line as it was when its bill was loaded. */
  originData?: LoadedLine;
  /** That bill is saved, and is being changed. */
  isSaved = false;

  constructor(goodsItem: GoodsItem, values: Partial<BillDetailItem> = {}) {
    this.goodsItem = goodsItem;
    Object.assign(this, values);
    makeObservable(this, {
      goodsItem: observableRef,
      num: observable,
      price: observable,
      realPrice: observable,
      rem: observable,
      // A long bill adds up all its lines whenever one changes.
      money: computed,
      roundMoney: computed,
      isTaken: computed,
    });
  }

  static copy(line: BillDetailItem, changes?: Partial<BillDetailItem>) {
    const { goodsItem, key, num, price, realPrice, isPriced, rem, unit, isGift } = line;
    const { typedPrice, roundMode, priceRoundMode, originData, isSaved } = line;
    return new BillDetailItem(GoodsItem.copy(goodsItem), {
      key,
      num,
      price,
      realPrice,
      typedPrice,
      isPriced,
      rem,
      unit,
      isGift,
      roundMode,
      priceRoundMode,
      originData,
      isSaved,
      ...changes,
    });
  }

  /**
   * Who changes something else of a saved bill changes no price: another business may have sold the goods for cents that
   * this shop doesn't use.
   */
  private get keepsPrice() {
    return this.isSaved && this.realPrice === this.originData?.realPrice;
  }

  /** What was paid for goods comes back as it was, also where the shop rounds what it sells. */
  get isAsPaid() {
    return this.num < 0 && this.realPrice === this.goodsItem.returnPrice;
  }

  /** What comes back pays others like it. */
  roundPrice(price: number) {
    if (this.num < 0 && price === this.goodsItem.returnPrice) return price;
    const { priceScale } = stores.commonStore;
    const rounded = roundAmount(price, this.priceRoundMode, priceScale);
    // Sums of a long bill follow its goods only where they must.
    if (rounded === price || !this.goodsItem.exchanged) return rounded;
    // Of several pieces it is an average: rounded to money, they would come to something else.
    return round(price, this.num === 1 ? priceScale : 4);
  }

  /**
   * Whether it costs so much. An exchange that was left has its prices as they were shown, for as many pieces as there
   * were then.
   */
  isAt(price: number) {
    if (this.roundPrice(price) === this.roundRealPrice) return true;
    const { priceScale } = stores.commonStore;
    const { exchanged } = this.goodsItem;
    return Boolean(exchanged) && round(price, priceScale) === round(this.realPrice, priceScale);
  }

  get roundRealPrice() {
    return this.keepsPrice ? this.realPrice : this.roundPrice(this.realPrice);
  }

  get money() {
    return times(this.num, this.realPrice);
  }

  /** What the line costs on paper, from the price that is printed beside it. */
  get roundMoney() {
    const { num, money: saved } = this.originData ?? {};
    if (this.keepsPrice && this.num === num && saved !== undefined) return saved;
    const money = times(this.num, this.roundRealPrice);
    const mode = this.isAsPaid ? coinMode([this.roundMode]) : this.roundMode;
    return roundAmount(money, mode, stores.commonStore.priceScale);
  }

  /** Whoever asks only this isn't bothered by one more piece. */
  get isTaken() {
    return this.num > 0;
  }

  /** Somebody said what it costs: no name, offer or discount changes that. */
  get isTyped() {
    return this.isPriced || this.typedPrice === this.realPrice;
  }

  /** Whether it has that discount of the whole bill. */
  hasBillDiscount(rate: number) {
    return !this.isTyped && this.isAt(discounted(this.price, rate));
  }

  get discount() {
    return this.price ? divide(this.realPrice, this.price) : 1;
  }

  get roundDiscount() {
    return round(this.discount, 4);
  }

  get showDiscount() {
    return this.discountAt(this.realPrice);
  }

  /** The discount that a unit price comes to, as it is shown. */
  discountAt(realPrice: number) {
    const { price, priceRoundMode } = this;
    return shownShare(price, realPrice, priceRoundMode, stores.commonStore.priceScale);
  }

  /** Takes over a price, and whether somebody has typed it. */
  costLike({ realPrice, isTyped }: Cost) {
    this.realPrice = realPrice;
    this.typedPrice = isTyped ? realPrice : undefined;
  }

  /** Somebody says what it costs while he picks it. */
  agreePrice(price: number) {
    this.realPrice = price;
    this.isPriced = true;
  }

  /** 0.8 stands for 80%. Goods on special offer keep their price. */
  priceAt(rate: number) {
    return this.goodsItem.isSpecialPrice ? this.price : discounted(this.price, rate);
  }

  updateDiscount(rate: number) {
    this.realPrice = this.priceAt(rate);
  }

  /** Whoever shows the goods notices the change. */
  updateGoods(changes: Partial<GoodsItem>) {
    this.goodsItem = GoodsItem.copy(this.goodsItem, changes);
  }
}
