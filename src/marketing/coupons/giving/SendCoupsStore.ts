import { action, computed, makeObservable, observable, observableRef, override } from 'mobx';
import type { ListParams } from '../../../components/list/ListBaseStore';
import { SaveKey } from '../../../core/saving/SaveKey';
import { type Coupon, CouponSending, CouponState, USABLE } from '../Coupon';
import { CouponApi } from '../CouponApi';
import { CouponListStore } from '../CouponListStore';
import { tellCouponsChanged } from '../tellCouponsChanged';

/** A kind of coupon with how many of it are chosen. */
export type ChosenCoupon = Coupon & { num: number };

interface Conditions {
  bizType?: number;
  /** Lists all kinds but that of birthdays. */
  bizTypeNe?: number;
}

/** Kinds of coupons that can be given out, and how many of each were chosen. */
export class SendCoupsStore extends CouponListStore {
  /** What was chosen before the list was last read. It stands at its head. */
  private defaultSelectCoupons: Coupon[] = [];
  isTouched = false;
  private readonly nums = observable.map<number, number>();
  private readonly saveKey = new SaveKey('coupons for', tellCouponsChanged);

  constructor(selectCoupons: ChosenCoupon[] = [], { bizType, bizTypeNe }: Conditions = {}) {
    const kinds = bizTypeNe ? { bizTypeNe } : bizType !== undefined && { bizType };
    super({ sendType: CouponSending.byShop, ...kinds });
    makeObservable<SendCoupsStore, 'defaultSelectCoupons' | 'keepChoice'>(this, {
      defaultSelectCoupons: observableRef,
      dataSource: override,
      isTouched: observable,
      selectItems: computed,
      totalNum: computed,
      setNum: action,
      remove: action,
      keepChoice: action,
    });
    this.defaultSelectCoupons = selectCoupons;
    for (const { id, num } of selectCoupons) this.nums.set(id, num);
  }

  override get dataSource(): Coupon[] {
    const chosen = new Set(this.defaultSelectCoupons.map(({ id }) => id));
    const others = Array.from(this.rowsByKey.values()).filter(({ id }) => !chosen.has(id));
    return [...this.defaultSelectCoupons, ...others];
  }

  override formData(): ListParams {
    const { jsonParam } = super.formData();
    const idNotIn = this.defaultSelectCoupons.map(({ id }) => id).join();
    return { jsonParam: { ...jsonParam, idNotIn } };
  }

  /** The choice outlives the rows. */
  override reload() {
    if (this.rowsByKey.size) this.keepChoice();
    return super.reload();
  }

  private keepChoice() {
    this.defaultSelectCoupons = this.selectItems;
  }

  numOf({ id }: Pick<Coupon, 'id'>) {
    return this.nums.get(id) ?? 0;
  }

  get selectItems(): ChosenCoupon[] {
    return this.dataSource
      .filter((coupon) => this.numOf(coupon))
      .map((coupon) => ({ ...coupon, num: this.numOf(coupon) }));
  }

  get totalNum() {
    return this.selectItems.reduce((sum, { num }) => sum + num, 0);
  }

  setNum({ id }: Pick<Coupon, 'id'>, num: number) {
    this.isTouched = true;
    if (num) this.nums.set(id, num);
    else this.nums.delete(id);
  }

  /** A kind that was made on the way is chosen at once; one that isn't given out by hand isn't listed. */
  async takeNew(id: number, num: number) {
    await this.reload();
    if (this.rowsByKey.has(String(id))) this.setNum({ id }, num);
  }

  /** Chosen coupons that nobody can get any more. */
  async findEnded(): Promise<Coupon[]> {
    const { selectItems } = this;
    const { data } = await CouponApi.checkCoupons(selectItems.map(({ id }) => id).join());
    const states = new Map((data.rows ?? []).map(({ id, flag }) => [id, flag]));
    return selectItems.filter(({ id }) => !USABLE.includes(states.get(id) ?? CouponState.stopped));
  }

  remove(coupons: readonly Coupon[]) {
    const gone = new Set(coupons.map(({ id }) => id));
    this.defaultSelectCoupons = this.defaultSelectCoupons.filter(({ id }) => !gone.has(id));
    for (const id of gone) {
      this.rowsByKey.delete(String(id));
      this.nums.delete(id);
    }
  }

  async send(custId: number | string, consent?: string) {
    const jsonParam = this.selectItems.map(({ id, num }) => ({ custId, couponId: id, num }));
    const give = (hashKey: string) => CouponApi.grantCoupons({ jsonParam, hashKey, consent });
    await this.saveKey.save(give, { form: String(custId) });
  }
}
