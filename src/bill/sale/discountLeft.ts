import { minus, plus, round, times } from '../../core/numbers/DecimalMath';
import type { SaleFormLine } from '../saleForm';

export type ListedLine = Pick<SaleFormLine, 'num' | 'price' | 'money'>;

/**
 * What goods cost above the `lowest` share of their list price. An offer that goes below it takes nothing from the
 * others, and what costs more than its list price, or has none, is worth what it costs.
 */
export function discountLeft(lines: readonly ListedLine[], lowest: number, decimals: number) {
  const left = lines.map(({ num, price, money }) =>
    Math.max(0, minus(money, times(Math.max(times(num, price), money), lowest))),
  );
  return Math.floor(round(times(plus(0, ...left), 10 ** decimals), 4)) / 10 ** decimals;
}
