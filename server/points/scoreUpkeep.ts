import dayjs from 'dayjs';
import { multipliedScore } from '../bill/bill';
import { linesOf } from '../bill/billLines';
import { postBill } from '../bill/postBill';
import { daily } from '../core/background/daily';
import { longWork } from '../core/background/longWork';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { param, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { post } from '../core/records/ledger';
import { annotate, dateText, find, get, insert, roundMoney } from '../core/records/record';
import { ADJUSTMENT } from '../customer/partyMoves';
import { sharesOf } from '../sale/goodsLeft';
import { ALL_DAYS, CLEARED, endedScores } from './endedScore';
import { earnedScore, isRefund, linesWithPoints, scoreNotes, scorePart, soldScore } from './points';
import { isDayOfMonth } from './scoreMultiples';
import { keepLevel, membersOf, settleLevels } from './vipLevels';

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
         AND json_extract(back.data, '$.scoreBack') > 0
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

/** Points of a return are the share of what its sale brings by now. */
function recalculated(bill: Bill, session: Session) {
  if (!isRefund(bill)) {
    const lines = linesOf(bill.id);
    const points = multipliedScore(earnedScore(bill, lines, session), bill.scoreTimes);
    return { ...points, ...scoreNotes(bill, lines, session) };
  }
  const sale = bill.scoreShares && (find('sale', bill.relBillId, session) as Bill | undefined);
  if (!sale) return { score: bill.score };
  const lines = linesOf(sale.id);
  const shares = sharesOf(bill, linesWithPoints(sale, lines, session));
  return { score: -scorePart(shares, soldScore(sale, lines, session)) || 0 };
}

const BILLS_AT_ONCE = 500;

/**
 * Works out anew, by today's rule, what the bills in force have earned. Shops without points keep what
 * their bills have, as do bills whose points have ended, and nobody loses his level.
 */
function recalculateScores(after: number, session: Session) {
  const bills = rows<{ id: number; kind: 'sale' | 'recharge'; compId: number }>(
    `SELECT id, kind, json_extract(data, '$.compId') compId FROM rec WHERE kind IN ('sale', 'recharge') AND flag = 1 AND unitId = ?
     AND json_extract(data, '$.compId') > 0 AND id > ? ORDER BY id LIMIT ?`,
    session.unitId,
    after,
    BILLS_AT_ONCE,
  );
  const endedOf = endedScores(bills.map(({ compId }) => compId));
  for (const { id, kind } of bills) {
    const bill = get(kind, id, session) as Bill;
    if (endedOf(bill) > 0) continue;
    const atShop = { ...session, shopId: bill.shopId };
    if (!usesScore(atShop)) continue;
    const points = recalculated(bill, atShop);
    if (JSON.stringify({ ...bill, ...points }) === JSON.stringify(bill)) continue;
    const counted = annotate(kind, id, points, session) as Bill;
    if (points.score === bill.score) continue;
    postBill(counted, session);
    keepLevel(bill.compId, session);
  }
  return bills.length === BILLS_AT_ONCE ? bills[BILLS_AT_ONCE - 1].id : 0;
}

longWork('recalcScore', recalculateScores);
