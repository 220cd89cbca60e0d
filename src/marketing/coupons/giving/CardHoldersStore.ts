import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { SaveKey } from '../../../core/saving/SaveKey';
import { CouponApi } from '../CouponApi';
import { tellCouponsChanged } from '../tellCouponsChanged';

export interface CardHolder {
  id: number;
  vipId: number;
  rank: number;
  /** He has the coupon already. */
  haveCoup: boolean;
  selected?: boolean;
}

type Holders = Record<string, CardHolder>;

const ALL_LEVELS = -1;

/** Gives a coupon to members by their cards: all of them are listed at once. */
export class CardHoldersStore {
  tabIndex = 0;
  vipType = ALL_LEVELS;
  couponsNotGrantVipList: Holders = {};
  couponsHasGrantVipList: Holders = {};
  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey(() => `coupon ${this.couponId}`, tellCouponsChanged);

  constructor(readonly couponId: number) {
    makeAutoObservable<CardHoldersStore, 'saveKey'>(this, {
      couponsNotGrantVipList: observableRef,
      couponsHasGrantVipList: observableRef,
      saveKey: false,
    });
  }

  get vipDataSource(): CardHolder[] {
    return Object.values(this.tabIndex ? this.couponsHasGrantVipList : this.couponsNotGrantVipList);
  }

  get selectedAll(): boolean {
    return this.vipDataSource.length > 0 && this.vipDataSource.every(({ selected }) => selected);
  }

  fetchCustomerList(searchText = '') {
    const conditions = { searchToken: searchText, custRange: 1, pageSize: 0 };
    const request = CouponApi.fetchListCustForCoup({ coupId: this.couponId, ...conditions });
    return this.loads.apply(request, ({ data }) => {
      const listed = (data.rows ?? []).filter(
        ({ vipId, rank }) => vipId && [ALL_LEVELS, rank].includes(this.vipType),
      );
      const byCard = (hasIt: boolean): Holders =>
        Object.fromEntries(
          listed.filter(({ haveCoup }) => haveCoup === hasIt).map((row) => [row.vipId, row]),
        );
      this.couponsHasGrantVipList = byCard(true);
      this.couponsNotGrantVipList = byCard(false);
    });
  }

  toggleAllVips() {
    const selected = !this.selectedAll;
    const changed = this.vipDataSource.map((holder) => [holder.vipId, { ...holder, selected }]);
    const list = this.tabIndex ? 'couponsHasGrantVipList' : 'couponsNotGrantVipList';
    this[list] = Object.fromEntries(changed);
  }

  async grantCoups(num: number) {
    const vipIds = this.vipDataSource.filter(({ selected }) => selected).map(({ vipId }) => vipId);
    const jsonParam = { coupId: this.couponId, num, vipIds: vipIds.join() };
    await this.saveKey.save((hashKey) => CouponApi.grantCoups({ jsonParam, hashKey }));
  }
}
