import { operation, type Rows } from '../../net/operation';
import type { CouponFigures, CouponHolder } from './analysis/couponFigures';
import type { Coupon } from './Coupon';
import type { CardHolder } from './giving/CardHoldersStore';
import type { CouponCustomer } from './giving/CouponCustomersStore';
import type { HeldCoupon, IssuedCoupon } from './held/HeldCoupon';
import type { MemberPlan, PlannedCoupon } from './plans/CouponPlan';

/** The server's operations on kinds of coupons, on giving them out, and on what gives them by itself. */
export const CouponApi = {
  fetchListForSeller: operation<Rows<Coupon>>('vx-rofa-fetchListForSeller'),
  getByIdForSeller: operation<Coupon>('vx-rofa-getByIdForSeller'),
  saveCoup: operation<{ val: number }>('vx-rofa-saveCoup'),
  disableCoups: (ids: string) =>
    operation('vx-rofa-coupon-disable')({ jsonParam: JSON.stringify({ ids }) }),
  addGoodsForCoupon: operation('vx-rofa-coupon-addGoods'),
  getCouponsBaseInfo: operation<Coupon>('vx-rofa-coupon-baseInfo'),
  fetchShareUrl: operation<{ val: string }>('vx-rofa-coupon-shareUrl'),
  /** The states of some kinds: 0 and 1 can still be given out. */
  checkCoupons: (ids: string) =>
    operation<Rows<{ id: number; flag: number }>>('vx-rofa-checkCoupons')({ ids }),

  fetchListCustForCoup: operation<Rows<CardHolder>>('vx-rofa-fetchListCustForCoup'),
  fetchCustomersForCoupon: operation<Rows<CouponCustomer>>('vx-mdm-listCustForCouponV2'),
  /** A list of {`custId`, `couponId`, `num`}, or one of them without customer beside `selectAll`. */
  grantCoupons: operation<{ val?: number }>('vx-rofa-grantCoupsV2'),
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

  getMemberDayCouponPlan: operation<MemberPlan<Record<string, PlannedCoupon[]>>>(
    'vx-rofa-getMemberDayCouponPlan',
  ),
  saveMemberDayCouponPlan: operation<{ val: number }>('vx-rofa-saveMemberDayCouponPlan'),
  enableMemberDayCouponPlan: operation('vx-rofa-enableMemberDayCouponPlan'),
  disableMemberDayCouponPlan: operation('vx-rofa-disableMemberDayCouponPlan'),
  getBirthdayCouponPlan: operation<MemberPlan<PlannedCoupon[]>>('vx-rofa-getBirthdayCouponPlan'),
  saveBirthdayCouponPlan: operation<{ val: number }>('vx-rofa-saveBirthdayCouponPlan'),
  disableBirthdayCouponPlan: operation('vx-rofa-disableBirthdayCouponPlan'),
  getNewUserCouponPlan: operation<MemberPlan<PlannedCoupon[]>>('vx-rofa-getNewUserCouponPlan'),
  saveNewUserCouponPlan: operation<{ val: number }>('vx-rofa-saveNewUserCouponPlan'),
  disableNewUserCouponPlan: operation('vx-rofa-disableNewUserCouponPlan'),
};
