import { plus, round, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { PriceIntegerMethod } from './PriceIntegerMethod';

export interface PriceRule {
  /** 1.5 for half as much again. */
  ratio: number;
  /** Added afterwards; a price doesn't fall below 0 by it. */
  amount?: number;
  method?: PriceIntegerMethod;
  /** The last digit for the custom method. */
  mantissa?: number | string;
}

const WHOLE: Partial<Record<PriceIntegerMethod, (price: number) => number>> = {
  round: (price) => round(price, 0),
  ceil: Math.ceil,
  floor: Math.floor,
};

/** A price that follows from another one, with as many decimals as the shop's money has. */
export function derivedPrice(base: number | string, rule: PriceRule, priceScale: number) {
  const { ratio, amount = 0, method = PriceIntegerMethod.None, mantissa = 0 } = rule;
  const price = Math.max(0, plus(times(base, ratio), amount));
  const whole =
    method === PriceIntegerMethod.Custom
      ? NumberUtl.dealCustomMantissa(mantissa, price)
      : (WHOLE[method]?.(price) ?? price);
  return round(whole, priceScale);
}
