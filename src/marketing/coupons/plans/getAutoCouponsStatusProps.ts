import { t } from '../../../core/texts/i18n';

/** The state of a rule by which customers get coupons, for its tag. */
export function getAutoCouponsStatusProps(flag?: number, hasEndedCoupon = false) {
  if (flag === 1 && hasEndedCoupon) return { text: t('couponStopped'), status: 'error' };
  if (flag === 1) return { text: t('inForce'), status: 'success' };
  return { text: t(flag === 0 ? 'isStopped' : 'notSet'), status: 'default' };
}
