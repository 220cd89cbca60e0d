import { makeAutoObservable } from 'mobx';
import { minus, plus } from '../../core/DecimalMath';
import { stores } from '../../core/stores';
import { BillDetailsSvc } from '../details/BillDetailsSvc';
import type { BillFullLine, BillFullRecord } from '../details/BillFullRecord';
import { leftOf } from './SalesBillRefundInfoStore';

/** Which goods of a saved sale come back, and how many. */
export class SalesBillRefundSomeStore {
  selectedItems = new Map<number, BillFullLine>();
  refundItems = new Map<number, number>();

  constructor(public billItem: BillFullRecord) {
    makeAutoObservable(this);
    for (const line of this.validDetails) {
      this.refundItems.set(line.id, Math.min(leftOf(line), 1));
    }
  }

  get validDetails() {
    return (this.billItem.details ?? []).filter((line) => line.num > 0 && leftOf(line) > 0);
  }

  get isSelectedAll() {
    return this.selectedItems.size === this.validDetails.length;
  }

  get totalNum() {
    const nums = Array.from(this.selectedItems.keys(), (id) => this.refundItems.get(id) ?? 0);
    return plus(0, ...nums);
  }

  /** The chosen lines with their quantities. */
  get refundNums() {
    return new Map(
      Array.from(this.selectedItems.keys(), (id) => [id, this.refundItems.get(id) ?? 0]),
    );
  }

  itemToggle(line: BillFullLine) {
    if (!this.selectedItems.delete(line.id)) this.selectedItems.set(line.id, line);
  }

  /** Choosing a quantity means choosing the line. */
  refundNumChange(line: BillFullLine, num: number) {
    const left = minus(line.num, line.returnNum ?? 0);
    if (!(num > 0)) return;
    this.refundItems.set(line.id, Math.min(num, left));
    this.selectedItems.set(line.id, line);
  }

  /** The quantities stay as they are. */
  changeSelectAll(isAll: boolean) {
    this.selectedItems.clear();
    if (!isAll) return;
    for (const line of this.validDetails) this.selectedItems.set(line.id, line);
  }

  static recoverySPUs(tenantSpuIds: number[]) {
    return BillDetailsSvc.restore(tenantSpuIds.join());
  }

  static enableSPUs(ids: number[]) {
    return BillDetailsSvc.enable(ids.join(), stores.commonStore.shopId);
  }
}
