import { StatusTag, type StatusTone } from '../../../components/list/StatusTag';
import { t } from '../../../core/texts/i18n';
import { CouponStatus } from './HeldCoupon';
import { getUsageStatusProps } from './heldCouponTexts';

const TONES: Record<number, StatusTone> = {
  [CouponStatus.Unused]: 'success',
  [CouponStatus.Used]: 'info',
};

/** What became of a coupon that a customer got. */
export function CouponUsageStatus({ status }: { status: number }) {
  const { i18nKey } = getUsageStatusProps(status);
  return i18nKey ? <StatusTag text={t(i18nKey)} status={TONES[status]} /> : null;
}
