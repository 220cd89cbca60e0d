import { makeAutoObservable, observable, observableRef } from 'mobx';
import type { UsableCoupon, UsedCoupon } from './UsableCoupon';

const DISCOUNT = 0;

const isDiscount = ({ cardType }: UsableCoupon) => Number(cardType) === DISCOUNT;

interface Coupons {
  usableCoups?: UsableCoupon[];
  usedCoup?: UsedCoupon[];
}

/** The coupons of a customer while the cashier chooses among them for a sale. */
export class CouponsSelectStore {
  chosenById = observable.map<number, UsableCoupon>({}, { deep: false });
  readonly usableCoups: UsableCoupon[];
  private readonly wasUsed: Set<number>;

  constructor(
    { usableCoups = [], usedCoup = [] }: Coupons,
    private readonly limit?: number,
  ) {
    this.usableCoups = [...usableCoups].sort((a, b) => b.mineId - a.mineId);
    const usable = this.usableCoups.filter(({ usableFlag }) => usableFlag === 1);
    this.wasUsed = new Set(usedCoup.map(({ mineId }) => mineId));
    // One that no longer fits the sale couldn't be taken off it in this list.
    for (const coupon of usable) {
      if (this.wasUsed.has(coupon.mineId)) this.chosenById.set(coupon.mineId, coupon);
    }
    makeAutoObservable<this, 'limit' | 'wasUsed'>(this, {
      usableCoups: observableRef,
      limit: false,
      wasUsed: false,
    });
  }

  get chosen(): UsableCoupon[] {
    return [...this.chosenById.values()];
  }

  /** The most coupons that a bill may use; -1 for as many as there are. */
  get mostCoupons() {
    return this.limit ?? -1;
  }

  get canAddMore() {
    return this.mostCoupons === -1 || this.chosenById.size < this.mostCoupons;
  }

  /** First the coupons that can be chosen beside the chosen ones, then the others. */
  get sections(): { data: UsableCoupon[]; isOpen: boolean }[] {
    const open = this.usableCoups.filter((coupon) => this.isSelectable(coupon));
    const others = this.usableCoups.filter((coupon) => !open.includes(coupon));
    const isFormer = ({ mineId }: UsableCoupon) => this.wasUsed.has(mineId);
    const ordered = [...open.filter(isFormer), ...open.filter((coupon) => !isFormer(coupon))];
    return [
      { data: ordered, isOpen: true },
      { data: others, isOpen: false },
    ];
  }

  /** False when the bill can't take another coupon. */
  toggle(coupon: UsableCoupon): boolean {
    if (this.chosenById.delete(coupon.mineId)) return true;
    if (!this.canAddMore) return false;
    if (this.isSelectable(coupon)) this.chosenById.set(coupon.mineId, coupon);
    return true;
  }

  /** A discount is used alone; coupons of fixed amounts go together. */
  private isSelectable(coupon: UsableCoupon) {
    if (coupon.usableFlag !== 1) return false;
    if (this.chosenById.has(coupon.mineId) || !this.chosenById.size) return true;
    return !isDiscount(coupon) && !this.chosen.some(isDiscount);
  }
}
