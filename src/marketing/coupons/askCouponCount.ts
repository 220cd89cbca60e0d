import { t } from '../../core/i18n';
import { TipsInputDialog } from './TipsInputDialog';

const MOST = 99;

/** Asks how many of a coupon somebody gets. */
export function askCouponCount(title: string, count: number, onConfirm: (count: number) => void) {
  const placeholder = t('wholeNumberFromTo', { min: 1, max: MOST });
  TipsInputDialog.show({
    ...{ title, placeholder, defaultValue: count ? String(count) : '' },
    ...{ keyboardType: 'numeric', confirmEmptyCheck: true },
    onInputCheck(text) {
      const isCount = /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= MOST;
      return isCount ? undefined : placeholder;
    },
    onConfirm: (text) => onConfirm(Number(text)),
  });
}
