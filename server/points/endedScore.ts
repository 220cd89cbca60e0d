import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { post } from '../core/records/ledger';
import { annotate } from '../core/records/record';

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

const endsOf = (custIds: number[]) =>
  // The first clearings say it by their remark only.
  rows<End>(
    `SELECT * FROM (SELECT id, json_extract(data, '$.custId') custId, json_extract(data, '$.score') score,
       ifnull(json_extract(data, '$.endedBefore'),
         CASE json_extract(data, '$.rem') WHEN '${CLEARED}' THEN '${ALL_DAYS}' END) endedBefore
     FROM rec WHERE kind = 'scoreChange' AND id IN (SELECT bill FROM flow
       WHERE what = 'score' AND num < 0 AND a IN (SELECT value FROM json_each(?))))
     WHERE endedBefore IS NOT NULL`,
    JSON.stringify([...new Set(custIds)]),
  );

/** Whether it can have ended points of the bill. */
const isAfter = (end: End, { id, proDate }: Scored) => end.id > id && proDate < end.endedBefore;

/**
 * Tells how many points customers lost since a bill, its own among them, because points were cleared or
 * ran out, or had lost until a later bill. Nobody can lose these once more, whatever becomes of the bill.
 */
export function endedScores(custIds: number[]) {
  const byCustomer = new Map<number, End[]>();
  for (const end of endsOf(custIds)) {
    const own = byCustomer.get(end.custId);
    if (own) own.push(end);
    else byCustomer.set(end.custId, [end]);
  }
  return (bill: Scored, until = Number.POSITIVE_INFINITY) =>
    -sum(
      (byCustomer.get(bill.compId) ?? [])
        .filter((end) => end.id < until && isAfter(end, bill))
        .map(({ score }) => amount(score)),
    );
}

/**
 * Before a bill is taken from its customer: what he had lost of its points wasn't his, so that much less has
 * ended. Those that went with returned goods would have ended as well.
 */
export function returnEnded(bill: Bill, session: Session) {
  const own = rows<{ num: number }>(
    "SELECT num FROM flow WHERE bill = ? AND what = 'score' AND num > 0",
    bill.id,
  );
  let left = sum([Math.min(0, bill.score), ...own.map(({ num }) => num)]);
  if (!left) return;
  for (const end of endsOf([bill.compId]).filter((one) => isAfter(one, bill))) {
    const part = Math.min(left, -end.score);
    if (!part) break;
    const score = sum([end.score, part]);
    const { proDate } = annotate('scoreChange', end.id, { score }, session);
    post(end.id, proDate, [{ what: 'score', a: bill.compId, num: score }]);
    left = sum([left, -part]);
  }
}
