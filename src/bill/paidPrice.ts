import { divide, minus, plus, round, times } from '../core/numbers/DecimalMath';

interface PaidLine {
  num: number;
  money?: number;
}

/**
 * What was really paid for a piece of a purchase, of 1: what the supplier let off the whole bill made each of its pieces
 * cheaper.
 */
export function paidShare(lines: readonly PaidLine[], favorMoney = 0) {
  const bought = plus(0, ...lines.map(({ num, money = 0 }) => (num > 0 ? money : 0)));
  return favorMoney > 0 && bought > favorMoney ? divide(minus(bought, favorMoney), bought) : 1;
}

/** So much goes back for a piece, in money of so many decimals. */
export const paidPrice = (realPrice: number, share: number, scale: number) =>
  share === 1 ? realPrice : round(times(realPrice, share), scale);
