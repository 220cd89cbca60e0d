import { makeAutoObservable } from 'mobx';
import { Ticked } from '../../components/list/Ticked';
import { divide, minus, plus, round } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { BillDetailsSvc } from '../details/BillDetailsSvc';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { isGiftLine } from '../giftLine';
import { leftOf } from './SalesBillRefundInfoStore';

/** What a tick brings back: one piece, or the rest of a metre. */
const pieceOf = (line: BillFullLine) => Math.min(1, leftOf(line));

/** Which goods of a saved sale come back, and how many. */
export class SalesBillRefundSomeStore {
  readonly ticked = new Ticked<BillFullLine>(({ id }) => id);
  refundItems = new Map<number, number>();

  constructor(public billItem: BillFullRecord) {
    makeAutoObservable(this, {}, { autoBind: true });
    this.setBillItem(billItem);
  }

  /** Also when somebody has taken some of them back meanwhile. */
  setBillItem(billItem: BillFullRecord) {
    this.billItem = billItem;
    const chosen = new Map(this.refundItems);
    this.refundItems.clear();
    for (const line of this.validDetails) {
      this.refundItems.set(line.id, Math.min(leftOf(line), chosen.get(line.id) ?? pieceOf(line)));
    }
  }

  get validDetails() {
    return (this.billItem.details ?? []).filter((line) => line.num > 0 && leftOf(line) > 0);
  }

  /** The bill says more for a piece than goes back for it: what was taken off the whole of it is shared. */
  get givesLess() {
    const { priceScale } = stores.commonStore;
    return this.validDetails.some((line) => {
      const { money, num, moneyForReturn = 0 } = line;
      const [price, back] = [divide(money, num), divide(moneyForReturn, leftOf(line))];
      return round(back, priceScale) < round(price, priceScale);
    });
  }

  get isSelectedAll() {
    return this.ticked.hasAll(this.validDetails);
  }

  /** All that can still go back, or nothing: then a tick means one piece again. */
  toggleAll() {
    const isOn = !this.isSelectedAll;
    for (const line of this.validDetails) {
      this.refundItems.set(line.id, isOn ? leftOf(line) : pieceOf(line));
    }
    this.ticked.setAll(this.validDetails, isOn);
  }

  get totalNum() {
    return plus(0, ...this.refundNums.values());
  }

  /** The chosen lines with their quantities. */
  get refundNums() {
    return new Map(this.ticked.rows.map(({ id }) => [id, this.refundItems.get(id) ?? 0]));
  }

  /** Gifts that would stay with the customer though he brings back what he paid for, at most one for each piece of it. */
  get giftsLeft() {
    if (this.ticked.rows.every(isGiftLine)) return [];
    const gifts = this.validDetails.filter((line) => isGiftLine(line) && !this.ticked.has(line));
    return gifts.map((line) => ({ line, num: Math.min(leftOf(line), this.totalNum) }));
  }

  addGifts() {
    for (const { line, num } of this.giftsLeft) this.refundNumChange(line, num);
  }

  /** Choosing a quantity means choosing the line. */
  refundNumChange(line: BillFullLine, num: number) {
    const left = minus(line.num, line.returnNum ?? 0);
    if (!(num > 0)) return;
    this.refundItems.set(line.id, Math.min(num, left));
    this.ticked.type(line, num);
  }

  static recoverySPUs(tenantSpuIds: number[]) {
    return BillDetailsSvc.restore(tenantSpuIds.join());
  }

  static enableSPUs(ids: number[]) {
    return BillDetailsSvc.enable(ids.join(), stores.commonStore.shopId);
  }
}
