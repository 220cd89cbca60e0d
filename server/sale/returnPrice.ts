import { priceScale } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { customerStandings } from '../standing/standingOf';
import { stillHeld, takeLatest } from './lastBought';

/**
 * What the customer last really paid for a piece that he still has, with all that was taken off. Of
 * several pieces it is the average, so that together they don't bring more than they cost.
 */
export function returnPriceOf(asked: Form, session: Session): number | undefined {
  const pieces = takeLatest(stillHeld(asked as never, asked, session), Number(asked.num) || 1);
  if (!pieces.length) return undefined;
  const sales = pieces.map(({ bill }) => bill);
  const standings = customerStandings(Number(asked.compId), sales);
  const paid = pieces.map(({ bill, id, num }) => {
    const line = standings.get(bill)?.goods?.lines.get(id);
    return line?.num ? (line.money * num) / line.num : 0;
  });
  const unit = 10 ** priceScale(session);
  const price = paid.reduce((all, money) => all + money, 0) / sum(pieces.map(({ num }) => num));
  return pieces.length > 1 || pieces[0].num > 1
    ? Math.floor(price * unit + 1e-6) / unit
    : Math.round(price * unit) / unit;
}
