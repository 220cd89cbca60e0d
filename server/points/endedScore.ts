import { amount, sum } from '../core/amounts';
import type { Bill } from '../core/billKinds';
import { rows } from '../core/db';
import type { Flow } from '../core/ledger';

export const CLEARED = '积分清零';
/** Clearing ends all points, whatever their age. */
export const ALL_DAYS = '9999-12-31';

interface End {
  id: number;
  custId: number;
  score: number;
  /** Points of bills before this day ended. */
  endedBefore: string;
}

type Scored = Pick<Bill, 'id' | 'compId' | 'proDate'>;

/**
 * Tells how many points customers lost since a bill, its own among them, because points were cleared or
 * ran out. Nobody can lose these once more, whatever becomes of the bill.
 */
export function endedScores(custIds: number[]) {
  // The first clearings say it by their remark only.
  const ends = rows<End>(
    `SELECT * FROM (SELECT id, json_extract(data, '$.custId') custId, json_extract(data, '$.score') score,
       ifnull(json_extract(data, '$.endedBefore'),
         CASE json_extract(data, '$.rem') WHEN '${CLEARED}' THEN '${ALL_DAYS}' END) endedBefore
     FROM rec WHERE kind = 'scoreChange' AND id IN (SELECT bill FROM flow
       WHERE what = 'score' AND num < 0 AND a IN (SELECT value FROM json_each(?))))
     WHERE endedBefore IS NOT NULL`,
    JSON.stringify([...new Set(custIds)]),
  );
  const byCustomer = new Map<number, End[]>();
  for (const end of ends) {
    const own = byCustomer.get(end.custId);
    if (own) own.push(end);
    else byCustomer.set(end.custId, [end]);
  }
  return ({ id, compId, proDate }: Scored) =>
    -sum(
      (byCustomer.get(compId) ?? [])
        .filter((end) => end.id > id && proDate < end.endedBefore)
        .map(({ score }) => amount(score)),
    );
}

/** What of a bill's points stays in the books when it is cancelled, since the customer hasn't got it any more. */
export function endedFlows(bill: Bill): Flow[] {
  const own = rows<{ num: number }>(
    "SELECT num FROM flow WHERE bill = ? AND what = 'score' AND num > 0",
    bill.id,
  );
  const brought = sum(own.map(({ num }) => num));
  if (!brought) return [];
  const num = Math.min(brought, endedScores([bill.compId])(bill));
  return [{ what: 'score', a: bill.compId, num }];
}
