import { BillRecordType } from '../../src/bill/BillRecordType';
import { joinedLines } from '../../src/bill/editor/joinedLines';
import { times } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import { toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';
import { boughtLineOf, boughtPrice, sentBackOf } from './boughtLine';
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
  const saidBefore = new Map(joinedLines(formerLines).map((line) => [line.id, line.realPrice]));

  function withPrice(line: Line): Line {
    const bought = boughtLineOf(line, session);
    if (!bought || bought.realPrice === saidBefore.get(bought.id)) return line;
    if (line.realPrice !== formerPrices.get(bought.id)) return line;
    const realPrice = boughtPrice(bought, session);
    if (realPrice === line.realPrice) return line;
    const money = toPrice(times(line.num, realPrice), session);
    return { ...line, price: bought.price, realPrice, money };
  }

  const bills = new Set(sentBackOf(old.id).map(({ bill }) => bill));
  return [...bills].flatMap((id) => {
    const back = get('purchase', id, session) as Bill;
    // Nobody owes an unknown supplier, and a wholesaler's own books say what he gives.
    const isInHisBooks = back.partnerBillId || back.srcType === BillRecordType.WrReturn;
    if (!back.compId || isInHisBooks) return [];
    const lines = linesOf(id);
    const details = lines.map(withPrice);
    return details.some((line, index) => line !== lines[index]) ? [[back, details]] : [];
  });
}
