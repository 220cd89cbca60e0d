import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';
import type { CouponFigures, CouponHolder } from './analysis/couponFigures';
import type { HeldCoupon, IssuedCoupon } from './held/HeldCoupon';

/** The server's operations on kinds of coupons, on giving them out, and on what gives them by itself. */
export const CouponApi = {
  fetchListForSeller: operation<Rows<Json>>('vx-rofa-fetchListForSeller'),
  getByIdForSeller: operation<Json>('vx-rofa-getByIdForSeller'),
  saveCoup: operation<{ val: number }>('vx-rofa-saveCoup'),
  disableCoups: (ids: string) =>
    operation('vx-rofa-coupon-disable')({ jsonParam: JSON.stringify({ ids }) }),
  addGoodsForCoupon: operation('vx-rofa-coupon-addGoods'),
  getCouponsBaseInfo: operation<Json>('vx-rofa-coupon-baseInfo'),
  fetchShareUrl: operation<{ val: string }>('vx-rofa-coupon-shareUrl'),
  /** The states of some kinds: 0 and 1 can still be given out. */
  checkCoupons: (ids: string) =>
    operation<Rows<{ id: number; flag: number }>>('vx-rofa-checkCoupons')({ ids }),

  fetchListCustForCoup: operation<Rows<Json>>('vx-rofa-fetchListCustForCoup'),
  fetchListCustForCoupV2: operation<Rows<Json>>('vx-mdm-listCustForCouponV2'),
  /** A list of {`custId`, `couponId`, `num`}, or one of them without customer beside `selectAll`. */
  grantCoupsV2: operation('vx-rofa-grantCoupsV2'),
  grantCoups: operation('vx-rofa-grantCoups'),

  getListBuyerCouponsForSeller: operation<Rows<HeldCoupon>>('vx-rofa-getListBuyerCouponsForSeller'),
  /** How many a customer has, as `total` and by state. */
  getStatisticBuyerCouponsForSeller: operation<Record<string, number>>(
    'vx-rofa-getStatisticBuyerCouponsForSeller',
  ),
  /** Takes a coupon back from the customer who holds it. */
  deleteCoupon: (id: string) =>
    operation('vx-rofa-deleteCoupon')({ jsonParam: JSON.stringify({ id }) }),

  listIssued: operation<Rows<IssuedCoupon>>('vx-rofa-couponGrant-list'),
  cancelIssued: operation<{ val: number }>('vx-rofa-couponGrant-cancel'),
  listCouponFigures: operation<Rows<CouponFigures>>('vx-rofa-coupon-stat'),
  listHolders: operation<Rows<CouponHolder>>('vx-rofa-coupon-custStat'),

  getMemberDayCouponPlan: operation<Json>('vx-rofa-getMemberDayCouponPlan'),
  saveMemberDayCouponPlan: operation<{ val: number }>('vx-rofa-saveMemberDayCouponPlan'),
  enableMemberDayCouponPlan: operation('vx-rofa-enableMemberDayCouponPlan'),
  disableMemberDayCouponPlan: operation('vx-rofa-disableMemberDayCouponPlan'),
  getBirthdayCouponPlan: operation<Json>('vx-rofa-getBirthdayCouponPlan'),
  saveBirthdayCouponPlan: operation<{ val: number }>('vx-rofa-saveBirthdayCouponPlan'),
  disableBirthdayCouponPlan: operation('vx-rofa-disableBirthdayCouponPlan'),
  getNewUserCouponPlan: operation<Json>('vx-rofa-getNewUserCouponPlan'),
  saveNewUserCouponPlan: operation<{ val: number }>('vx-rofa-saveNewUserCouponPlan'),
  disableNewUserCouponPlan: operation('vx-rofa-disableNewUserCouponPlan'),
};
