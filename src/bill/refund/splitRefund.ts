import { minus, plus } from '../../core/numbers/DecimalMath';
import type { RoundMode } from '../RoundMode';
import { giftShare } from './giftShare';
import { PayTypeValues } from './refundAccounts';

interface Way {
  typeId: number;
  money: number;
}

const isGift = ({ typeId }: Way) => Number(typeId) === PayTypeValues.STORED_BONUS;

const sumOf = (ways: readonly Way[]) => plus(0, ...ways.map(({ money }) => money));

/**
 * Divides a refund among the ways on which the sale was paid: gift money gets back its share, the others
 * one after the other what is left.
 */
export function splitRefund<W extends Way>(
  money: number,
  ways: readonly W[],
  priceScale: number,
  coins?: RoundMode,
) {
  const paidWith = { gift: sumOf(ways.filter(isGift)), others: 0 };
  paidWith.others = minus(sumOf(ways), paidWith.gift);
  const gift = giftShare(money, paidWith, priceScale, coins);
  const left = { gift, others: minus(money, gift) };
  return ways.flatMap((way) => {
    const kind = isGift(way) ? 'gift' : 'others';
    const part = Math.min(way.money, left[kind]);
    left[kind] = minus(left[kind], part);
    return part > 0 ? { ...way, money: part } : [];
  });
}
