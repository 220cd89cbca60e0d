import { ListBaseStore, type ListParams } from '../../../components/list/ListBaseStore';
import { CouponApi } from '../CouponApi';
import type { HeldCoupon } from './HeldCoupon';

/** A customer's coupons of one state. */
export class HeldCouponListStore extends ListBaseStore<HeldCoupon> {
  constructor(
    private readonly custId: number | string,
    readonly status: number,
    /** Whatever is said beside the list is to be read again too. */
    private readonly onReload: () => void,
  ) {
    super();
  }

  override formData(): ListParams {
    const { custId, status, pageNo, pageSize } = this;
    return { jsonParam: JSON.stringify({ custId, pageNo, pageSize, flags: String(status) }) };
  }

  override reload() {
    this.onReload();
    return super.reload();
  }

  executeRequest({ jsonParam }: ListParams) {
    return CouponApi.getListBuyerCouponsForSeller({ jsonParam });
  }
}
