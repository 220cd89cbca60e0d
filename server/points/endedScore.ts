import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { post } from '../core/records/ledger';
import { annotate } from '../core/records/record';

export const CLEARED = '积分清零';
/** Clearing ends all points, whatever their age. */
export const ALL_DAYS = '9999-12-31';

interface End {
  id: number;
  score: number;
  /** Points of bills before this day ended. */
  endedBefore: string;
}

/** When points of a customer ended, because they were cleared or ran out. */
export const endsOf = (custId: number) =>
  // The first clearings say it by their remark only.
  rows<End>(
    `SELECT * FROM (SELECT id, json_extract(data, '$.score') score,
       ifnull(json_extract(data, '$.endedBefore'),
         CASE json_extract(data, '$.rem') WHEN '${CLEARED}' THEN '${ALL_DAYS}' END) endedBefore
     FROM rec WHERE kind = 'scoreChange'
     AND id IN (SELECT bill FROM flow WHERE what = 'score' AND num < 0 AND a = ?))
     WHERE endedBefore IS NOT NULL ORDER BY id`,
    custId,
  );

/** With what the points of a bill ended, whatever becomes of its goods. */
export const endsAfter = (
  { id, compId, proDate }: Pick<Bill, 'id' | 'compId' | 'proDate'>,
  ends = endsOf(compId),
) => ends.filter((end) => end.id > id && proDate < end.endedBefore);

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
  for (const end of endsAfter(bill)) {
    const part = Math.min(left, -end.score);
    if (!part) break;
    const score = sum([end.score, part]);
    const { proDate } = annotate('scoreChange', end.id, { score }, session);
    post(end.id, proDate, [{ what: 'score', a: bill.compId, num: score }]);
    left = sum([left, -part]);
  }
}
