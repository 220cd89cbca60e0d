import { discountFrom, discountIn } from '../../core/discount';
import { type TextKey, t } from '../../core/i18n';

/** Some languages count discounts in tenths, as in "8.5折"; people of the others write 85 percent. */
const isInPercent = () => t('tenthsOf', { num: 1 }).includes('/10');

/** The 8.5 of a coupon as the user writes it. */
export const writtenDiscount = (tenths: string) =>
  isInPercent() && tenths ? String(discountIn('percent', discountFrom('tenths', tenths))) : tenths;

/** What the user has written, as a coupon keeps it. */
export const discountFromWritten = (text: string) =>
  isInPercent() ? String(discountIn('tenths', discountFrom('percent', Number(text) || 0))) : text;

/** What can be written. */
export const discountHint = (): TextKey =>
  isInPercent() ? 'inputCouponPercent' : 'inputLimitDiscountFloat';
