import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { minus } from '../../core/numbers/DecimalMath';

/** What of a line is still to be sent. */
export const owed = ({ num, commitNum = num, deliverNum }: ShopBillLine) =>
  Math.max(0, minus(Number(commitNum) || 0, Number(deliverNum) || 0));

/** The wishes have changed: whoever sends all that was asked for sends all that is asked for now. */
export function followWishes<Line extends ShopBillLine>(
  sent: Map<string, number>,
  before: readonly Line[],
  now: readonly Line[],
  keyOf: (line: Line) => string,
) {
  const open = new Map(now.map((line) => [keyOf(line), line]));
  for (const line of before) {
    const key = keyOf(line);
    const wanted = open.get(key);
    if (!wanted) sent.delete(key);
    else if (sent.get(key) === owed(line)) sent.set(key, owed(wanted));
  }
}
