import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { track } from '../../core/usage/track';
import type { Coupon } from './Coupon';
import { CouponApi } from './CouponApi';

/** Asks first. Says whether they are stopped now. */
export async function stopCoupons(coupons: readonly Coupon[]): Promise<boolean> {
  const right = Features.coupons.stop;
  if (!PermissionSvc.hasPermissionAndShowMessage(right, t('noStopCouponsPre'))) return false;
  const message = [
    ...(coupons.some(({ svipFlag }) => svipFlag) ? [t('couponsToBeUsedBySVIP')] : []),
    ...(coupons.some(({ planFlag }) => planFlag) ? [t('couponsGivenByRule')] : []),
    t('isSureStopCoupons'),
  ].reduce((before, next) => spaced(before, next));
  if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return false;
  try {
    const ids = coupons.map(({ id }) => id).join();
    await withLoading(() => CouponApi.disableCoups(ids), t('stopping'));
  } catch (error) {
    showError(error);
    return false;
  }
  Toast.success(t('stopSuccess'));
  track('UA_COUPON', { step: '停用券类型' });
  EventBus.emit(EventTypes.COUPONS_CHANGED);
  return true;
}
