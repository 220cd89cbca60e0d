import type { JSValue } from 'node-sqlite3-wasm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { costOf } from '../bill/billLines';
import type { Paged } from '../core/forms/form';
import { param, shopParam } from '../core/params';
import { rolesOf } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { insertAll, row, rows, run, value } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import { type Moved, post, stockFlows } from '../core/records/ledger';
import { daysAgo, find, get, pageOf, type Rec, roundMoney, timeText } from '../core/records/record';
import { specOrder } from '../goods/specOrder';
import { allStyles, type Style } from '../goods/styleFilter';
import { skuTitle, styleOf } from '../goods/styles';
import { lineKey, type Sku } from './openGoods';

export const PLAN = { open: 1, processed: 2, cancelled: -1 } as const;
/** What nobody counted stays as it is. */
export const ONLY_COUNTED = 5;

type SkuKey = 'tenantSpuId' | 'colorId' | 'sizeId';

export interface CheckedSku extends Sku {
  isCounted: number;
  /** Counted pieces. */
  num: number;
  diffNum: number;
}

/** The lists of a plan, and what of a style has to be on them. */
export const SCOPES = [
  ['spuClassIds', 'classId'],
  ['spuBrandIds', 'brandId'],
  ['spuSuppIds', 'suppId'],
  ['spuSeasonIds', 'season'],
] as const;

export const scopeFields = SCOPES.map(([field]) => field);

export const idsOfScope = (given: unknown) =>
  [given ?? []]
    .flat()
    .flatMap((part) => String(part).split(','))
    .filter(Boolean);

type IsMeant = (style: Style) => boolean;

/** Tells which styles a plan's lists mean; nothing where all are. */
function listedStyles(plan: Rec<'checkPlan'>): IsMeant | undefined {
  const limits = SCOPES.flatMap(([scope, field]) => {
    const ids = new Set(idsOfScope(plan[scope]));
    return ids.size ? [{ ids, field }] : [];
  });
  if (!limits.length) return undefined;
  return (style) => limits.every(({ ids, field }) => ids.has(String(style[field] || 0)));
}

/** From now on a plan has these goods, whatever becomes of their supplier or season. */
export function keepScope(plan: Rec<'checkPlan'>, session: Session) {
  const isListed = listedStyles(plan);
  if (!isListed) return;
  const styles = [...allStyles(session).values()].filter(isListed);
  insertAll(
    'checkScope',
    ['plan', 'tenantSpuId'],
    styles.map(({ id }) => [plan.id, id]),
  );
}

/** What a copy counts on for its former plan. */
export function copyScope(former: number, copy: number) {
  run(
    'INSERT OR IGNORE INTO checkScope SELECT ?, tenantSpuId FROM checkScope WHERE plan = ?',
    copy,
    former,
  );
}

interface Scope {
  /** Goods that may be counted for the plan: its own, and whatever fits in by now. */
  takes: IsMeant;
  /** Goods that are missing when nobody counts them. */
  awaits: IsMeant;
  /** The plan's own goods that its lists no longer name. */
  moved: number[];
}

/** Which styles a plan concerns; nothing where it concerns all. */
export function scopeOf(plan: Rec<'checkPlan'>, session: Session): Scope | undefined {
  const isListed = listedStyles(plan);
  if (!isListed) return undefined;
  const own = new Set(
    rows<{ id: number }>('SELECT tenantSpuId id FROM checkScope WHERE plan = ?', plan.id).map(
      ({ id }) => id,
    ),
  );
  // Earlier plans didn't keep theirs.
  const isNew = ({ id }: Style) => !own.size || id > plan.id;
  const styles = allStyles(session);
  return {
    takes: (style) => own.has(style.id) || isListed(style),
    awaits: (style) => own.has(style.id) || (isNew(style) && isListed(style)),
    moved: [...own].filter((id) => {
      const style = styles.get(id);
      return style && !isListed(style);
    }),
  };
}

/** Says whether one of these styles was counted under a plan, or on a bill. */
export const hasCounted = (by: 'plan' | 'bill') =>
  `id IN (SELECT ${by} FROM checkLine WHERE tenantSpuId IN (SELECT value FROM json_each(?)))`;

/** Some positions count without being told what should be there. */
export const hidesStock = (session: Session) =>
  !session.isBoss &&
  rolesOf(session).some(
    ({ id }) => param('role', id, RoleParamKeys.ENABLE_HIDE_BILL_STORAGE) === '1',
  );

type Source = [sql: string, ...values: JSValue[]];

/** A copy that goes on with the counts of a plan began with it. */
function begunAt({ id, copyOf = id }: Rec<'checkPlan'>) {
  const begun = value<string>(
    "SELECT json_extract(data, '$.createdDate') FROM rec WHERE id = ?",
    copyOf,
  );
  return new Date(String(begun).replace(' ', 'T')).getTime();
}

/** The plans under which goods of this one may have been counted later, and that were processed before it. */
function bookedSince(plan: Rec<'checkPlan'>) {
  const { id, shopId } = plan;
  const first = value<number>('SELECT min(countedAt) FROM checkLine WHERE plan = ?', id);
  return JSON.stringify(
    rows<{ id: number }>(
      `SELECT id FROM rec WHERE kind = 'checkPlan' AND shopId = ? AND flag = ?
       AND json_extract(data, '$.updatedDate') >= ?
       AND NOT EXISTS (SELECT 1 FROM rec own WHERE own.id = ? AND own.flag = ? AND own.rev <= rec.rev)`,
      shopId,
      PLAN.processed,
      timeText(new Date(Math.min(first ?? begunAt(plan), begunAt(plan)))),
      id,
      PLAN.processed,
    ).map((other) => other.id),
  );
}

const SKU_FIELDS = ['tenantSpuId', 'colorId', 'sizeId'];

const isSameSku = (one: string, other: string) =>
  SKU_FIELDS.map((id) => `${one}.${id} = ${other}.${id}`).join(' AND ');

const BOOKED = `SELECT 1 FROM json_each(?) booked JOIN checkLine newer ON newer.plan = booked.value`;

/** Where a newer count is booked, an older one has no say any more. */
const IS_OUTDATED = `EXISTS (${BOOKED} AND ${isSameSku('newer', 'mine')}
  WHERE (newer.countedAt, newer.bill) > (mine.countedAt, mine.bill))`;

/** The goods that a plan wants to be counted; nothing where it wants all. */
function awaitedStyles(plan: Rec<'checkPlan'>, session: Session) {
  const scope = scopeOf(plan, session);
  return scope && [...allStyles(session).values()].filter(scope.awaits).map(({ id }) => id);
}

/** Neither scanners nor pickers find them: nobody could have counted them. */
const stoppedStyles = (session: Session) =>
  [...allStyles(session).values()].filter(({ flag }) => flag !== 1).map(({ id }) => id);

/**
 * Pieces of a plan's goods that lie in the shop, and that nobody counts for it: those that wait for their
 * season, and those of stopped goods.
 */
export function leftOut(plan: Rec<'checkPlan'>, session: Session) {
  if (plan.flag !== PLAN.open || plan.checkType === ONLY_COUNTED) return undefined;
  const styles = awaitedStyles(plan, session);
  const isOfPlan = styles ? 'AND tenantSpuId IN (SELECT value FROM json_each(?))' : '';
  const pieces = (view: string, condition = '1', ...values: JSValue[]) =>
    value<number>(
      `SELECT ifnull(sum(num), 0) FROM ${view} WHERE shopId = ? ${isOfPlan} AND ${condition}`,
      plan.shopId,
      ...(styles ? [JSON.stringify(styles)] : []),
      ...values,
    ) ?? 0;
  const stopped = JSON.stringify(stoppedStyles(session));
  return {
    seasonalNum: pieces('seasonalStock'),
    stoppedNum: pieces('stock', 'tenantSpuId IN (SELECT value FROM json_each(?))', stopped),
  };
}

/**
 * Pieces that came into the shop since its goods began to be counted, and whether somebody has said by hand
 * since how many there are. What an older check or correction is changed by moves no piece.
 */
function cameSince({ id, copyOf = id, shopId }: Rec<'checkPlan'>): Source {
  return [
    `SELECT tenantSpuId, colorId, sizeId, sum(CASE WHEN isMove THEN max(num, 0) ELSE 0 END) num,
       -- Whatever was owed before, a check has said since what is there.
       sum(num) * min(isMove) changed, max(isCorrected) isCorrected
     FROM (
       SELECT b tenantSpuId, c colorId, d sizeId, num, kind <> 'checkPlan' isMove,
         kind = 'stockAdjust' AND json_extract(data, '$.bizType') IS NULL isCorrected
       -- By itself the database would go through all that the shop ever had.
       FROM flow INDEXED BY flow_by_bill JOIN rec ON rec.id = bill
       WHERE bill > ? AND what = 'stock' AND a = ?
       UNION ALL
       SELECT tenantSpuId, colorId, sizeId, sum(num), kind NOT IN ('checkPlan', 'stockAdjust'), 0
       FROM checkMove JOIN rec ON rec.id = bill
       WHERE plan IN (SELECT id FROM rec WHERE kind = 'checkPlan' AND shopId = ? AND id >= ?)
       AND bill < ?
       GROUP BY tenantSpuId, colorId, sizeId, bill
     ) GROUP BY tenantSpuId, colorId, sizeId`,
    copyOf,
    shopId,
    shopId,
    copyOf,
    copyOf,
  ];
}

/**
 * Every colour and size that a plan concerns, with what was counted of it and how far that is from what
 * the shop had when it was first counted. What was sold since doesn't matter then.
 */
function compared(plan: Rec<'checkPlan'>, session: Session, styleIds?: number[]): Source {
  const ofStyles = styleIds ? 'AND tenantSpuId IN (SELECT value FROM json_each(?))' : '';
  const asked = styleIds ? [JSON.stringify(styleIds)] : [];
  if (plan.flag === PLAN.processed) {
    return [
      `SELECT tenantSpuId, colorId, sizeId, isCounted, num, diffNum FROM checkResult
       WHERE plan = ? ${ofStyles}`,
      plan.id,
      ...asked,
    ];
  }
  const mayOwe = shopParam('inv_check_allownegative', { ...session, shopId: plan.shopId }) === '1';
  const booked = bookedSince(plan);
  const counted: Source = [
    `SELECT counted.tenantSpuId, counted.colorId, counted.sizeId, 1 isCounted, counted.num,
       round(CASE WHEN first IS NULL THEN 0 WHEN counted.num < stockNum AND NOT ?
         -- Pieces that were sold though nobody had counted them can't be missing once more.
         THEN max(counted.num - stockNum, min(0, -ifnull(stock.num, 0)))
         ELSE counted.num - stockNum END, 6) diffNum
     FROM (
       SELECT tenantSpuId, colorId, sizeId, sum(num) num, stockNum,
         min(CASE WHEN isSettled OR ${IS_OUTDATED} THEN NULL ELSE bill END) first
       FROM checkLine mine WHERE plan = ? ${ofStyles} GROUP BY tenantSpuId, colorId, sizeId
     ) counted LEFT JOIN stock ON ${isSameSku('stock', 'counted')} AND stock.shopId = ?`,
    mayOwe ? 1 : 0,
    booked,
    plan.id,
    ...asked,
    plan.shopId,
  ];
  if (plan.checkType === ONLY_COUNTED) return counted;
  // What was listed before lies in the plan.
  const styles = styleIds ?? awaitedStyles(plan, session);
  const stopped = stoppedStyles(session);
  const [sql, ...values] = counted;
  const [came, ...since] = cameSince(plan);
  return [
    `${sql}
     UNION ALL
     SELECT tenantSpuId, colorId, sizeId, 0, 0, -num FROM (
       SELECT shopId, stock.tenantSpuId, stock.colorId, stock.sizeId,
         CASE WHEN isCorrected THEN 0
           -- What came is there as far as it isn't gone again, also where there were too few before.
           ELSE round(stock.num - min(ifnull(came.num, 0),
             max(0, stock.num, ifnull(came.changed, 0))), 6) END num
       FROM stock LEFT JOIN (${came}) came ON ${isSameSku('came', 'stock')}
     ) mine
     WHERE shopId = ? AND num <> 0
     ${styles ? 'AND tenantSpuId IN (SELECT value FROM json_each(?))' : ''}
     AND tenantSpuId NOT IN (SELECT value FROM json_each(?))
     AND NOT EXISTS (SELECT 1 FROM checkLine WHERE plan = ? AND ${isSameSku('checkLine', 'mine')})
     -- Somebody has found them since, for another plan.
     AND NOT EXISTS (${BOOKED} AND ${isSameSku('newer', 'mine')}
       WHERE newer.countedAt >= ?)`,
    ...values,
    ...since,
    plan.shopId,
    ...(styles ? [JSON.stringify(styles)] : []),
    JSON.stringify(stopped),
    plan.id,
    booked,
    begunAt(plan),
  ];
}

const CONDITIONS = { all: '1', diff: 'diffNum <> 0', unCheck: 'isCounted = 0' };

export type Shown = keyof typeof CONDITIONS;

export const isShown = (given: unknown): given is Shown => Object.hasOwn(CONDITIONS, String(given));

/** The colours and sizes of some styles, or of all. */
export function checkedSkus(
  plan: Rec<'checkPlan'>,
  shown: Shown,
  session: Session,
  styleIds?: number[],
) {
  const [sql, ...values] = compared(plan, session, styleIds);
  const order = specOrder(session);
  return rows<CheckedSku>(`SELECT * FROM (${sql}) WHERE ${CONDITIONS[shown]}`, ...values).sort(
    (a, b) => a.tenantSpuId - b.tenantSpuId || order(a, b),
  );
}

interface CheckedStyle {
  tenantSpuId: number;
  num: number;
  diffNum: number;
  profitNum: number;
  lossNum: number;
  unCheckNum: number;
}

/** Differences of what somebody has counted, or of all. */
const figures = (isFound = '1') => `sum(num) num, sum(diffNum) diffNum,
  sum(CASE WHEN ${isFound} THEN max(diffNum, 0) ELSE 0 END) profitNum,
  sum(CASE WHEN ${isFound} THEN min(diffNum, 0) ELSE 0 END) lossNum,
  sum(CASE WHEN isCounted THEN 0 ELSE -diffNum END) unCheckNum`;

/** Until a plan is processed, what nobody has counted is neither missing nor too much. */
const isAwaited = (plan: Rec<'checkPlan'>, { isCounted }: CheckedSku) =>
  plan.flag !== PLAN.processed && !isCounted;

/** What surplus and missing pieces of a style cost, and those that nobody has counted. */
function worthOf(
  plan: Rec<'checkPlan'>,
  { tenantSpuId, profitNum, lossNum, unCheckNum }: CheckedStyle,
  session: Session,
) {
  const style = styleOf(tenantSpuId, session);
  if (!style?.priceBySku) {
    const price = Number(style?.purPrice) || 0;
    return [profitNum * price, lossNum * price, unCheckNum * price];
  }
  const worth = [0, 0, 0];
  for (const sku of checkedSkus(plan, 'diff', session, [tenantSpuId])) {
    const money = sku.diffNum * (costOf(sku, session) || 0);
    if (isAwaited(plan, sku)) worth[2] -= money;
    else worth[sku.diffNum > 0 ? 0 : 1] += money;
  }
  return worth;
}

/** A page of styles with their colours and sizes, and what all of them come to. */
export function checkedStyles(plan: Rec<'checkPlan'>, form: Paged, shown: Shown, session: Session) {
  const [sql, ...values] = compared(plan, session);
  const isFound = plan.flag === PLAN.processed ? '1' : 'isCounted';
  const styles = rows<CheckedStyle>(
    `SELECT tenantSpuId, ${figures(isFound)} FROM (${sql}) WHERE ${CONDITIONS[shown]}
     GROUP BY tenantSpuId ORDER BY tenantSpuId`,
    ...values,
  );
  const sum = (numOf: (style: CheckedStyle) => number) =>
    roundMoney(styles.reduce((all, style) => all + numOf(style), 0));
  const listed = pageOf(styles, form);
  const skus = new Map<number, CheckedSku[]>();
  const ids = listed.map(({ tenantSpuId }) => tenantSpuId);
  for (const sku of ids.length ? checkedSkus(plan, shown, session, ids) : []) {
    const known = skus.get(sku.tenantSpuId);
    if (known) known.push(sku);
    else skus.set(sku.tenantSpuId, [sku]);
  }
  const worth = () => {
    const all = styles.map((style) =>
      style.profitNum || style.lossNum || style.unCheckNum
        ? worthOf(plan, style, session)
        : [0, 0, 0],
    );
    const [profitMoney, lossMoney, unCheckMoney] = [0, 1, 2].map((index) =>
      roundMoney(all.reduce((total, money) => total + money[index], 0)),
    );
    return { profitMoney, lossMoney, unCheckMoney };
  };
  return {
    rows: listed.map((style) => ({ ...style, skus: skus.get(style.tenantSpuId) ?? [] })),
    total: styles.length,
    sum: {
      totalNum: sum(({ num }) => num),
      profitNum: sum(({ profitNum }) => profitNum),
      lossNum: sum(({ lossNum }) => lossNum),
      unCheckNum: sum(({ unCheckNum }) => unCheckNum),
    },
    worth,
  };
}

/** What a whole plan comes to so far. */
export function planSums(plan: Rec<'checkPlan'>, session: Session) {
  const [sql, ...values] = compared(plan, session);
  // Who processes an open one books all differences.
  const isFound = plan.flag === PLAN.cancelled ? 'isCounted' : '1';
  const found = row<CheckedStyle & { unCheckStyles: number }>(
    `SELECT ${figures(isFound)},
       count(DISTINCT CASE WHEN isCounted THEN NULL ELSE tenantSpuId END) unCheckStyles FROM (${sql})`,
    ...values,
  );
  const of = (num?: number) => roundMoney(num ?? 0);
  return {
    totalNum: of(found?.num),
    profitNum: of(found?.profitNum),
    lossNum: of(found?.lossNum),
    unCheckNum: of(found?.unCheckNum),
    unCheckStyles: found?.unCheckStyles ?? 0,
  };
}

const MOST_NAMED = 5;

/**
 * Goods can lie in two places, and each is counted on its own. Where that comes to more than there should be, two may
 * have counted the same pieces.
 */
export function countedTwice(plan: Rec<'checkPlan'>, session: Session): string[] {
  const counts = groupedBy(
    rows<CheckedSku>(
      `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM checkLine
       WHERE plan = ? GROUP BY tenantSpuId, colorId, sizeId, bill HAVING sum(num) > 0`,
      plan.id,
    ),
    lineKey,
  );
  const twice = checkedSkus(plan, 'diff', session).flatMap((sku) => {
    const nums = (counts.get(lineKey(sku)) ?? []).map(({ num }) => num);
    if (sku.diffNum <= 0 || nums.length < 2) return [];
    return `${skuTitle(sku, session)}盘点了不止一次：${nums.join('+')}，共${sku.num}件`;
  });
  const more = twice.length - MOST_NAMED;
  return [...twice.slice(0, MOST_NAMED), ...(more > 0 ? [`另有${more}个颜色尺码也是如此`] : [])];
}

/** Keeps what a plan comes to and makes the shop's stock agree with it. */
export function bookDifferences(plan: Rec<'checkPlan'>, bizDate: string, session: Session) {
  const [sql, ...values] = compared(plan, session);
  run(
    `INSERT INTO checkResult(plan, tenantSpuId, colorId, sizeId, isCounted, num, diffNum)
     SELECT ?, * FROM (${sql})`,
    plan.id,
    ...values,
  );
  const differences = rows<Moved>(
    `SELECT tenantSpuId, colorId, sizeId, diffNum commitNum FROM checkResult
     WHERE plan = ? AND diffNum <> 0`,
    plan.id,
  );
  post(plan.id, bizDate, stockFlows(differences, plan.shopId, 1));
}

const CORRECTION = `FROM checkResult result WHERE result.plan = ? AND diffNum <> 0
  AND ${isSameSku('result', 'checkLine')}`;

/**
 * The same goods may have been counted under other plans, against the stock that is corrected now (1) or
 * was (-1): the correction belongs to what their counts are compared with, or it would be made twice.
 */
export function correctOtherCounts(plan: Rec<'checkPlan'>, direction: 1 | -1) {
  run(
    `UPDATE checkLine SET stockNum = round(stockNum + ? * (SELECT diffNum ${CORRECTION}), 6)
     WHERE plan IN (SELECT id FROM rec
       WHERE kind = 'checkPlan' AND shopId = ? AND flag <> ? AND id <> ?)
     AND EXISTS (SELECT 1 ${CORRECTION})`,
    direction,
    plan.id,
    plan.shopId,
    PLAN.processed,
    plan.id,
    plan.id,
  );
}

/**
 * Somebody has said how many there are: whatever was counted before is neither missing nor too much any
 * more. Counts that follow are compared with what he said.
 */
export function settleCounts(
  shopId: number,
  skus: Pick<CheckedSku, SkuKey>[],
  { userId }: Session,
) {
  for (const { tenantSpuId, colorId, sizeId } of skus) {
    run(
      `UPDATE checkLine SET isSettled = 1, settledBy = ?
       WHERE plan IN (SELECT id FROM rec WHERE kind = 'checkPlan' AND shopId = ? AND flag <> ?)
       AND tenantSpuId = ? AND colorId = ? AND sizeId = ?`,
      userId,
      shopId,
      PLAN.processed,
      tenantSpuId,
      colorId,
      sizeId,
    );
  }
}

/** The same for a processed plan, whose difference somebody else has corrected. */
export function forgetDifference(
  plan: number,
  { tenantSpuId, colorId, sizeId }: Sku,
  settledBy: number,
) {
  const isThis = 'plan = ? AND tenantSpuId = ? AND colorId = ? AND sizeId = ?';
  const sku = [plan, tenantSpuId, colorId, sizeId];
  run(`UPDATE checkLine SET isSettled = 1, settledBy = ? WHERE ${isThis}`, settledBy, ...sku);
  run(`DELETE FROM checkResult WHERE ${isThis}`, ...sku);
}

/** After a longer time nobody takes what he counts for a part of what was counted then. */
const REMEMBERED_DAYS = 30;

/**
 * What is left of the pieces that others have counted today, or that a booked count had found lately: the latest count of
 * each colour and size, without what came since. The same goods may lie in two places, or be counted anew: only who counts
 * them now can know. What is earlier concerns him only where he finds fewer, and nobody who isn't to know what should be there.
 */
export function countedLately({ id, shopId }: Rec<'checkPlan'>, session: Session) {
  const [today, then] = [0, REMEMBERED_DAYS].map((ago) => Date.parse(`${daysAgo(ago)}T00:00`));
  return rows<Sku & { num: number; isEarlier: number }>(
    `SELECT tenantSpuId, colorId, sizeId, num, max(countedAt) countedAt, countedAt < ?3 isEarlier
     FROM (
       SELECT line.tenantSpuId, line.colorId, line.sizeId, max(line.countedAt) countedAt,
         CASE WHEN rec.flag = ${PLAN.processed} THEN min(sum(line.num), ifnull(stock.num, 0))
           ELSE round(sum(line.num) + min(0, ifnull(stock.num, 0) - line.stockNum), 6) END num
       FROM checkLine line JOIN rec ON rec.id = line.plan AND rec.kind = 'checkPlan'
       LEFT JOIN stock ON stock.shopId = rec.shopId AND ${isSameSku('stock', 'line')}
       WHERE rec.shopId = ?1 AND rec.id <> ?2 AND (rec.flag = ${PLAN.processed} AND line.countedAt >= ?4
         OR rec.flag = ${PLAN.open} AND line.countedAt >= ?3
           AND json_extract(rec.data, '$.checkType') = ${ONLY_COUNTED})
       GROUP BY line.plan, line.tenantSpuId, line.colorId, line.sizeId
     ) GROUP BY tenantSpuId, colorId, sizeId`,
    shopId,
    id,
    today,
    hidesStock(session) ? today : then,
  );
}

interface Overtaken extends Pick<CheckedSku, SkuKey> {
  /** Who has corrected the stock or counted anew since; 0 where nobody noted it. */
  by: number;
  /** The plan under which it was counted anew. */
  planNo?: string;
}

/** The lines of a count that have no say any more. */
export function overtakenLines(bill: Rec<'checkBill'>, session: Session): Overtaken[] {
  const plan = get('checkPlan', bill.planId, session);
  const found = rows<Pick<CheckedSku, SkuKey> & { settledBy: number; newer: number | null }>(
    `SELECT * FROM (
       SELECT tenantSpuId, colorId, sizeId, isSettled, settledBy, (
         SELECT newer.bill FROM json_each(?) booked JOIN checkLine newer ON newer.plan = booked.value
           AND ${isSameSku('newer', 'mine')}
         WHERE (newer.countedAt, newer.bill) > (mine.countedAt, mine.bill)
         ORDER BY newer.countedAt DESC LIMIT 1
       ) newer FROM checkLine mine WHERE bill = ?
     ) WHERE isSettled OR newer`,
    bookedSince(plan),
    bill.id,
  );
  return found.map(({ settledBy, newer, ...sku }) => {
    const count = find('checkBill', newer, session);
    const planNo = find('checkPlan', count?.planId, session)?.billNo;
    return { ...sku, by: count?.deliver ?? settledBy, planNo };
  });
}

/** The number of a plan that was processed later and rests on what this one corrected. */
export const planUpon = (plan: Rec<'checkPlan'>) =>
  value<string>(
    `SELECT json_extract(data, '$.billNo') FROM rec later
     WHERE kind = 'checkPlan' AND shopId = ? AND flag = ?
     AND rev > (SELECT rev FROM rec WHERE id = ?)
     AND EXISTS (SELECT 1 FROM checkResult mine
       JOIN checkResult other USING(tenantSpuId, colorId, sizeId)
       WHERE mine.plan = ? AND mine.diffNum <> 0 AND other.plan = later.id)
     ORDER BY rev DESC`,
    plan.shopId,
    PLAN.processed,
    plan.id,
    plan.id,
  );

/** Counts of a file that was made before they had tables of their own, or all of their columns. */
export function noteFormerChecks() {
  const sku = `json_extract(line.value, '$.tenantSpuId'),
    ifnull(json_extract(line.value, '$.colorId'), 0), ifnull(json_extract(line.value, '$.sizeId'), 0)`;
  run(`INSERT OR IGNORE INTO checkLine
    SELECT json_extract(data, '$.planId'), ${sku}, rec.id, line.key,
      json_extract(line.value, '$.commitNum'),
      ifnull((SELECT num FROM stock WHERE stock.shopId = rec.shopId
        AND (tenantSpuId, colorId, sizeId) = (${sku})), 0), ifnull(json_extract(line.value, '$.rem'), ''), 0, 0, 0
    FROM rec, json_each(data, '$.billDetails') line WHERE rec.kind = 'checkBill' AND flag = 1`);
  run(`INSERT OR IGNORE INTO checkResult
    SELECT rec.id, ${sku}, 1, json_extract(line.value, '$.commitNum'),
      json_extract(line.value, '$.diffNum')
    FROM rec, json_each(data, '$.result') line WHERE rec.kind = 'checkPlan'`);
  run(`UPDATE rec SET data = json_remove(data, '$.billDetails', '$.result')
    WHERE kind IN ('checkBill', 'checkPlan')`);
}
