import type { SaleFormLine } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import { amount } from '../core/records/amounts';
import { endedScores } from './endedScore';

/** What the points of a bill are worked out from. */
function basisOf(bill: Bill, lines: SaleFormLine[]) {
  const { kind, compId, proDate, due, verified, scoreMoney = 0 } = bill;
  const { storedPaid, giftPaid, payMoney, notProduceScore = 0 } = bill;
  const goods = lines.map(({ tenantSpuId, num, price, realPrice, money }) =>
    [tenantSpuId, num, price, realPrice, money].map(amount).join(),
  );
  return JSON.stringify([
    ...[compId, proDate, due, verified, scoreMoney, storedPaid, giftPaid].map(String),
    // How a sale was paid is no matter of its points, while a recharge is nothing but its payment.
    kind === 'recharge' ? payMoney : 0,
    Number(notProduceScore),
    ...goods.sort(),
  ]);
}

interface Sold {
  bill: Bill;
  lines: SaleFormLine[];
}

/**
 * The points of a bill that was changed in other things only. Another rule by now changes them no more than
 * those of bills that nobody touches: for that there is the recalculation. Nor do points change that have
 * ended since.
 */
export function keptScore(old: Sold, now: Sold) {
  const isSame = basisOf(old.bill, old.lines) === basisOf(now.bill, now.lines);
  const hasEnded = () =>
    old.bill.compId === now.bill.compId && endedScores([old.bill.compId])(old.bill) > 0;
  if (!isSame && !hasEnded()) return undefined;
  const { score, scoreless, scoreTaken, takenBySale, scoreTimes, scoreTimesFlag } = old.bill;
  return { score, scoreless, scoreTaken, takenBySale, scoreTimes, scoreTimesFlag };
}
