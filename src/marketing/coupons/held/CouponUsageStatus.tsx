import { StatusTag } from '../../../components/list/StatusTag';
import { t } from '../../../core/texts/i18n';
import { getUsageStatusProps } from './heldCouponTexts';

/** What became of a coupon that a customer got. */
export function CouponUsageStatus({ status }: { status: number }) {
  const { i18nKey, color } = getUsageStatusProps(status);
  return i18nKey ? <StatusTag text={t(i18nKey)} color={color} /> : null;
}
