import { stores } from '../../core/stores';
import { VipCardApi } from '../../customer/card/VipCardApi';
import { sdnSvc } from '../../net/sdnSvc';
import type { Coupon } from './Coupon';
import { CouponApi } from './CouponApi';

export interface SharedCoupon {
  coupon: Coupon;
  shareId: string;
  /** Where a customer claims it. */
  shareUrl: string;
}

async function fetchShareId(couponId: number) {
  const { unitId, shopId } = stores.commonStore;
  const sn = stores.userStore.user?.uniCode;
  const line = sdnSvc.getCurrentUseLineByCode('confc') ?? '';
  const jsonString = JSON.stringify({ unitId, shopId, sn, receCard: 0, couponId });
  const { data } = await VipCardApi.getShareId(line, { jsonString });
  return data.id;
}

/** What a coupon's card needs that goes to customers. */
export async function prepareShare(couponId: number): Promise<SharedCoupon> {
  const { data: coupon } = await CouponApi.getCouponsBaseInfo({ jsonParam: { id: couponId } });
  const shareId = await fetchShareId(couponId);
  const { data } = await CouponApi.fetchShareUrl({ jsonParam: { shareId } });
  return { coupon, shareId, shareUrl: data.val };
}
