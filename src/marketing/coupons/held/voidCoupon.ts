import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/texts/i18n';
import { CouponApi } from '../CouponApi';
import { tellCouponsChanged } from '../tellCouponsChanged';
import type { HeldCoupon } from './HeldCoupon';

/** Takes a coupon back from its customer, if the user means it. Says whether it is gone. */
export async function voidCoupon({ id }: Pick<HeldCoupon, 'id'>): Promise<boolean> {
  const question = { message: t('isSureCancelCoupons'), confirmBtnTxt: t('continue') };
  if (!(await asyncConfirmAlert({ ...question, showCancelBtn: true }))) return false;
  try {
    await withLoading(() => CouponApi.deleteCoupon(String(id)));
  } catch (error) {
    showError(error);
    return false;
  }
  tellCouponsChanged();
  Toast.success(t('cancelSuccess'));
  return true;
}
