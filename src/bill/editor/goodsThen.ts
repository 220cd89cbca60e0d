import { minus, plus } from '../../core/numbers/DecimalMath';
import { RoundMode } from '../RoundMode';
import { roundAmount } from './roundAmount';

/** What a saved bill came to, below 0 where money went out, and what else than its goods made it so much. */
interface SavedMoney {
  due: number;
  otherCost?: number;
  favorMoney?: number;
  scoreMoney?: number;
  /** By activities and coupons. */
  off?: number;
  /** By earlier bills that it settled. */
  verified?: number;
}

const CENTS = 2;

/** What the goods of a saved bill came to, where their exact price and that are one but for the rounding of its day. */
export function goodsThen(exact: number, saved: SavedMoney) {
  const { due, otherCost = 0, favorMoney = 0, scoreMoney = 0, off = 0, verified = 0 } = saved;
  const besides =
    due < 0 ? minus(favorMoney, otherCost, scoreMoney) : minus(otherCost, favorMoney, scoreMoney);
  const goods = plus(minus(due, besides), off, verified);
  const isRounded = Object.values(RoundMode).some(
    (mode) => roundAmount(exact, mode, CENTS) === goods,
  );
  return isRounded ? goods : undefined;
}
