import { discountFrom } from '../../core/numbers/discount';
import { discountText } from '../../core/texts/discountText';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { CouponEffect } from './Coupon';

interface Terms {
  groupValueLimit?: number | string;
  execDto: { execType: number; execNum: number | string };
}

/** What a coupon is worth and from which amount on, for one that needs no name of its own. */
export function couponName({ groupValueLimit, execDto }: Terms) {
  const { execType, execNum } = execDto;
  const isChinese = isChineseLocale();
  const limit = Number(groupValueLimit)
    ? [t('reach'), groupValueLimit].join(isChinese ? '' : ' ')
    : t('noLimit');
  const benefit =
    Number(execType) === CouponEffect.moneyOff
      ? t('lessMoney', { num: execNum })
      : t('giveXDiscount', { discount: discountText(discountFrom('tenths', execNum)) });
  return [limit, benefit].join(isChinese ? '' : ': ');
}
