import { type Shares, shareBack } from '../../src/bill/refund/refundShares';
import { noteReturns } from '../bill/sold';
import type { Bill, Line } from '../core/billKinds';
import { isRefund } from '../points/points';
import { returnedOf, returnsOf } from './goodsLeft';

/** How much of some lines of its sale had come back before a return, and with it. */
export function sharesOf({ id, relBillId }: Bill, lines: readonly Line[]): Shares {
  const returns = returnsOf(relBillId);
  const until = (last: number) => {
    const former = returns.filter(({ bill }) => bill <= last);
    const nums = returnedOf(relBillId, former);
    return shareBack(lines, (line) => nums.get(line.id) ?? 0);
  };
  return [until(id - 1), until(id)];
}

/**
 * Each return takes along its part of what was taken off the sale, rounded after those before it. When one is
 * cancelled, the later ones have the part that they would have without it. Their points stay on their papers.
 */
export function shareAnew(cancelled: Bill) {
  if (isRefund(cancelled)) noteReturns(cancelled.relBillId);
}
