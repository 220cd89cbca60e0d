import { value } from '../core/db';
import { shopParam } from '../core/params';
import { initials } from '../core/pinyin';
import { push } from '../core/push';
import { insert, type Rec, records } from '../core/record';
import { refuse, type Session } from '../core/session';
import { provesNumber } from '../core/smsCodes';
import { isApart, isKnownTo, joinShop } from '../customer/parties';
import { canBeGiven } from './couponKinds';
import { welcomeCustomer } from './couponPlans';
import { grantCoupons, RECEIVE_CHANNEL } from './grantCoupons';

/** What customers of a shop can take for themselves, on a page that anybody can open. */
export interface Offer {
  unitId: number;
  shopId: number;
  coupons: Rec<'coupon'>[];
}

/** Whose number it is. Somebody new is a customer of the shop from now on. */
function claimant(mobile: string, session: Session): Rec<'sc_user_cust'> {
  // Out of an address book it may have come with its country code.
  const mobileIn = `${mobile},+86${mobile}`;
  const found = records('sc_user_cust', { mobileIn }, session);
  // Who stands there twice has been stopped once.
  const known = found.find(({ flag }) => flag === 1) ?? found.find(({ flag }) => flag !== -1);
  if (known?.flag === 0) refuse('您的会员资料已停用，请联系店员');
  const isStranger = isApart('sc_user_cust', session) && known && !isKnownTo(known, session.shopId);
  if (known && !isStranger) return known;
  // The tills find him at once.
  const { unitId } = session;
  push({ type: 'KZMessageSyncTableData', body: { val: 'sc_user_cust' } }, { unitId });
  if (known) return joinShop('sc_user_cust', known, session);
  const userName = `${mobile.slice(0, 3)}****${mobile.slice(-4)}`;
  const standard = { typeId: 1, traderKind: 2, rank: 0, rem: '' };
  const own = { ...standard, userName, namePy: initials(userName), mobile };
  const customer = insert('sc_user_cust', own, session);
  welcomeCustomer(customer.id, session);
  return customer;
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

/** Gives whoever proves his number what he hasn't taken yet; says how many coupons that were. */
export function claimCoupons({ unitId, shopId, coupons }: Offer, mobile: string, code: string) {
  const session = { id: '', unitId, shopId, userId: 0, isBoss: false, origin: '' };
  provesNumber(mobile, code, 'claim');
  const left = coupons.filter(
    (coupon) => canBeGiven(coupon) && claimed(coupon, null) < (coupon.totalQuantity ?? Infinity),
  );
  if (!left.length) refuse('优惠券已领完');
  const { id, vipId } = claimant(mobile, session);
  const isForAll = shopParam('rofa_coupon_owner_mode', session) === '1';
  if (!isForAll && !Number(vipId)) refuse('此优惠券仅限会员领取，请先到店办理会员卡');
  const own = left.filter((coupon) => claimed(coupon, id) < (coupon.getLimit ?? 1));
  if (!own.length) refuse('您已领取过，结账时报手机号即可使用');
  const given = own.map((coupon) =>
    grantCoupons({ coupon, custIds: [id], channel: RECEIVE_CHANNEL.shared }, session),
  );
  return given.filter(Boolean).length || refuse('请先到店登记生日，再领取此优惠券');
}
