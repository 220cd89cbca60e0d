import { makeAutoObservable } from 'mobx';
import { loadInBackground } from '../../../core/loading/loadAgain';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { CouponApi } from '../CouponApi';
import { CouponStatus } from './HeldCoupon';
import { HeldCouponListStore } from './HeldCouponListStore';

const { Unused, Used, Overdue, Cancelled } = CouponStatus;
const STATES = [Unused, Used, Overdue, Cancelled];

/** A customer's coupons by their state. A list is read when it is first shown, or when it has changed. */
export class CustomerCouponsStore {
  activeIndex = 0;
  readonly opened = new Set([0]);
  /** By state, and as `total`; nothing before they are known. */
  counts: Record<string, number | undefined> = {};
  readonly lists: HeldCouponListStore[];

  private readonly changed = new Set<HeldCouponListStore>();
  private readonly countReads = new NewestRequest();

  constructor(readonly custId: number | string) {
    const loadCounts = () => loadInBackground(() => this.loadCounts());
    this.lists = STATES.map((status) => new HeldCouponListStore(custId, status, loadCounts));
    makeAutoObservable<CustomerCouponsStore, 'changed'>(this, { lists: false, changed: false });
  }

  get activeList() {
    return this.lists[this.activeIndex];
  }

  async loadCounts() {
    const flags = STATES.join();
    const request = CouponApi.getStatisticBuyerCouponsForSeller({
      jsonParam: JSON.stringify({ custId: this.custId, flags }),
    });
    await this.countReads.apply(request, ({ data }) => {
      this.counts = data ?? {};
    });
  }

  async show(index: number) {
    const isNew = !this.opened.has(index);
    this.activeIndex = index;
    this.opened.add(index);
    // A new list reads its first page by itself.
    if (isNew) return;
    const isStale = this.changed.delete(this.activeList) || this.activeList.hasFailed;
    await (isStale ? this.activeList.reload() : this.loadCounts());
  }

  /** He has other coupons now: the list on show is read at once, the others when they are next shown. */
  async reload() {
    for (const list of this.lists) this.changed.add(list);
    this.changed.delete(this.activeList);
    await this.activeList.reload();
  }
}
