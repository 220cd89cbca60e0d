import { partBetween, type Shares } from '../../src/bill/refund/refundShares';
import { linesOf } from '../bill/billLines';
import type { Bill, Line } from '../core/billKinds';
import { sum } from '../core/records/amounts';
import { sharesOf } from './goodsLeft';
import { refundsOf } from './moneyBack';

/** What goes back of the points that paid a sale, with what rounding has left at returns before. */
export function usedScoreBack(sale: Bill, sharesNow: (lines: Line[]) => Shares) {
  const whole = sale.usedScore || 0;
  if (!whole) return 0;
  const lines = linesOf(sale.id);
  const missing = refundsOf(sale.id)
    .filter(({ scoreShares, usedScore }) => scoreShares && usedScore)
    .map((refund) => sum([partBetween(sharesOf(refund, lines), whole, 2), refund.usedScore]));
  const back = sum([partBetween(sharesNow(lines), whole, 2), ...missing]);
  return back * whole > 0 ? back : 0;
}
