import { minus } from '../../core/numbers/DecimalMath';

interface Line {
  money: number;
  /** What offers and coupons took off it. */
  offMoney?: number | null;
}

/** What goods cost with their offers. */
export const worthOf = ({ money, offMoney }: Line) => Math.max(0, minus(money, offMoney ?? 0));
