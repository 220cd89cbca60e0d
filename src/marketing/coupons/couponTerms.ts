import { discountFrom } from '../../core/numbers/discount';
import { discountText } from '../../core/texts/discountText';
import { shortFigure } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { withCurrency } from '../../core/texts/moneyText';
import { writtenDays } from '../../core/texts/writtenDay';
import { type Coupon, CouponEffect, CouponValidity, PeriodUnit } from './Coupon';

/** What a coupon takes off. */
export function couponWorth({ execDto }: Pick<Coupon, 'execDto'>) {
  const { execType, execNum } = execDto;
  if (Number(execType) === CouponEffect.discount) {
    return discountText(discountFrom('tenths', execNum));
  }
  return withCurrency(shortFigure(execNum));
}

/** From which amount on it does. */
export function couponLimit({ groupValueLimit }: Pick<Coupon, 'groupValueLimit'>) {
  const limit = Number(groupValueLimit);
  return limit ? t('usableFrom', { amount: withCurrency(shortFigure(limit)) }) : t('noLimit');
}

const BIRTHDAYS: Record<number, TextKey> = {
  [PeriodUnit.month]: 'validInBirthMonth',
  [PeriodUnit.week]: 'validInBirthWeek',
  [PeriodUnit.day]: 'validOnBirthday',
};

/** By their numbers, from 0. */
const PERIODS: TextKey[] = ['validYears', 'validMonths', 'validDays', 'validHours'];

/** When customers can use it. */
export function couponPeriod(coupon: Coupon) {
  const { receiveEffectPeriod: count, receiveEffectPeriodUnit: unit = PeriodUnit.day } = coupon;
  if (coupon.effectPeriodType === CouponValidity.fixedDays) {
    return writtenDays(coupon.effectiveDate, coupon.expiresDate);
  }
  if (coupon.effectPeriodType === CouponValidity.birthday) {
    return BIRTHDAYS[unit] ? t(BIRTHDAYS[unit]) : '';
  }
  return t(PERIODS[unit] ?? 'validDays', { count });
}
