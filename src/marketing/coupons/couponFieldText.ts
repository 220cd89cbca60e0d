import { DateUtl } from '../../core/numbers/DateUtl';
import { discountFrom } from '../../core/numbers/discount';
import { discountText } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import { CouponEffect, CouponGoodsRange } from './Coupon';
import type { CouponForm } from './CouponForm';
import type { CouponsStore } from './CouponsStore';
import type { CouponField } from './couponSections';

function goodsText({ goodsType, goods, spuRangeParam }: CouponForm) {
  if (goodsType === CouponGoodsRange.all) return t('allGoods');
  if (goodsType === CouponGoodsRange.exceptSpecial) return t('exceptSpecialGoodsTip');
  if (spuRangeParam) return t('allMatchingGoods');
  return goods.length ? t('chosenStyleCount', { count: goods.length }) : '';
}

/** What a row of a coupon's pages shows; nothing where nothing was entered. */
export function couponFieldText(store: CouponsStore, key: CouponField): string {
  const { couponsDetail: form, coupon, receivers, vipsNum, couponsId, execType } = store;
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
      return coupon?.createdDate ? DateUtl.dateTimeText(coupon.createdDate) : '';
    case 'useThreshold':
      return form.useThreshold ? moneyText(Number(form.useThreshold)) : '';
    case 'startTime':
    case 'endTime':
      return DateUtl.dateText(form[key]);
    case 'discountAmount':
      return execType === CouponEffect.discount
        ? form.discountAmount && discountText(discountFrom('tenths', form.discountAmount))
        : form.discountAmount && moneyText(Number(form.discountAmount));
    case 'after':
      return form.after && t('daysCount', { count: form.after });
    default:
      return String(form[key] ?? '');
  }
}
