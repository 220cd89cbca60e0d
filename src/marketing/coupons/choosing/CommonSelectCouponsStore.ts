import { action, computed, makeObservable, observable } from 'mobx';
import { type Coupon, CouponKind, CouponSending } from '../Coupon';
import { CouponListStore } from '../CouponListStore';

/** A coupon with how many of it somebody gets. */
export interface CouponChoice {
  coupons: Coupon;
  num: number;
}

/** The coupons that the shop can give out, and how many were chosen of each. */
export class CommonSelectCouponsStore extends CouponListStore {
  private readonly chosen = observable.map<number, CouponChoice>({}, { deep: false });

  constructor(selected: CouponChoice[] = []) {
    super({ bizType: CouponKind.ordinary, sendType: CouponSending.byShop });
    makeObservable(this, {
      selDataSource: computed,
      selectedNum: computed,
      setNum: action,
      clearSel: action,
    });
    for (const choice of selected) this.chosen.set(choice.coupons.id, choice);
  }

  get choice(): CouponChoice[] {
    return [...this.chosen.values()];
  }

  get selDataSource(): Coupon[] {
    return this.choice.map(({ coupons }) => coupons);
  }

  get selectedNum(): number {
    return this.choice.reduce((sum, { num }) => sum + num, 0);
  }

  numOf({ id }: Coupon) {
    return this.chosen.get(id)?.num ?? 0;
  }

  /** None takes the coupon out of the choice. */
  setNum(coupons: Coupon, num: number) {
    if (num) this.chosen.set(coupons.id, { coupons, num });
    else this.chosen.delete(coupons.id);
  }

  clearSel() {
    this.chosen.clear();
  }
}
