import { minus } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { currencyOf } from '../core/places/currencies';
import { sum } from '../core/records/amounts';
import { actReductions, fullReductionOf } from '../marketing/promotions';
import type { Returned } from '../standing/entry';
import { returnedOf } from './goodsLeft';

/**
 * By how much the pieces of a sale that stay are cheaper than its offers would make them alone: a free one that comes
 * back leaves its share with them.
 */
export function lostOffer(sale: Bill, returned: Returned[], session: Session) {
  const { actIds } = sale.form;
  const details = linesOf(sale.id);
  const then = actReductions({ actIds, details, main: sale }, session);
  const back = returnedOf(sale.id);
  for (const { line, num } of returned) back.set(line, sum([back.get(line) ?? 0, num]));
  const kept = details.map((line) => {
    const num = line.num > 0 ? Math.max(0, minus(line.num, back.get(line.id) ?? 0)) : line.num;
    const [money, off] = [line.money, then.get(line) ?? 0].map((all) => (all * num) / line.num);
    return { ...line, num, money, off };
  });
  const now = fullReductionOf({ actIds, details: kept, main: sale }, session);
  const lost = sum([...kept.map(({ off }) => off), -now]);
  // A discount leaves no more than it is rounded by.
  return lost < currencyOf(session).small ? 0 : lost;
}
