/*
 * Holds what the choosing screen works on: the coupons handed in, which stay as they came, and the
 * ticks kept beside them. The base class reads the list, narrowed here to ordinary coupons in
 * force. Both parts count towards the limit, and both make up the result.
 */
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import { type Coupon, CouponEffect, CouponKind, CouponState } from '../../marketing/coupons/Coupon';
import { CouponListStore } from '../../marketing/coupons/CouponListStore';
import { MOST_COUPONS } from '../stickerFunctions';

/** The coupons in force, out of which some are added to those that a sticker gives already. */
export class PasterCouponStore extends CouponListStore {
  constructor(readonly added: Coupon[]) {
    super({ bizType: CouponKind.ordinary, flags: String(CouponState.inForce) });
  }

  isAdded({ id }: Coupon) {
    // Compares ids, as the same coupon read anew is another object.
    return this.added.some((coupon) => coupon.id === id);
  }

  get choice() {
    return [...this.added, ...this.ticked.rows];
  }

  toggle(coupon: Coupon) {
    // With a limit of 3, two added and one ticked make 3: a further tick is refused, but the
    // ticked one can still be taken off.
    const isFull = this.choice.length >= MOST_COUPONS;
    if (isFull && !this.ticked.has(coupon)) {
      Toast.show(t('stickerCouponsLimit', { count: MOST_COUPONS }));
      return;
    }
    this.ticked.toggle(coupon);
  }

  /** Money off and discounts, each under its title. */
  get sections() {
    // A coupon whose execType is neither of the two effects lands in no section.
    const ofKind = (effect: CouponEffect) =>
      this.dataSource.filter(({ execDto }) => Number(execDto.execType) === effect);
    // A kind without coupons is dropped, so no title stands alone.
    return [
      { key: 'fullReductionCoupons', data: ofKind(CouponEffect.moneyOff) },
      { key: 'discountCoupons', data: ofKind(CouponEffect.discount) },
    ].filter(({ data }) => data.length) as { key: CouponSectionKey; data: Coupon[] }[];
  }
}

type CouponSectionKey = 'fullReductionCoupons' | 'discountCoupons';
