import { noteReturns } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { rows } from '../core/records/db';
import { isRefund } from '../points/points';

/**
 * Each return takes along its part of what was taken off the sale, rounded after those before it. When one is
 * cancelled, the later ones have the part that they would have without it. Their points stay on their papers.
 */
export function shareAnew(cancelled: Bill) {
  const sales = isRefund(cancelled) ? [cancelled.relBillId] : salesWithReturns(cancelled);
  for (const sale of sales) noteReturns(sale);
}

/** Where a bill doesn't name the sales of what it took back, nobody knows them any more once it is cancelled. */
const salesWithReturns = ({ id, compId }: Bill) =>
  rows<{ bill: number }>(
    `SELECT DISTINCT sold.bill FROM line sold JOIN returnedPiece back ON back.soldLine = sold.id
     WHERE sold.compId = ?1 AND sold.compId > 0 AND sold.kind = 'sale'
     AND EXISTS (SELECT 1 FROM line own WHERE own.bill = ?2 AND own.num < 0)
     UNION SELECT sold.bill FROM line own JOIN line sold ON sold.id = own.relId
     WHERE own.bill = ?2 AND own.num < 0 AND own.relId > 0`,
    compId,
    id,
  ).map(({ bill }) => bill);
