import { minus, plus, times } from '../core/numbers/DecimalMath';
import { goodsKeyOf } from './editor/styleMap';
import { isGiftLine } from './giftLine';
import type { SaleFormLine } from './saleForm';

type SavedLine = Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId' | 'typeId' | 'num'> &
  Partial<Pick<SaleFormLine, 'realPrice'>>;
/** What the pieces of a colour and size cost. Those that come back count below 0. */
export type SizeMoney = [size: string, money: number];

const moneyOfLine = ({ realPrice, num, ...line }: SavedLine): SizeMoney => [
  goodsKeyOf(line),
  times(num, Number(realPrice) || 0),
];

/** Of what goes out, or of what comes back where that is more. A piece that is scanned back cancels one of its size. */
function worthOf(goods: readonly SizeMoney[]) {
  const sizes = new Map<string, number>();
  for (const [size, money] of goods) sizes.set(size, plus(sizes.get(size) ?? 0, money));
  const [out, back] = [1, -1].map((sign) =>
    [...sizes.values()].filter((money) => money * sign > 0),
  );
  return Math.max(plus(0, ...out), -plus(0, ...back));
}

/**
 * What is still let off, now that other goods are on the bill: those that were put back lower it by their own price. So
 * nobody pays more for fewer goods, nor less than they cost.
 */
export function letOffLeft(
  letOff: number,
  then: readonly SizeMoney[],
  now: readonly SizeMoney[],
): number {
  const gone = Math.max(0, minus(worthOf(then), worthOf(now)));
  return Math.max(0, minus(letOff, gone));
}

/** The same of a bill that was saved or put aside: what is still on it counts at its price of then. */
export function savedLetOffLeft(
  letOff: number,
  saved: readonly SavedLine[] = [],
  lines: readonly SavedLine[] = [],
): number {
  if (!letOff) return 0;
  const [then, now] = [saved, lines].map((all) => all.filter((line) => !isGiftLine(line)));
  const priceOf = (line: SavedLine) => [goodsKeyOf(line), line.realPrice].join();
  const prices = new Set(then.map(priceOf));
  const firstLines = new Map(then.toReversed().map((line) => [goodsKeyOf(line), line]));
  const asThen = (line: SavedLine) => {
    if (prices.has(priceOf(line))) return line;
    const { realPrice } = firstLines.get(goodsKeyOf(line)) ?? line;
    return { ...line, realPrice };
  };
  return letOffLeft(letOff, then.map(moneyOfLine), now.map(asThen).map(moneyOfLine));
}
