import { divide, plus, times } from '../../core/numbers/DecimalMath';
import type { LoadedLine } from './LoadedBill';
import { goodsKeyOf, lineKey } from './styleMap';

const moneyOf = ({ num, realPrice = 0, money = times(num, realPrice) }: LoadedLine) =>
  Number(money);

function join<Line extends LoadedLine>(one: Line, other: Line): Line {
  const num = plus(one.num, other.num);
  const rem = [...new Set([one.rem, other.rem])].filter(Boolean).join(' ');
  // They are of two lines of a purchase.
  const joined = { ...one, num, rem, boughtLineId: undefined };
  if (one.realPrice === undefined) return joined;
  const money = plus(moneyOf(one), moneyOf(other));
  return { ...joined, money, realPrice: divide(money, num) };
}

/**
 * Suppliers' bills can have a colour and size twice, such as ten pieces and a free one. An editor has one line for them,
 * which costs what they do together.
 */
export function joinedLines<Line extends LoadedLine>(lines: readonly Line[]): Line[] {
  const joined = new Map<string, Line>();
  for (const line of lines) {
    const key = [lineKey(goodsKeyOf(line), line.num), line.typeId ?? 0].join();
    const known = joined.get(key);
    joined.set(key, known ? join(known, line) : line);
  }
  return [...joined.values()];
}
