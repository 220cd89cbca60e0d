import { StatusTag } from '../../components/list/StatusTag';
import { type TextKey, t } from '../../core/texts/i18n';
import { CouponState } from './Coupon';

const ENDED: Partial<Record<number, TextKey>> = {
  [CouponState.stopped]: 'isStopped',
  [CouponState.over]: 'couponsOver',
};

/** Marks a coupon of a rule that nobody gets any more. */
export function CouponEndTag({ flag = CouponState.inForce }: { flag?: number }) {
  const ended = ENDED[flag];
  return ended ? <StatusTag text={t(ended)} /> : null;
}
