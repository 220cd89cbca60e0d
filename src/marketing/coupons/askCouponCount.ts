import { t } from '../../core/texts/i18n';
import { TipsInputDialog } from './TipsInputDialog';

const MOST = 99;

const rule = () => t('wholeNumberFromTo', { min: 1, max: MOST });

/** Why a typed number of coupons can't be taken. */
export function couponCountFault(text: string) {
  const isCount = /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= MOST;
  return isCount ? undefined : rule();
}

/** Asks how many of a coupon somebody gets. */
export function askCouponCount(title: string, count: number, onConfirm: (count: number) => void) {
  TipsInputDialog.show({
    title,
    placeholder: rule(),
    defaultValue: count ? String(count) : '',
    keyboardType: 'numeric',
    confirmEmptyCheck: true,
    onInputCheck: couponCountFault,
    onConfirm: (text) => onConfirm(Number(text)),
  });
}
