import dayjs from 'dayjs';
import { linesOf } from '../bill/billLines';
import { postBill } from '../bill/postBill';
import { daily } from '../core/background/daily';
import { longWork } from '../core/background/longWork';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { param, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { post, total } from '../core/records/ledger';
import { annotate, dateText, insert, roundMoney } from '../core/records/record';
import { ADJUSTMENT } from '../customer/partyMoves';
import { accountOf } from '../standing/account';
import { entriesOf } from '../standing/entries';
import { bookPoints } from '../standing/settle';
import { ALL_DAYS, CLEARED, endsAfter, endsOf } from './endedScore';
import { earnedScore } from './points';
import { isDayOfMonth } from './scoreMultiples';
import { keepLevels, membersOf, settleLevels } from './vipLevels';

type Held = ReturnType<typeof membersOf>[number];

function take(
  { id: custId, shopId }: Held,
  score: number,
  why: { rem: string; endedBefore: string },
  session: Session,
) {
  const proDate = dateText();
  const change = { custId, shopId, ...why, score: -score, proDate, bizType: ADJUSTMENT };
  const { id } = insert('scoreChange', change, session);
  post(id, change.proDate, [{ what: 'score', a: custId, num: -score }]);
}

/** Takes all points; the customers' levels follow, unless they are kept. */
export function clearScores(session: Session, shopIds?: number[], keepsLevels = false) {
  const found = membersOf(session, shopIds).filter(({ score }) => score > 0);
  for (const held of found) {
    take(held, held.score, { rem: CLEARED, endedBefore: ALL_DAYS }, session);
  }
  // Whoever had no points has a level by hand, or from points that he has spent: it ends with the others.
  if (!keepsLevels) settleLevels(session, shopIds);
  return found.length;
}

/** The day that lies so many months back; the last one of its month, if that is shorter. */
export const monthsBefore = (day: string, months: number) =>
  dayjs(day).subtract(months, 'month').format('YYYY-MM-DD');

/**
 * What every customer got before a day and hasn't spent. The oldest points are spent first, while goods
 * that come back take the points of their own sale along.
 */
const oldScores = (before: string) =>
  new Map(
    rows<{ a: number; rest: number }>(
      `SELECT a, sum(CASE WHEN json_extract(sold.data, '$.proDate') >= ?1 THEN 0
         WHEN num < 0 OR proDate < ?1 THEN num ELSE 0 END) rest
       FROM flow INDEXED BY flow_by_what
       LEFT JOIN rec back ON back.id = flow.bill AND num < 0 AND back.kind = 'sale'
         AND json_extract(back.data, '$.score') < 0
       LEFT JOIN rec sold ON sold.id = json_extract(back.data, '$.relBillId')
       WHERE what = 'score' GROUP BY a`,
      before,
    ).map(({ a, rest }) => [a, rest]),
  );

export function expireScores(session: Session, months: number, day: string, shopIds?: number[]) {
  const endedBefore = monthsBefore(day, months);
  const old = oldScores(endedBefore);
  let count = 0;
  for (const held of membersOf(session, shopIds)) {
    const score = roundMoney(Math.min(held.score, old.get(held.id) ?? 0));
    if (score <= 0) continue;
    take(held, score, { rem: '积分到期', endedBefore }, session);
    count += 1;
  }
  return count;
}

type Upkeep = Fields<'flag' | 'months' | 'month' | 'day'>;

/** How long points last, or on which day all of them end. */
export function settingOf(code: string, { unitId }: Pick<Session, 'unitId'>): Upkeep {
  try {
    return JSON.parse(param('unit', unitId, code) || '{}') ?? {};
  } catch {
    return {};
  }
}

const STANDARD_MONTHS = 6;

/** How long points last; 0 where the shop hasn't said it. */
export function expiryMonths({ months, flag }: Upkeep) {
  return Number(months) >= 1 ? Number(months) : Number(flag) === 1 ? STANDARD_MONTHS : 0;
}

daily({
  name: 'scoreClear',
  hour: 0,
  isForCustomers: true,
  work(session, day) {
    const { flag, month, day: date } = settingOf('score_auto_clear_config', session);
    const isMonth = Number(day.slice(5, 7)) === Number(month);
    if (Number(flag) === 1 && isMonth && isDayOfMonth(date, day)) {
      clearScores(session, undefined, true);
    }
  },
});

daily({
  name: 'scoreExpire',
  hour: 0,
  isForCustomers: true,
  work(session, day) {
    const setting = settingOf('score_auto_expire_config', session);
    if (Number(setting.flag) === 1) expireScores(session, expiryMonths(setting), day);
  },
});

/**
 * Puts today's rule on bills of a customer. Shops without points keep what their bills have, as do bills whose points
 * have ended, and nobody loses his level.
 */
function recalculate(compId: number, bills: readonly Bill[], session: Session) {
  const before = total('score', compId);
  const ends = endsOf(compId);
  for (const bill of bills) {
    const atShop = { ...session, shopId: bill.shopId };
    if (!usesScore(atShop) || endsAfter(bill, ends).length) continue;
    const points = earnedScore(bill, linesOf(bill.id), undefined, atShop);
    // What goods take along that came back follows from all of them.
    const own = bill.backNum < 0 ? { ...points, score: bill.score } : points;
    if (JSON.stringify({ ...bill, ...own }) === JSON.stringify(bill)) continue;
    const counted = annotate(bill.kind, bill.id, own, session) as Bill;
    if (counted.score !== bill.score) postBill(counted, session);
  }
  bookPoints(accountOf(entriesOf(compId)).bills, session);
  if (total('score', compId) !== before) keepLevels(session, compId);
}

const BILLS_AT_ONCE = 200;

/** Customer by customer; one with many bills takes several parts. */
longWork<Pick<Bill, 'compId' | 'id'>>('recalcScore', (after, session) => {
  const { compId: customer = 0, id = 0 }: Partial<Bill> = after || {};
  const bills = rows<{ data: string }>(
    `SELECT data FROM rec INDEXED BY rec_of_account
     WHERE json_extract(data, '$.compId') > 0 AND json_extract(data, '$.compId') >= ?1
     AND (json_extract(data, '$.compId') > ?1 OR id > ?2)
     AND flag = 1 AND kind IN ('sale', 'recharge') AND unitId = ?3
     ORDER BY json_extract(data, '$.compId'), id LIMIT ?4`,
    customer,
    id,
    session.unitId,
    BILLS_AT_ONCE,
  ).map(({ data }): Bill => JSON.parse(data));
  for (const [compId, own] of groupedBy(bills, (bill) => bill.compId)) {
    recalculate(compId, own, session);
  }
  const last = bills[BILLS_AT_ONCE - 1];
  return last ? { compId: last.compId, id: last.id } : 0;
});
