import { noteReturns } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { isRefund } from '../points/points';

/**
 * Each return takes along its part of what was taken off the sale, rounded after those before it. When one is
 * cancelled, the later ones have the part that they would have without it. Their points stay on their papers.
 */
export function shareAnew(cancelled: Bill) {
  if (isRefund(cancelled)) noteReturns(cancelled.relBillId);
}
