import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { UsedVoucher } from '../paying/vouchers/VerifyCouponsStore';
import type { SaleEditorStore } from './SaleEditorStore';

const toNumber = (value: unknown) => Number(value) || 0;

/** What group-buy vouchers of outside platforms pay of a sale. */
export class SaleVouchers {
  used?: UsedVoucher[] = undefined;
  /** Those whose vouchers the shop takes. */
  private platforms: unknown[] = [];

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'platforms'>(this, {
      bill: false,
      used: observableRef,
      platforms: observableRef,
    });
  }

  async loadPlatforms() {
    if (this.bill.isOrder) return;
    const { data } = await BillApiSvc.fetchVoucherPlatforms();
    runInAction(() => {
      this.platforms = data?.platforms ?? [];
    });
  }

  get mayPay() {
    const { isOrder, isDelivery, isReturn } = this.bill;
    return !isOrder && !isDelivery && !isReturn && this.platforms.length > 0;
  }

  /** What they are worth. */
  get worth() {
    const worth = (this.used ?? []).map(
      ({ coupon, useCount }) => toNumber(coupon?.dealMarketPrice) * toNumber(useCount),
    );
    return this.bill.toPrice(plus(0, ...worth));
  }

  /** What they pay. */
  get money() {
    return this.moneyOf(this.bill.totalMoney);
  }

  /** What they would pay of so much. */
  moneyOf(due: number) {
    const { isOrder, isReturn } = this.bill;
    return isOrder || isReturn ? 0 : Math.max(0, Math.min(this.worth, due));
  }

  reset() {
    this.used = undefined;
    this.platforms = [];
  }
}
