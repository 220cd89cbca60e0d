import { action, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { Ticked } from '../../components/list/Ticked';
import type { Coupon } from './Coupon';
import { CouponState } from './Coupon';
import { CouponApi } from './CouponApi';

/** States that a list shows together, as the server wants them. */
export const CouponStates = {
  usable: `${CouponState.inForce},${CouponState.coming}`,
  stopped: String(CouponState.stopped),
  over: String(CouponState.over),
} as const;

/** The shop's kinds of coupons in some states. */
export class CouponListStore extends SearchedListStore<Coupon> {
  flags: string = CouponStates.usable;
  /** Several are being ticked, to stop them at once. */
  managerMode = false;
  readonly ticked = new Ticked<Coupon>(
    ({ id }) => id,
    ({ mayChange = true }) => mayChange,
  );

  /** `conditions` hold for every page, such as `bizType` and `sendType`. */
  constructor(private readonly conditions: ListParams = {}) {
    super();
    makeObservable(this, {
      flags: observable,
      managerMode: observable,
      showStates: action,
      changeManagerMode: action,
    });
  }

  /** What other states listed is gone at once, also where the next rows don't come. */
  showStates(flags: string) {
    if (flags === this.flags) return;
    this.flags = flags;
    this.searchToken = '';
    this.rowsByKey.clear();
    this.changeManagerMode(false);
  }

  changeManagerMode(isOn = !this.managerMode) {
    this.managerMode = isOn;
    this.ticked.clear();
  }

  override formData(): ListParams {
    const searchToken = this.searchToken.trim();
    const { pageNo, pageSize, flags } = this;
    return {
      jsonParam: {
        flags,
        sendType: 0,
        pageNo,
        pageSize,
        ...this.conditions,
        ...(searchToken && { searchToken }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return CouponApi.fetchListForSeller(params);
  }
}
