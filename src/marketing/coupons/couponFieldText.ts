import { DateUtl } from '../../core/DateUtl';
import { type TextKey, t } from '../../core/i18n';
import { listed } from '../../core/punctuation';
import { CouponGoodsRange, CouponValidity, PeriodUnit } from './Coupon';
import type { CouponForm } from './CouponForm';
import type { CouponsStore } from './CouponsStore';
import type { CouponField } from './couponSections';

function goodsText({ goodsType, goods, spuRangeParam }: CouponForm) {
  if (goodsType === CouponGoodsRange.all) return t('allGoods');
  if (goodsType === CouponGoodsRange.exceptSpecial) return t('exceptSpecialGoodsTip');
  if (spuRangeParam) return t('allMatchingGoods');
  return goods.length ? t('chosenStyleCount', { count: goods.length }) : '';
}

const BEFORE_PERIOD: Record<number, TextKey> = {
  [PeriodUnit.month]: 'beforeBirthCurMonth',
  [PeriodUnit.week]: 'beforeBirthCurWeek',
  [PeriodUnit.day]: 'beforeBirthCurDay',
};

/** Before what a birthday coupon is sent by so many days. */
export const daysBefore = ({ effectPeriodType, receiveEffectPeriodUnit }: CouponForm) =>
  effectPeriodType === CouponValidity.birthday
    ? BEFORE_PERIOD[receiveEffectPeriodUnit]
    : 'beforeBirth';

/** What a row of a coupon's pages shows; nothing where nothing was entered. */
export function couponFieldText(store: CouponsStore, key: CouponField): string {
  const { couponsDetail: form, coupon, receivers, vipsNum, couponsId } = store;
  switch (key) {
    case 'goods':
      return goodsText(form);
    case 'shopIds':
      return listed(form.shopIds.map(({ name }) => name)) || t('allShops');
    case 'vips': {
      const count = couponsId ? vipsNum : receivers.count;
      return count || couponsId ? t('peopleCount', { count }) : '';
    }
    case 'createdDate':
      return coupon?.createdDate ? DateUtl.dateTimeStrV2(coupon.createdDate) : '';
    case 'after':
      return form.after && t('daysCount', { count: form.after });
    case 'before':
      return form.before && [t(daysBefore(form)), form.before, t('sendDaysTip')].join(' ');
    default:
      return String(form[key] ?? '');
  }
}
