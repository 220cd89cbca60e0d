import { action, makeObservable, observable, observableRef } from 'mobx';
import type { DateBounds } from '../../../components/filter/dateBounds';
import { ListBaseStore, type ListParams } from '../../../components/list/ListBaseStore';
import { Ticked } from '../../../components/list/Ticked';
import { SaveKey } from '../../../core/saving/SaveKey';
import { CouponApi } from '../CouponApi';
import { CouponStatus, type IssuedCoupon } from '../held/HeldCoupon';
import { tellCouponsChanged } from '../tellCouponsChanged';

/** What the panel beside the list asks. */
export interface IssuedFilter {
  date?: DateBounds;
  flags?: string[];
}

/** All pieces of one coupon that customers got. Several can be cancelled at once, also all that match. */
export class IssuanceRecordStore extends ListBaseStore<IssuedCoupon> {
  searchToken = '';
  filter: IssuedFilter = {};
  isBatchSelecting = false;
  readonly ticked = new Ticked<IssuedCoupon>(({ id }) => id);

  private readonly saveKey = new SaveKey('cancel coupons', tellCouponsChanged);

  constructor(readonly couponId: number) {
    super();
    makeObservable(this, {
      searchToken: observable,
      filter: observableRef,
      isBatchSelecting: observable,
      setSearchToken: action,
      setFilter: action,
      setBatch: action,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
    this.forgetRows();
  }

  setFilter(filter: IssuedFilter) {
    this.filter = filter;
    this.forgetRows();
  }

  get isFiltered() {
    const { date, flags } = this.filter;
    return Boolean(date?.start || date?.end || flags?.length);
  }

  /** Only usable coupons can be cancelled, so that only these are listed meanwhile. */
  setBatch(isOn: boolean) {
    this.isBatchSelecting = isOn;
    this.forgetRows();
  }

  /**
   * Other conditions mean other coupons. "All" must never mean those while the old ones are still on show,
   * also where the next rows don't come.
   */
  private forgetRows() {
    this.rowsByKey.clear();
    this.ticked.clear();
  }

  private get conditions() {
    const { couponId, filter, isBatchSelecting } = this;
    const { start, end } = filter.date ?? {};
    const flags = isBatchSelecting ? String(CouponStatus.Unused) : filter.flags?.join();
    const searchToken = this.searchToken.trim();
    return { couponId, searchToken, flags, receiveDateGte: start, receiveDateLte: end };
  }

  override formData(): ListParams {
    const { pageNo, pageSize, conditions } = this;
    return { jsonParam: { ...conditions, pageNo, pageSize } };
  }

  executeRequest(params: ListParams) {
    return CouponApi.listIssued(params);
  }

  /** Says how many were cancelled. */
  async cancelSelected(): Promise<number> {
    const { conditions, ticked } = this;
    const chosen = ticked.isAllMatching
      ? { selectAll: true, excludeIds: ticked.takenOut.map(Number) }
      : { ids: ticked.keys.map(Number) };
    const form = { ...conditions, ...chosen };
    const { data } = await this.saveKey.saveForm(form, (jsonParam) =>
      CouponApi.cancelIssued({ jsonParam }),
    );
    return data.val;
  }

  async cancel({ id }: Pick<IssuedCoupon, 'id'>) {
    await CouponApi.deleteCoupon(String(id));
    tellCouponsChanged();
  }
}
