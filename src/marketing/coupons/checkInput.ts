import type { TextKey } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { tenthsFromWritten } from '../../core/texts/writtenDiscount';
import { CouponEffect } from './Coupon';
import type { CouponForm } from './CouponForm';
import type { CouponField } from './couponSections';

const MOST_DAYS = 2000;
const MOST_EACH = 10;

const isMoney = (text: string) => /^\d+(\.\d{0,2})?$/.test(text);
/** From 0.1 to 9.9, with one decimal at most. */
const isTenths = (text: string) => /^([1-9]|\d\.[1-9])$/.test(text);
const isWithin = (text: string, most: number) => Number(text) >= 1 && Number(text) <= most;

/** What is wrong with a text that was typed for a field, if anything is. */
export function checkInput(
  { type, useThreshold, discountAmount }: CouponForm,
  execType: CouponEffect,
  key: CouponField,
  text: string,
): TextKey | undefined {
  switch (key) {
    case 'name':
      return Validators.hasEmoji(text) ? 'couponsNameNotAllow' : undefined;
    case 'useThreshold':
      if (!isMoney(text)) return 'inputLimitNumber';
      return Number(discountAmount) > Number(text) ? 'dACantBiggerBA' : undefined;
    case 'discountAmount':
      if (execType === CouponEffect.discount) {
        return isTenths(tenthsFromWritten(text)) ? undefined : 'inputLimitDiscountFloat';
      }
      if (!isMoney(text)) return 'inputLimitNumber';
      return type && useThreshold && Number(text) > Number(useThreshold)
        ? 'dACantBiggerBA'
        : undefined;
    case 'after':
      if (!/^\d+$/.test(text)) return 'please_enter_number';
      return isWithin(text, MOST_DAYS) ? undefined : 'validDaysLimit';
    case 'num':
    case 'getLimit':
      return /^\d+$/.test(text) && isWithin(text, MOST_EACH) ? undefined : 'inputIntNumLimitTip';
    case 'totalQuantity':
      if (!/^\d*$/.test(text)) return 'please_enter_number';
      return Number(text) ? undefined : 'sendNumCantBeZero';
    default:
      return undefined;
  }
}
