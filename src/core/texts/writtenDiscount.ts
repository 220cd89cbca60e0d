import { discountFrom, discountIn } from '../numbers/discount';
import { t } from './i18n';

/** Some languages count discounts in tenths, as in "8.5折"; people of the others write 85 percent. */
const isInPercent = () => t('tenthsOf', { num: 1 }).includes('/10');

/** Tenths of a price, such as the 8.5 of a coupon, as the user writes them. */
export const writtenDiscount = (tenths: string) =>
  isInPercent() && tenths ? String(discountIn('percent', discountFrom('tenths', tenths))) : tenths;

/** What the user has written, in tenths. */
export const tenthsFromWritten = (text: string) =>
  isInPercent() && text
    ? String(discountIn('tenths', discountFrom('percent', Number(text) || 0)))
    : text;
