import { plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { discounted } from '../editor/linePrice';
import { roundAmount } from '../editor/roundAmount';

/**
 * Each price is rounded for itself, so that a piece comes back at just what it cost. Together they may come to a cent
 * more or less than a calculator says, which takes the discount off the sum.
 */
export function isRoundedApart(lines: readonly BillDetailItem[], rate: number) {
  if (rate === 1) return false;
  const { salesRoundoffMode, priceScale } = stores.commonStore;
  const sumOf = (moneyOf: (line: BillDetailItem) => number) =>
    roundAmount(plus(0, ...lines.map(moneyOf)), salesRoundoffMode, priceScale);
  const calculated = sumOf((line) => {
    const { num, price, roundMoney } = line;
    return line.hasBillDiscount(rate) ? discounted(times(num, price), rate) : roundMoney;
  });
  return calculated !== sumOf(({ roundMoney }) => roundMoney);
}
