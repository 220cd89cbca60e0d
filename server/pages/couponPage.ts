import type { Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { row } from '../core/records/db';
import { type Rec, records } from '../core/records/record';
import { isProvenHere, onThisPhone } from '../customer/ownPage';
import { claimCoupons, leftOf, type Offer } from '../marketing/claimCoupons';
import { COUPON_KIND_STATE, couponState } from '../marketing/couponKinds';
import { boundSticker, offeredFunctions } from '../stickers/stickers';
import { couponCard, customerPage, shopHead } from './customerPage';
import { numberForm, numberSteps, said } from './numberSteps';
import type { PageForm } from './PageForm';

/** Where customers take a coupon that a shop has shared, or those of a sticker. */
export const couponPagePath = '/web/coupon';

/** Addresses that were given out before shares had ids of their own name the record's number. */
const shared = (shareId: string | null) =>
  row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'share'
     AND ifnull(json_extract(data, '$.shareId'), CAST(id AS TEXT)) = ?`,
    shareId,
  );

function offerOf(params: URLSearchParams): Offer | undefined {
  const sticker = boundSticker(params.get('sticker'));
  if (sticker) {
    const { unitId, shopId } = sticker;
    const offered = atShop(sticker, () => offeredFunctions(sticker));
    const coupons = offered.flatMap((func) => func.coupons ?? []);
    return { unitId, shopId, coupons };
  }
  const share = shared(params.get('shareId'));
  if (!share) return undefined;
  const { unitId, shopId, couponId } = JSON.parse(share.data) as Rec<'share'>;
  const shown = records('coupon', { ids: couponId || '0' }, { unitId } as Session);
  const coupons = atShop({ unitId, shopId }, () =>
    shown.filter((coupon) => couponState(coupon) === COUPON_KIND_STATE.inForce),
  );
  return { unitId, shopId, coupons };
}

const ENDED = '<p>此优惠券已停止领取。</p>';

const CLAIM = '领取';

/** By what he types on the page that offers the coupons, the customer comes here. */
export const claimForm = (address: string, unit: Offer | Rec) =>
  numberForm(address, CLAIM, onThisPhone(unit)?.mobile);

export function couponPage({ pathname, search, searchParams }: URL, form?: PageForm) {
  const offer = offerOf(searchParams);
  if (!offer) return customerPage('优惠券', `<header>${ENDED}</header>`);
  if (!offer.coupons.length) return customerPage('优惠券', shopHead(offer, ENDED));
  return atShop(offer, () => offerPage(offer, pathname + search, form));
}

function offerPage(offer: Offer, address: string, form?: PageForm) {
  const header = shopHead(offer);
  const left = leftOf(offer.coupons);
  // Who got the last one may have pressed twice.
  if (!left.length && !form?.code && !isProvenHere(form?.mobile, offer))
    return customerPage('优惠券', `${header}${said('优惠券已领完')}`);
  const { html: steps } = numberSteps({
    address,
    button: CLAIM,
    unit: offer,
    form,
    done: (mobile) => said(`已领取${claimCoupons(offer, mobile)}张优惠券，结账时报手机号即可使用`),
  });
  const cards = left.map(couponCard).join('');
  // An answer stands where he looks, however many coupons there are.
  return customerPage('优惠券', header + (form ? steps + cards : cards + steps));
}
