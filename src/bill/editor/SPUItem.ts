import { computed, makeObservable, observable, observableRef } from 'mobx';
import { divide, plus, round } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import type { BillDetailItem, Cost } from './BillDetailItem';
import { discounted } from './linePrice';

const toPrice = (value: number) => round(value, stores.commonStore.priceScale);

/** One style on a bill with its colours and sizes. */
export class SPUItem {
  goodsItem: GoodsItem;
  price = 0;
  /** By line key, in the order in which they are shown. */
  details = observable.map<string, BillDetailItem>({}, { deep: false });
  /** Whether the lines are listed below their style. */
  isCollapse = true;

  private agreedPrice = 0;

  constructor(goodsItem: GoodsItem, price = 0, realPrice = price) {
    this.goodsItem = goodsItem;
    this.price = price;
    this.agreedPrice = realPrice;
    makeObservable<SPUItem, 'agreedPrice'>(this, {
      goodsItem: observableRef,
      price: observable,
      isCollapse: observable,
      agreedPrice: observable,
      realPrice: computed,
    });
  }

  /** The same style without lines. */
  static copy(item: SPUItem) {
    const copy = new SPUItem(GoodsItem.copy(item.goodsItem), item.price, item.realPrice);
    copy.isCollapse = item.isCollapse;
    return copy;
  }

  /** The agreed unit price of all colours and sizes: setting it sets the price of every line. */
  get realPrice() {
    const [first, ...others] = this.detailItems.map((line) => line.realPrice);
    const isShared = first !== undefined && others.every((price) => price === first);
    return isShared ? first : this.agreedPrice;
  }

  set realPrice(price: number) {
    this.agreedPrice = price;
    this.updateDetailsRealPrice();
  }

  get priceBySku() {
    return this.goodsItem.priceBySku;
  }

  get unitName() {
    return this.goodsItem.unitName;
  }

  get detailItems(): BillDetailItem[] {
    return [...this.details.values()];
  }

  get stockNum() {
    return plus(0, ...this.detailItems.map((line) => line.goodsItem.stockNum ?? 0));
  }

  get discount() {
    return this.price ? divide(this.realPrice, this.price) : 1;
  }

  /** The discount that all lines share, otherwise 0. */
  get billShowDiscount() {
    const [first, ...others] = this.detailItems.map((line) => line.showDiscount);
    return first !== undefined && others.every((discount) => discount === first) ? first : 0;
  }

  get totalNum() {
    return toPrice(plus(0, ...this.detailItems.map((line) => line.num)));
  }

  get totalMoney() {
    return toPrice(plus(0, ...this.detailItems.map((line) => line.roundMoney)));
  }

  /** 0.8 stands for 80%. */
  updateDiscount(rate: number) {
    if (!this.goodsItem.isSpecialPrice) this.realPrice = discounted(this.price, rate);
  }

  /** All taken pieces cost what this one does, or all returned ones. */
  costLike(one: Cost & Pick<BillDetailItem, 'num'>) {
    for (const line of this.details.values()) {
      if (line.num < 0 === one.num < 0) line.costLike(one);
    }
  }

  updateDetailsRealPrice() {
    for (const line of this.details.values()) line.realPrice = this.agreedPrice;
  }
}
