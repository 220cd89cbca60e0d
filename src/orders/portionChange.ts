import { minus, plus } from '../core/numbers/DecimalMath';

interface Portion {
  /** What the goods of this delivery come to. */
  goodsMoney: number;
  /** What the order still has to bring, and the fee agreed for it. */
  restMoney: number;
  otherCost: number;
  isLast: boolean;
}

/**
 * What is wiped off a delivery and added to it. The last one brings exactly what is left of the order's
 * sum, whatever rounding and favours are in there; no earlier one brings more than that.
 */
export function portionChange({ goodsMoney, restMoney, otherCost, isLast }: Portion) {
  const due = Math.max(0, restMoney);
  if (!isLast) return { favorMoney: Math.max(0, minus(goodsMoney, due)), otherCost: 0 };
  const favorMoney = minus(plus(goodsMoney, otherCost), due);
  if (favorMoney >= 0) return { favorMoney, otherCost };
  return { favorMoney: 0, otherCost: minus(otherCost, favorMoney) };
}
