import { Validators } from '../../src/core/Validators';
import { caption } from '../core/captions';
import { row, transaction } from '../core/db';
import { escaped } from '../core/html';
import { type Rec, records } from '../core/record';
import { type Form, Refusal, type Session } from '../core/session';
import { sendCode, WRONG_CODE } from '../core/smsCodes';
import { claimCoupons, type Offer } from '../marketing/claimCoupons';
import { COUPON_KIND_STATE, couponState } from '../marketing/couponKinds';
import { boundSticker, offeredFunctions } from '../stickers/stickers';
import { couponCard, customerPage } from './customerPage';

/** Where customers take a coupon that a shop has shared, or those of a sticker. */
export const couponPagePath = '/web/coupon';

/** Asks for the number; the code that is sent to it follows on the next page. */
export const numberForm = (address: string) => `<form method="post" action="${escaped(address)}">
<input name="mobile" type="tel" placeholder="手机号" autocomplete="tel" required>
<button>领取</button></form>`;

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
    const coupons = offeredFunctions(sticker).flatMap((func) => func.coupons ?? []);
    return coupons.length ? { unitId, shopId, coupons } : undefined;
  }
  const share = shared(params.get('shareId'));
  if (!share) return undefined;
  const { unitId, shopId, couponId } = JSON.parse(share.data) as Rec<'share'>;
  const coupons = records('coupon', { ids: couponId || '0' }, { unitId } as Session).filter(
    (coupon) => couponState(coupon) === COUPON_KIND_STATE.inForce,
  );
  return coupons.length ? { unitId, shopId, coupons } : undefined;
}

/** Why it can't be done, in words for the customer. */
function refusalOf(deed: () => void) {
  try {
    transaction(deed);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return error.message;
  }
}

const codeForm = (mobile: string) => `<form method="post">
<input name="mobile" type="hidden" value="${escaped(mobile)}">
<p class="note">验证码已发送到您的手机</p>
<input name="code" inputmode="numeric" autocomplete="one-time-code" placeholder="验证码" required>
<button>领取</button></form>`;

/** What follows from what the customer has sent. */
function answer(offer: Offer, address: string, form: Form) {
  // Phones fill in their own number with its country code.
  const mobile = Validators.getRealPhone(String(form.mobile ?? ''));
  const code = String(form.code ?? '');
  const said = (text = '') => `<p role="status">${escaped(text)}</p>`;
  if (!code) {
    const refusal = refusalOf(() => sendCode(mobile, 'claim'));
    return refusal ? said(refusal) + numberForm(address) : codeForm(mobile);
  }
  let count = 0;
  const refusal = refusalOf(() => {
    count = claimCoupons(offer, mobile, code);
  });
  if (!refusal) return said(`已领取${count}张优惠券，结账时报手机号即可使用`);
  // A code that was mistyped still holds; for anything else he begins anew.
  return said(refusal) + (refusal === WRONG_CODE ? codeForm(mobile) : numberForm(address));
}

export function couponPage({ pathname, search, searchParams }: URL, form?: Form) {
  const offer = offerOf(searchParams);
  if (!offer) return customerPage('优惠券', '<header><p>此优惠券已停止领取。</p></header>');
  const { coupons, shopId, unitId } = offer;
  const address = pathname + search;
  const shop = escaped(caption('shopId', shopId, { unitId } as Session));
  return customerPage(
    '优惠券',
    `<header><h1>${shop}</h1></header>${coupons.map(couponCard).join('')}
${form ? answer(offer, address, form) : numberForm(address)}`,
  );
}
