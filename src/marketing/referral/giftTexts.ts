import { couponsText } from '../../core/texts/couponsText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';

interface Gifts {
  giftMoney: number;
  score: number;
  couponNum: number;
}

/** What somebody gets in words: money, points and coupons, as far as there are any. */
export function giftTexts({ giftMoney, score, couponNum }: Gifts) {
  const parts = [
    giftMoney && `${t('givenGiftMoney')} ${moneyText(giftMoney)}`,
    score && `${t('score')} ${score}`,
    couponNum && `${t('coupons')} ${couponsText(couponNum)}`,
  ].filter(Boolean);
  return parts.join('  ') || '0';
}
