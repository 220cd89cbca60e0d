import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { spaced } from '../../core/texts/punctuation';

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
    couponNum && `${t('coupons')} ${spaced(couponNum, t('couponsUnit'))}`,
  ].filter(Boolean);
  return parts.join('  ') || '0';
}
