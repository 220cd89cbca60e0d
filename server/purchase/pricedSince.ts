import { times } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';
import { boughtLineOf, boughtPrice, sentBackOf } from './boughtLine';

function withPrice(line: Line, session: Session): Line {
  // What is worth nothing though it had a price went back for nothing.
  const bought = line.price || line.realPrice ? undefined : boughtLineOf(line, session);
  const realPrice = bought ? boughtPrice(bought, session) : 0;
  if (!bought || !realPrice) return line;
  const money = toPrice(times(line.num, realPrice), session);
  return { ...line, price: bought.price, realPrice, money };
}

/** By which bills goods of a purchase went back before it had prices, and what their lines say with them. */
export function pricedSince(purchase: number, session: Session): [back: Bill, details: Line[]][] {
  const bills = new Set(sentBackOf(purchase).map(({ bill }) => bill));
  return [...bills].flatMap((id) => {
    const back = get('purchase', id, session) as Bill;
    // Nobody owes an unknown supplier, and a wholesaler's own books say what he gives.
    if (!back.compId || back.partnerBillId) return [];
    const lines = linesOf(id);
    const details = lines.map((line) => withPrice(line, session));
    return details.some((line, index) => line !== lines[index]) ? [[back, details]] : [];
  });
}
