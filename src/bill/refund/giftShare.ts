import { divide, plus, times } from '../../core/numbers/DecimalMath';
import { roundAmount } from '../editor/roundAmount';
import type { RoundMode } from '../RoundMode';

interface PaidWith {
  gift: number;
  others: number;
}

/** How much of a refund is gift money, so that its parts together are all that gift money paid. */
export function giftShare(
  money: number,
  { gift, others }: PaidWith,
  priceScale: number,
  coins?: RoundMode,
): number {
  const all = plus(gift, others);
  return money < all ? roundAmount(divide(times(money, gift), all), coins, priceScale) : gift;
}
