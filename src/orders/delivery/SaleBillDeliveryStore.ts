import { makeAutoObservable } from 'mobx';
import type { BillFullLine } from '../../bill/details/BillFullRecord';

/** A style of a saved sale, with what of it goes out now. */
export interface DeliveryGoods extends BillFullLine {
  dresCode: string;
  providerName?: string;
  unDeliveryNum: number;
  deliveryNum: number;
  isOpen: boolean;
}

/** Which goods of a sale go out, and how many of each. */
export class SaleBillDeliveryStore {
  billGoodsDetailInfo: DeliveryGoods[] = [];

  constructor() {
    makeAutoObservable(this);
  }

  get haveDeliveryAll() {
    const goods = this.billGoodsDetailInfo;
    return goods.every(({ isOpen, deliveryNum, unDeliveryNum }) => {
      return isOpen && deliveryNum === unDeliveryNum;
    });
  }

  switchLinesDelivery(
    lines: readonly Pick<DeliveryGoods, 'dresCode' | 'unDeliveryNum'>[],
    close: boolean,
  ) {
    for (const { dresCode, unDeliveryNum } of lines) {
      const goods = this.billGoodsDetailInfo.filter((item) => item.dresCode === dresCode);
      for (const item of goods) open(item, !close, unDeliveryNum);
    }
  }

  switchDeliverAll() {
    const isOpen = !this.haveDeliveryAll;
    for (const item of this.billGoodsDetailInfo) open(item, isOpen, item.unDeliveryNum);
  }

  dispose() {
    this.billGoodsDetailInfo = [];
  }
}

function open(item: DeliveryGoods, isOpen: boolean, num: number) {
  item.isOpen = isOpen;
  item.deliveryNum = isOpen ? num : 0;
}
