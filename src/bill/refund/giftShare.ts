import { divide, plus, round, times } from '../../core/numbers/DecimalMath';

interface PaidWith {
  gift: number;
  others: number;
}

/** How much of a refund is gift money, so that its parts together are all that gift money paid. */
export function giftShare(money: number, { gift, others }: PaidWith, priceScale: number): number {
  const all = plus(gift, others);
  return money < all ? round(divide(times(money, gift), all), priceScale) : gift;
}
