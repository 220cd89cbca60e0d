import { joinedLines } from '../../src/bill/editor/joinedLines';
import { times } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { billsBackOf, boughtLineOf, boughtPrice } from './boughtLine';
import { paidShareOf } from './paidShareOf';

/**
 * By which bills goods of an edited purchase went back for what it had paid, and what their lines say with its prices of
 * now. Another price was typed there.
 */
export function pricedSince(
  old: Bill,
  formerLines: Line[],
  session: Session,
): [back: Bill, details: Line[]][] {
  const share = paidShareOf(old.id, session, old, formerLines);
  const formerPrices = new Map(
    formerLines.map((line) => [line.id, boughtPrice(line, session, share)]),
  );

  // What is let off or bought besides corrects no price, nor does an editor that has joined lines of the same goods.
  const saidBefore = [...formerLines, ...joinedLines(formerLines)];

  const isSaid = (one: Line, { id, realPrice }: Line) =>
    one.id === id && one.realPrice === realPrice;

  function withPrice(line: Line): Line {
    const bought = boughtLineOf(line, session);
    if (!bought || saidBefore.some((one) => isSaid(one, bought))) return line;
    if (line.realPrice !== formerPrices.get(bought.id)) return line;
    const realPrice = boughtPrice(bought, session);
    if (realPrice === line.realPrice) return line;
    const money = toPrice(times(line.num, realPrice), session);
    return { ...line, price: bought.price, realPrice, money };
  }

  return billsBackOf(old.id, session).flatMap((back) => {
    // Nobody owes an unknown supplier.
    if (!back.compId) return [];
    const lines = linesOf(back.id);
    const details = lines.map(withPrice);
    return details.some((line, index) => line !== lines[index]) ? [[back, details]] : [];
  });
}
