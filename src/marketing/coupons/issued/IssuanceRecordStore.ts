import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { DateBounds } from '../../../components/filter/dateBounds';
import { ListBaseStore, type ListParams } from '../../../components/list/ListBaseStore';
import { SaveKey } from '../../../core/SaveKey';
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
  isBatchSeleting = false;
  /** Everything that matches is chosen, but for `excludeIds`; otherwise only `selectedList`. */
  isSelectAll = false;
  readonly excludeIds = observable.set<number>();
  readonly selectedList = observable.set<number>();

  private saveKey = new SaveKey();

  constructor(readonly couponId: number) {
    super();
    makeObservable(this, {
      searchToken: observable,
      filter: observableRef,
      isBatchSeleting: observable,
      isSelectAll: observable,
      selectedNum: computed,
      isAllSelectedView: computed,
      setSearchToken: action,
      setFilter: action,
      setBatch: action,
      toggle: action,
      handleSelection: action,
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

  /** Only usable coupons can be cancelled, so that only these are listed meanwhile. */
  setBatch(isOn: boolean) {
    this.isBatchSeleting = isOn;
    this.forgetRows();
  }

  /**
   * Other conditions mean other coupons. "All" must never mean those while the old ones are still on show,
   * also where the next rows don't come.
   */
  private forgetRows() {
    this.datas.clear();
    this.handleSelection(false);
  }

  isSelected(id: number) {
    return this.isSelectAll ? !this.excludeIds.has(id) : this.selectedList.has(id);
  }

  toggle(id: number) {
    this.saveKey = new SaveKey();
    const ids = this.isSelectAll ? this.excludeIds : this.selectedList;
    if (!ids.delete(id)) ids.add(id);
  }

  get selectedNum() {
    return this.isSelectAll ? this.total - this.excludeIds.size : this.selectedList.size;
  }

  get isAllSelectedView() {
    return this.datas.size > 0 && this.dataSource.every(({ id }) => this.isSelected(id));
  }

  /** All that match, loaded or not, or none. */
  handleSelection(isSelected: boolean) {
    this.saveKey = new SaveKey();
    this.isSelectAll = isSelected && this.datas.size > 0;
    this.excludeIds.clear();
    this.selectedList.clear();
  }

  private get conditions() {
    const { couponId, filter, isBatchSeleting } = this;
    const { start, end } = filter.date ?? {};
    const flags = isBatchSeleting ? String(CouponStatus.Unused) : filter.flags?.join();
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
    const { conditions, isSelectAll } = this;
    const chosen = isSelectAll
      ? { selectAll: true, excludeIds: [...this.excludeIds] }
      : { ids: [...this.selectedList] };
    const { data } = await this.saveKey.save((hashKey) =>
      CouponApi.cancelIssued({ jsonParam: { ...conditions, ...chosen, hashKey } }),
    );
    tellCouponsChanged();
    return data.val;
  }

  async cancel({ id }: Pick<IssuedCoupon, 'id'>) {
    await CouponApi.deleteCoupon(String(id));
    tellCouponsChanged();
  }
}
