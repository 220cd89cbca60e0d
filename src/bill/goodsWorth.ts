import { plus, times } from '../core/numbers/DecimalMath';
import { isGiftLine } from './giftLine';

type Price = number | string;
type Line = { num: number; price?: Price; realPrice?: Price; typeId?: unknown };

/** Of those that go out, or of those that come back where these are more. */
function moneyOf(lines: readonly Line[], priceOf: (line: Line) => Price | undefined) {
  const money = lines.map((line) => times(line.num, Number(priceOf(line)) || 0));
  const [out, back] = [1, -1].map((sign) => money.filter((one) => one * sign > 0));
  return Math.max(plus(0, ...out), -plus(0, ...back));
}

/** What goods cost by the list, and what was agreed. Hidden prices count nothing. */
export function goodsWorth(lines: readonly Line[]) {
  const paid = lines.filter((line) => !isGiftLine(line));
  return {
    listed: moneyOf(paid, ({ price }) => price),
    agreed: moneyOf(paid, ({ realPrice }) => realPrice),
  };
}
