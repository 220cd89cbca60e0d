import { refuse } from '../core/people/session';
import { value } from '../core/records/db';
import type { Rec } from '../core/records/record';
import { claimant } from './claimant';
import { canBeGiven } from './couponKinds';
import { grantCoupons, RECEIVE_CHANNEL } from './grantCoupons';
import { mayHaveCoupons } from './mayHaveCoupons';

/** What customers of a shop can take for themselves, on a page that anybody can open. */
export interface Offer {
  unitId: number;
  shopId: number;
  coupons: Rec<'coupon'>[];
}

/** Those that were voided count too: the shop has taken them back. */
const claimed = (coupon: Rec<'coupon'>, custId: number | null) =>
  value(
    `SELECT count(*) FROM rec WHERE kind = 'custCoupon' AND json_extract(data, '$.coupId') = ?1
     AND (?2 IS NULL OR json_extract(data, '$.custId') = ?2)
     AND json_extract(data, '$.receiveChannel') = ?3`,
    coupon.id,
    custId,
    RECEIVE_CHANNEL.shared,
  ) ?? 0;

/** What there still is for somebody new. */
export const leftOf = (coupons: Rec<'coupon'>[]) =>
  coupons.filter(
    (coupon) => canBeGiven(coupon) && claimed(coupon, null) < (coupon.totalQuantity ?? Infinity),
  );

const HAS_ALL = '您已领取过，结账时报手机号即可使用';

/** Gives whoever has proved his number what he hasn't taken yet; says how many coupons that were. */
export function claimCoupons({ unitId, shopId, coupons }: Offer, mobile: string) {
  const session = { id: '', unitId, shopId, userId: 0, isBoss: false, origin: '' };
  const left = leftOf(coupons);
  const customer = claimant(mobile, session);
  const { id } = customer;
  // Who got the last one may have pressed twice.
  const hasOne = coupons.some((coupon) => claimed(coupon, id));
  if (!left.length) refuse(hasOne ? HAS_ALL : '优惠券已领完');
  if (!mayHaveCoupons(customer, session)) refuse('此优惠券仅限会员领取，请先到店办理会员卡');
  const own = left.filter((coupon) => claimed(coupon, id) < (coupon.getLimit ?? 1));
  if (!own.length) refuse(HAS_ALL);
  const given = own.map((coupon) =>
    grantCoupons({ coupon, custIds: [id], channel: RECEIVE_CHANNEL.shared }, session),
  );
  return given.filter(Boolean).length || refuse('请先到店登记生日，再领取此优惠券');
}
