import { divide, minus, round } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';

/** No digit of the shop's own choice at the end of a price. */
export const NO_MANTISSA = -1;

/** The price of which a share is profit: 100 at 0.35 gives 154, and 159 where prices end with 9. */
export function calcPrice(
  cost: number | string,
  rate: number | string,
  decimals: number,
  mantissa: number | string = NO_MANTISSA,
) {
  const price = round(divide(cost, minus(1, rate)), decimals);
  return Number(mantissa) === NO_MANTISSA ? price : NumberUtl.dealCustomMantissa(mantissa, price);
}

/** Which part of a price is profit, in percent. */
export const calcProfitRateByPrices = (cost: number | string, price: number | string) =>
  round(divide(minus(price, cost), price) * 100, 1);
